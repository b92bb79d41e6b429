import type { Member } from '../member';
import { planToday } from '../plan/planCalendar';
import { settingsOf } from '../plan/planWeeks';
import { exerciseItem, isAtHand } from '../plan/sessions';
import { strengthOf } from '../strength';
import { type Exercise, exercisesOf, findExercise, type Gear } from './exercises';

const MUSCLE_NAMES: Record<string, string> = {
  chest: 'Грудь',
  back: 'Спина',
  shoulder: 'Плечи',
  biceps: 'Бицепс',
  triceps: 'Трицепс',
  core: 'Корпус',
  quads: 'Передняя сторона бёдер',
  hamstrings: 'Задняя сторона бёдер',
  glutes: 'Ягодицы',
  calves: 'Икры',
};

const GEAR_REASONS: Record<Gear, string> = {
  barbell: 'Со штангой',
  machine: 'В тренажёре',
  dumbbell: 'С гантелями',
  bar: 'На турнике или брусьях',
  band: 'С резинкой',
  body: 'Без снарядов',
};

const TECHNIQUE: Record<Exercise['pattern'], { cues: string[]; common_mistakes: string[] }> = {
  push: {
    cues: ['Выдох на усилии', 'Запястья прямые'],
    common_mistakes: ['бросать вес вниз', 'резко выпрямлять локти'],
  },
  pull: {
    cues: ['Выдох на усилии', 'Плечи опущены'],
    common_mistakes: ['раскачивать корпус', 'укорачивать движение'],
  },
  leg: {
    cues: ['Корпус собран', 'Опускайся медленно'],
    common_mistakes: ['сводить колени внутрь', 'округлять спину'],
  },
  core: {
    cues: ['Рёбра опущены', 'Шея свободна'],
    common_mistakes: ['задерживать дыхание', 'прогибать поясницу'],
  },
};

const muscleNames = ({ muscles }: Exercise) => muscles.map((muscle) => MUSCLE_NAMES[muscle] ?? muscle);

export function isGoalExercise(member: Member, exercise: Exercise): boolean {
  const { goal } = strengthOf(member);
  return !!goal?.enabled && findExercise(goal.exercise_id)?.id === exercise.id;
}

/** Of the same movement; those for which the member has the gear come first. */
function candidatesFor(member: Member, exercise: Exercise) {
  const settings = settingsOf(member);
  return exercisesOf(exercise.movement)
    .filter(({ id }) => id !== exercise.id)
    .sort((one, other) => Number(isAtHand(other, settings)) - Number(isAtHand(one, settings)))
    .map((candidate) => {
      const { sets, reps, rir, rest } = exerciseItem(candidate, settings, planToday(member).weekIndex);
      const { id, name, gear } = candidate;
      return {
        exercise_id: id,
        name,
        reason: GEAR_REASONS[gear],
        primary_muscles_ru: muscleNames(candidate),
        sets,
        reps,
        rir,
        rest,
      };
    });
}

export function insightPayload(member: Member, exercise: Exercise) {
  return {
    summary: {
      purpose_hint: exercise.purpose,
      muscle_hint: muscleNames(exercise).join(' · '),
      technique_hint: `${exercise.cue}.`,
    },
    technique: TECHNIQUE[exercise.pattern],
    substitutions: { items: isGoalExercise(member, exercise) ? [] : candidatesFor(member, exercise) },
  };
}

export function previewPayload(member: Member, source: Exercise, candidate: Exercise) {
  const blockers = [
    isGoalExercise(member, source) && 'это упражнение твоей силовой цели',
    source.movement !== candidate.movement && 'работают другие мышцы',
  ].filter(Boolean);
  const headline = blockers.length > 0 ? 'Замена не подойдёт' : 'Замена подходит';
  const summary = `${candidate.name}: ${muscleNames(candidate).join(', ').toLowerCase()}. ${GEAR_REASONS[candidate.gear]}.`;
  return { decision: { headline, summary, blockers } };
}
