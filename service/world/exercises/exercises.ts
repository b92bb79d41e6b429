export type Gear = 'barbell' | 'machine' | 'dumbbell' | 'bar' | 'band' | 'body';

/** Id, name, gear, a beginner's working load as a share of body weight (of one dumbbell), the main cue. */
type Row = readonly [string, string, Gear, number, string];

interface MovementTable {
  pattern: 'push' | 'pull' | 'leg' | 'core';
  muscles: readonly [primary: string, ...secondary: string[]];
  purpose: string;
  /** Done for seconds, not for repetitions. */
  isHold?: true;
  rows: readonly Row[];
}

/** Exercises of one movement can take each other's place. */
const MOVEMENTS = {
  chestPress: {
    pattern: 'push',
    muscles: ['chest', 'triceps', 'shoulder'],
    purpose: 'Развивает силу груди и рук.',
    rows: [
      ['bench_barbell', 'Жим штанги лёжа', 'barbell', 0.55, 'Лопатки сведены, стопы на полу'],
      ['bench_dumbbell', 'Жим гантелей лёжа', 'dumbbell', 0.2, 'Опускай гантели до уровня груди'],
      ['incline_press', 'Жим гантелей на наклонной скамье', 'dumbbell', 0.17, 'Наклон около 30 градусов'],
      ['chest_press_machine', 'Жим в тренажёре сидя', 'machine', 0.45, 'Рукояти на уровне середины груди'],
      ['pushup', 'Отжимания от пола', 'body', 0, 'Тело прямое от затылка до пяток'],
      ['incline_pushup', 'Отжимания от опоры', 'body', 0, 'Чем ниже опора, тем тяжелее'],
      ['weighted_dip', 'Брусья с весом', 'bar', 0, 'Опускайся до прямого угла в локтях'],
    ],
  },
  overheadPress: {
    pattern: 'push',
    muscles: ['shoulder', 'triceps'],
    purpose: 'Укрепляет плечи и учит держать корпус.',
    rows: [
      ['overhead_press_barbell', 'Жим штанги стоя', 'barbell', 0.32, 'Не прогибайся в пояснице'],
      ['seated_press', 'Жим гантелей сидя', 'dumbbell', 0.13, 'Локти чуть впереди корпуса'],
      ['shoulder_machine', 'Жим вверх в тренажёре', 'machine', 0.3, 'Спина прижата к опоре'],
      ['lateral_raise', 'Разведения гантелей в стороны', 'dumbbell', 0.06, 'Поднимай до уровня плеч'],
      ['band_press', 'Жим резинки вверх', 'band', 0, 'Живот напряжён, рёбра опущены'],
    ],
  },
  row: {
    pattern: 'pull',
    muscles: ['back', 'biceps'],
    purpose: 'Укрепляет середину спины и поддерживает осанку.',
    rows: [
      ['barbell_row', 'Тяга штанги в наклоне', 'barbell', 0.45, 'Тяни к поясу, спина ровная'],
      ['seated_row', 'Тяга нижнего блока', 'machine', 0.48, 'Сначала сведи лопатки'],
      ['dumbbell_row', 'Тяга гантели в наклоне', 'dumbbell', 0.2, 'Локоть идёт вдоль корпуса'],
      ['face_pull', 'Тяга каната к лицу', 'machine', 0.2, 'Локти выше кистей'],
      ['band_row', 'Тяга резинки к поясу', 'band', 0, 'Задержись на секунду у пояса'],
    ],
  },
  pulldown: {
    pattern: 'pull',
    muscles: ['back', 'biceps'],
    purpose: 'Развивает широчайшие мышцы и хват.',
    rows: [
      ['lat_pulldown', 'Тяга верхнего блока', 'machine', 0.5, 'Веди рукоять к ключицам'],
      ['close_pulldown', 'Тяга верхнего блока узким хватом', 'machine', 0.48, 'Грудь навстречу рукояти'],
      ['dumbbell_pullover', 'Пуловер с гантелью', 'dumbbell', 0.15, 'Локти слегка согнуты'],
      ['band_pulldown', 'Тяга резинки сверху', 'band', 0, 'Плечи не поднимай к ушам'],
      ['pullup', 'Подтягивания', 'bar', 0, 'Начинай с прямых рук, без раскачки'],
      ['weighted_pullup', 'Подтягивания с весом', 'bar', 0, 'Груз висит спокойно, спуск медленный'],
    ],
  },
  squat: {
    pattern: 'leg',
    muscles: ['quads', 'glutes', 'core'],
    purpose: 'Главное движение для силы ног.',
    rows: [
      ['squat_barbell', 'Присед со штангой', 'barbell', 0.65, 'Колени идут по линии носков'],
      ['leg_press', 'Жим ногами', 'machine', 1.2, 'Поясница не отрывается от спинки'],
      ['hack_squat', 'Присед в гакк-тренажёре', 'machine', 0.6, 'Дави всей стопой'],
      ['goblet_squat', 'Присед с гантелью у груди', 'dumbbell', 0.2, 'Грудь вперёд, пятки на полу'],
      ['air_squat', 'Приседания без веса', 'body', 0, 'Опускайся на три счёта'],
    ],
  },
  hinge: {
    pattern: 'leg',
    muscles: ['hamstrings', 'glutes', 'back'],
    purpose: 'Укрепляет заднюю сторону бёдер, ягодицы и поясницу.',
    rows: [
      ['deadlift_barbell', 'Становая тяга', 'barbell', 0.8, 'Гриф скользит вдоль ног'],
      ['romanian_deadlift', 'Румынская тяга', 'barbell', 0.6, 'Таз назад, спина ровная'],
      ['hip_thrust', 'Ягодичный мост со штангой', 'barbell', 0.7, 'Пауза в верхней точке'],
      ['leg_curl', 'Сгибания ног в тренажёре', 'machine', 0.33, 'Не бросай вес на обратном пути'],
      ['dumbbell_deadlift', 'Румынская тяга с гантелями', 'dumbbell', 0.18, 'Гантели близко к ногам'],
      ['glute_bridge', 'Ягодичный мост', 'body', 0, 'Толкайся пятками'],
    ],
  },
  lunge: {
    pattern: 'leg',
    muscles: ['quads', 'glutes'],
    purpose: 'Выравнивает силу ног и тренирует равновесие.',
    rows: [
      ['dumbbell_lunge', 'Выпады с гантелями', 'dumbbell', 0.11, 'Шаг длинный, корпус прямой'],
      ['split_squat', 'Болгарский присед', 'dumbbell', 0.1, 'Вес на передней ноге'],
      ['leg_extension', 'Разгибания ног в тренажёре', 'machine', 0.4, 'Разгибай плавно, без рывка'],
      ['reverse_lunge', 'Выпады назад', 'body', 0, 'Колено мягко идёт к полу'],
      ['step_up', 'Зашагивания на опору', 'body', 0, 'Не отталкивайся нижней ногой'],
    ],
  },
  calves: {
    pattern: 'leg',
    muscles: ['calves'],
    purpose: 'Укрепляет голени и стопы.',
    rows: [
      ['calf_machine', 'Подъёмы на носки в тренажёре', 'machine', 0.5, 'Пауза вверху и внизу'],
      ['dumbbell_calf_raise', 'Подъёмы на носки с гантелями', 'dumbbell', 0.15, 'Колени прямые'],
      ['calf_raise', 'Подъёмы на носки', 'body', 0, 'Поднимайся как можно выше'],
    ],
  },
  biceps: {
    pattern: 'pull',
    muscles: ['biceps'],
    purpose: 'Добавляет рукам силы для тяг.',
    rows: [
      ['dumbbell_curl', 'Сгибания рук с гантелями', 'dumbbell', 0.1, 'Локти остаются на месте'],
      ['hammer_curl', 'Сгибания «молот»', 'dumbbell', 0.11, 'Ладони смотрят друг на друга'],
      ['cable_curl', 'Сгибания рук на блоке', 'machine', 0.22, 'Не раскачивай корпус'],
    ],
  },
  triceps: {
    pattern: 'push',
    muscles: ['triceps'],
    purpose: 'Добавляет рукам силы для жимов.',
    rows: [
      ['cable_pushdown', 'Разгибания рук на блоке', 'machine', 0.24, 'Локти прижаты к бокам'],
      ['overhead_extension', 'Разгибания гантели из-за головы', 'dumbbell', 0.13, 'Локти смотрят вперёд'],
      ['bench_dip', 'Обратные отжимания', 'body', 0, 'Спина близко к опоре'],
    ],
  },
  abs: {
    pattern: 'core',
    muscles: ['core'],
    purpose: 'Укрепляет мышцы живота.',
    rows: [
      ['crunch', 'Скручивания', 'body', 0, 'Не тяни голову руками'],
      ['dead_bug', 'Жук на спине', 'body', 0, 'Поясница прижата к полу'],
      ['leg_raise', 'Подъёмы ног лёжа', 'body', 0, 'Опускай ноги медленно'],
    ],
  },
  hold: {
    pattern: 'core',
    muscles: ['core', 'shoulder'],
    purpose: 'Учит корпус оставаться жёстким под нагрузкой.',
    isHold: true,
    rows: [
      ['plank', 'Планка', 'body', 0, 'Таз не провисает, дыхание ровное'],
      ['side_plank', 'Боковая планка', 'body', 0, 'Локоть точно под плечом'],
      ['hollow_hold', 'Лодочка на спине', 'body', 0, 'Лопатки и пятки над полом'],
    ],
  },
} as const satisfies Record<string, MovementTable>;

export type Movement = keyof typeof MOVEMENTS;

export interface Exercise extends Omit<MovementTable, 'rows'> {
  id: string;
  name: string;
  movement: Movement;
  gear: Gear;
  loadShare: number;
  cue: string;
}

export function exercisesOf(movement: Movement): Exercise[] {
  const { rows, ...shared }: MovementTable = MOVEMENTS[movement];
  return rows.map(([id, name, gear, loadShare, cue]) => ({
    id,
    name,
    movement,
    gear,
    loadShare,
    cue,
    ...shared,
  }));
}

export function findExercise(id: string): Exercise | undefined {
  return (Object.keys(MOVEMENTS) as Movement[]).flatMap(exercisesOf).find((exercise) => exercise.id === id);
}
