/*
 * Builds a fixed list of seeded wards once, when the module loads, and offers a lookup by user id.
 * Each row is a positional tuple that WARDS expands into an object, replacing the access key with
 * its scopes from ACCESS and working out the account and hasLeft from the row's place in the
 * table. Order therefore carries meaning: a row inserted in the middle renumbers the accounts
 * after it, and the trainer's calendar picks its visitors by those account names. byId is derived
 * from the finished WARDS and has to stay below it.
 */
import type { Extra } from '../../extras';
import type { Scope } from '../links';
import type { WorkoutReport } from '../workouts';

export interface SeededWard extends Extra {
  /** The trainer's private name and sign. */
  alias: string;
  icon: string;
  /**
   * Wards with the same access key hold the same array from ACCESS, so changing it in place would
   * change them all.
   */
  scopes: Scope[];
  /** What has become of today's workout; null without one. */
  today: WorkoutReport['status'] | 'planned' | null;
  /** Eaten so far today, as a share of the day's energy. */
  eaten: number;
  hasLeft: boolean;
}

/**
 * The satisfies clause checks the lists against Scope but keeps the exact keys, so that Row
 * accepts only these names. A plain annotation would widen the keys to string and let a misspelt
 * one through.
 */
const ACCESS = {
  all: [
    'profile.read',
    'training.read',
    'training.assign',
    'contact.read',
    'food.read',
    'food.assign',
    'measurements.read',
    'photos.read',
  ],
  training: ['training.read', 'training.assign'],
  trainingAndPhone: ['training.read', 'training.assign', 'contact.read'],
  onlyLooking: ['profile.read', 'training.read', 'food.read', 'measurements.read'],
  food: ['food.read', 'food.assign', 'measurements.read'],
  nothing: [],
} satisfies Record<string, Scope[]>;

/**
 * Read by position, so a new column needs the same place here, in ROWS and in the destructuring of
 * WARDS. Only alias and icon may be left off; a row with an icon but no alias passes an empty
 * alias to keep the icon in its place. The eaten share may exceed 1: 1.12 is 12 percent above the
 * day's energy.
 */
type Row = [
  name: string,
  gender: 'М' | 'Ж',
  body: [age: number, height: number, weight: number],
  goal: Extra['goal'],
  access: keyof typeof ACCESS,
  today: SeededWard['today'],
  eaten: number,
  alias?: string,
  icon?: string,
];

/** The accounts "ward3", "ward4" … The last two have ended their coaching. */
const ROWS: Row[] = [
  ['Вероника Лапина', 'Ж', [36, 170, 74], 'Похудение', 'all', 'skipped', 0.35, 'Ника, колено!', 'banana'],
  ['Степан Горин', 'М', [22, 178, 66], 'Набор массы', 'all', 'completed', 0.82, '', 'steak'],
  ['Алла Рыбакова', 'Ж', [51, 163, 70], 'Поддержание', 'training', 'planned', 0, '', 'smile'],
  ['Денис Ким', 'М', [33, 174, 81], 'Рекомпозиция тела', 'all', 'partial', 1.12, 'Денис, жим', 'dumbbell'],
  ['Оксана Юдина', 'Ж', [30, 166, 63], 'Похудение', 'all', 'planned', 0.48],
  ['Геннадий Фролов', 'М', [58, 176, 88], 'Поддержание', 'trainingAndPhone', 'completed', 0, '', 'archer'],
  ['Эльвира Сафина', 'Ж', [27, 172, 59], 'Набор массы', 'food', null, 0.64],
  ['Пётр Ильин', 'М', [40, 185, 97], 'Похудение', 'all', 'skipped', 0],
  ['', 'М', [29, 180, 78], 'Рекомпозиция тела', 'all', 'planned', 0.3],
  [
    'Константин Преображенский-Заславский',
    'М',
    [44, 179, 90],
    'Похудение',
    'all',
    'planned',
    0.51,
    '',
    'web',
  ],
  ['Тая', 'Ж', [19, 160, 52], 'Набор массы', 'onlyLooking', 'completed', 0.7, '', 'ghost'],
  ['Руслан Ахметов', 'М', [35, 183, 85], 'Рекомпозиция тела', 'nothing', null, 0],
  ['Зоя Мартынова', 'Ж', [62, 158, 66], 'Поддержание', 'all', 'completed', 0.9, 'Зоя Павловна'],
  ['Игорь Чернов', 'М', [26, 177, 72], 'Набор массы', 'training', 'skipped', 0],
  ['Лилия Громова', 'Ж', [39, 168, 77], 'Похудение', 'all', null, 0.42],
  ['Артур Вебер', 'М', [31, 190, 94], 'Рекомпозиция тела', 'all', 'planned', 0.55, '', 'holy-bomb'],
  ['Нелли Осипова', 'Ж', [45, 165, 69], 'Похудение', 'food', null, 1.05],
  ['Виктор Сом', 'М', [37, 175, 83], 'Похудение', 'all', 'partial', 0.6],
  ['Майя Левина', 'Ж', [24, 171, 60], 'Рекомпозиция тела', 'all', 'planned', 0.2, '', 'dinosaur'],
  ['Антон Дьяченко', 'М', [28, 182, 79], 'Набор массы', 'all', 'completed', 0.77],
  ['Раиса Ганина', 'Ж', [55, 161, 72], 'Похудение', 'trainingAndPhone', 'planned', 0, 'Раиса, утро'],
  ['Марк Соловей', 'М', [21, 176, 70], 'Набор массы', 'all', null, 0],
  ['Ева Котова', 'Ж', [32, 169, 64], 'Поддержание', 'all', 'completed', 0.66],
  ['Семён Рудаков', 'М', [48, 173, 92], 'Похудение', 'onlyLooking', 'skipped', 0.95],
  ['Ксения Быстрова', 'Ж', [29, 174, 66], 'Рекомпозиция тела', 'all', 'planned', 0.38],
  ['Леонид Шубин', 'М', [53, 180, 86], 'Поддержание', 'nothing', null, 0, 'Лёня'],
  ['Диана Абрамова', 'Ж', [23, 164, 55], 'Набор массы', 'all', 'planned', 0.46],
  ['Фёдор Жилин', 'М', [42, 178, 89], 'Похудение', 'all', 'planned', 0.58],
  ['Инга Савельева', 'Ж', [34, 167, 68], 'Похудение', 'nothing', null, 0],
  ['Матвей Панов', 'М', [25, 181, 75], 'Набор массы', 'nothing', null, 0, 'Матвей, зал на Садовой'],
];
const FIRST_NUMBER = 3;
/**
 * Counted from the end: with 30 rows, places 28 and 29 have left, which are ward31 and ward32. A
 * row appended to the table would move this mark.
 */
const LEFT = 2;

export const WARDS: SeededWard[] = ROWS.map(
  ([name, gender, [age, height, weight], goal, access, today, eaten, alias = '', icon = ''], at) => ({
    account: `ward${FIRST_NUMBER + at}`,
    name,
    gender,
    age,
    height,
    weight,
    goal,
    alias,
    icon,
    scopes: ACCESS[access],
    today,
    eaten,
    hasLeft: at >= ROWS.length - LEFT,
  }),
);

/**
 * Keys are the account with "usr_" before it, so ward3 is found as usr_ward3.
 */
const byId = new Map(WARDS.map((ward) => [`usr_${ward.account}`, ward]));

export const seededWard = ({ userId }: { userId: string }) => byId.get(userId);
