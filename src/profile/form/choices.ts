/** What the form offers. A `value` is what the profile stores. */

export const GOALS = [
  {
    value: 'Похудение',
    label: 'Похудеть',
    goalIconName: 'trending-down',
    hint: 'AI аккуратно снижает калории и держит белок, чтобы вес уходил без провалов.',
  },
  {
    value: 'Рекомпозиция тела',
    label: 'Рекомпозиция',
    goalIconName: 'arm-flex-outline',
    hint: 'AI держит баланс питания и силовой стимул, чтобы менять форму тела.',
  },
  {
    value: 'Набор массы',
    label: 'Набрать',
    goalIconName: 'trending-up',
    hint: 'AI добавляет ресурс и следит, чтобы набор не уехал в лишний жир.',
  },
  {
    value: 'Поддержание',
    label: 'Поддержка',
    goalIconName: 'sync',
    hint: 'AI стабилизирует рацион и помогает держать текущую форму.',
  },
] as const;

/**
 * Compares the whole stored value, not the label: "Похудение" finds the first goal, "Похудеть"
 * gives undefined, as does an empty or unknown goal.
 */
export const findGoal = (goal: string) => GOALS.find(({ value }) => value === goal);

/**
 * Looser than `findGoal`: any text containing either stem counts, in any case. "Рекомпозиция тела"
 * and "Recomposition" pass, "Набор массы" doesn't.
 */
export const isRecompositionGoal = (goal: string) => /рекомп|recomp/i.test(goal);

/**
 * The sign before each word belongs to the label only; the value is the bare letter.
 */
export const GENDERS = [
  { value: 'М', label: '♂  Мужской' },
  { value: 'Ж', label: '♀  Женский' },
];

/**
 * Plain strings with no separate value, so rewording one changes the choice itself, not just how
 * it looks.
 */
export const EXPERIENCES = ['Опыта нет', 'Новичок (1–2 года)', 'Средний (3–5 лет)', 'Опытный (5+ лет)'];

/**
 * Ordered from no break to the longest one. Here "none" goes with "Сейчас", that is, training now.
 */
export const RETURNING_OPTIONS = [
  { value: 'none', label: 'Сейчас' },
  { value: '2_4w', label: '2–4 недели назад' },
  { value: '1_3m', label: '1–3 месяца' },
  { value: '3m_plus', label: 'Более 3 месяцев' },
];

/**
 * Here "none" means no training at all, unlike the "none" of `RETURNING_OPTIONS`, so the two
 * lists' values must not be mixed.
 */
export const EQUIPMENT_MODES = [
  { value: 'home_basic', label: 'Тренировки дома' },
  { value: 'gym_basic', label: 'Тренировки в зале' },
  { value: 'none', label: 'Без тренировок' },
];

/**
 * These values are numbers, so a strict comparison with text fails: the string "3" doesn't match
 * 3.
 */
export const MEAL_COUNTS = [
  { value: 2, hint: 'Плотные приёмы, кандидат на 16/8' },
  { value: 3, hint: 'Простой режим без обязательных перекусов' },
  { value: 4, hint: 'Стандарт: завтрак, обед, полдник, ужин' },
  { value: 5, hint: 'Удобно для набора и тренировочных дней' },
];

/** Each sets a flag of the form, or a word among its allergies. */
export const DIETARY_SWITCHES = [
  { label: 'Без лактозы', flag: 'lactoseFree' },
  { label: 'Без глютена', flag: 'glutenFree' },
  { label: 'Без орехов', allergy: 'Орехи' },
  { label: 'Без рыбы/морепродуктов', allergy: 'Рыба/морепродукты' },
  { label: 'Без яиц', allergy: 'Яйца' },
  { label: 'Без свинины', flag: 'noPork' },
  { label: 'Вегетарианство', flag: 'vegetarian' },
] as const;
