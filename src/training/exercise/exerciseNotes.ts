/** What is said of an exercise: the service's words, else the plan's, else ours by the words of its title. */
import type { TrainingExerciseInsight } from '../insightsClient';
import { firstSet, textsOf } from '../workout/fields';
import { itemRir, type WorkoutItem } from '../workout/items';
import type { ExerciseDetail } from './exerciseDetail';

const MAX_CUES = 4;

export function exerciseNotes({ item, title }: ExerciseDetail, insight: TrainingExerciseInsight | null) {
  const ownMistakes = Array.isArray(item.common_mistakes) ? textsOf(item.common_mistakes) : null;
  return {
    purpose:
      insight?.purpose ||
      noteOf(item, 'purpose_hint', 'why', 'reason', 'description') ||
      fallbackPurpose(title),
    muscles:
      insight?.muscles || noteOf(item, 'muscle_hint', 'muscles', 'target_muscles') || fallbackMuscles(title),
    technique:
      insight?.technique ||
      noteOf(item, 'technique_hint', 'execution_hint', 'instructions') ||
      fallbackTechnique(title),
    cues: insight?.cues.slice(0, MAX_CUES) ?? [],
    safety:
      noteOf(item, 'safety_hint', 'risk_hint') ||
      'Если появляется резкая боль, онемение, прострел или техника заметно разваливается, подход лучше остановить.',
    mistakes: insight?.mistakes ?? ownMistakes ?? fallbackMistakes(title),
    efficiency: efficiencyText(itemRir(item)),
  };
}

/** A plan may give muscles or steps as a list. */
const noteOf = (item: WorkoutItem, ...names: string[]) =>
  firstSet(...names.map((name) => textsOf([item[name]].flat()).join(', ')));

const efficiencyText = (rir: string) =>
  rir
    ? `КПД высокий, если последние повторы остаются чистыми и примерно ${rir} повтора остаются в запасе.`
    : 'КПД высокий, когда упражнение даёт нужную нагрузку без боли, рывков и лишней усталости.';

/** The first rule that fits wins. */
function byTitle<Note>(rules: [words: RegExp, note: Note][], otherwise: Note) {
  return (title: string) => rules.find(([words]) => words.test(title.toLowerCase()))?.[1] ?? otherwise;
}

const BALANCE = /разноим|рука-нога|bird|dead bug/;
const PULL = /тяга|подтяг/;
const PRESS = /жим/;

const fallbackMuscles = byTitle(
  [
    [/присед|выпад|нога|жим ног|болгар/, 'Ноги · ягодицы · корпус'],
    [/тяга|подтяг|греб|спин/, 'Спина · бицепс · лопатки'],
    [/жим|груд/, 'Грудь · плечи · трицепс'],
    [/плеч|махи|дельт/, 'Плечи · стабилизация лопатки'],
    [/планк|корпус|пресс|dead bug|pallof/, 'Корпус · контроль таза · стабильность'],
    [/ходьб|кардио/, 'Сердечно-сосудистая система · восстановление'],
  ],
  'Целевая мышечная группа зависит от варианта упражнения',
);

const fallbackPurpose = byTitle(
  [
    [
      BALANCE,
      'Учит корпус держать стабильность, пока руки и ноги двигаются отдельно. Это помогает лучше контролировать таз, поясницу и координацию.',
    ],
    [PULL, 'Развивает тяговую силу, контроль лопаток и баланс плечевого пояса.'],
    [PRESS, 'Развивает жимовое движение и силу верхней части тела.'],
    [/присед|выпад|нога/, 'Даёт нагрузку на ноги и помогает строить силовую базу без лишней суеты.'],
  ],
  'Упражнение поставлено в этот день как часть общей нагрузки недели: оно должно дать стимул, но не разрушить восстановление.',
);

const fallbackTechnique = byTitle(
  [
    [
      /разноим|рука-нога|bird/,
      'Двигайся медленно. Корпус держи ровно, поясницу не проваливай, таз не разворачивай. Лучше меньше повторов, но без потери контроля.',
    ],
    [
      /dead bug/,
      'Поясница остаётся прижатой к полу. Рука и нога уходят медленно, без рывка и без потери положения корпуса.',
    ],
    [PULL, 'Начинай движение с лопаток, не тяни шеей и не добирай повтор рывком корпуса.'],
    [PRESS, 'Держи лопатки и кисти стабильно. Не разводи локти строго в стороны и не ломай запястья.'],
    [/присед|выпад/, 'Колени веди по линии стоп, корпус собран, движение контролируемое без провала таза.'],
  ],
  'Держи движение контролируемым. Работай в заданном диапазоне повторений и не жертвуй техникой ради количества.',
);

const fallbackMistakes = byTitle(
  [
    [
      BALANCE,
      [
        'проваливать поясницу',
        'разворачивать таз вслед за рукой или ногой',
        'делать быстро и терять контроль корпуса',
      ],
    ],
    [PULL, ['тянуть рывком', 'поднимать плечи к ушам', 'терять контроль лопаток']],
    [PRESS, ['ломать запястья', 'разводить локти строго в стороны', 'терять положение лопаток']],
  ],
  ['ускоряться в ущерб технике', 'добивать подход через боль', 'игнорировать заданный запас повторений'],
);
