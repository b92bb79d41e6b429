import { clock } from '../clock';
import {
  buildPlanQueryParams,
  buildPlanUrl,
  getProfileUserId,
  getProfileWeightKg,
  planEquipmentToParam,
  planExperienceToParam,
  planGoalToParam,
  type PlanQueryOptions,
  planReturningToParam,
} from './planQuery';

function query(fields: object, options: PlanQueryOptions = {}) {
  return new URLSearchParams(buildPlanQueryParams({ user_id: '42', weight: 80, ...fields }, options));
}

test('a profile gives one exact query, with the time at its end unless that is declined', () => {
  const profile = {
    version: 2,
    basic: { user_id: '42', weight: '82,5' },
    goal: {
      goal: 'Похудение',
      experience: 'Новичок (1–2 года)',
      equipment: 'gym_basic',
      training_days_pref: '5, 1,1,3',
    },
    dietary: { halal: true, allergies: ['Орехи, рыба'] },
  };
  const url =
    'https://api.example/plan?user_id=42&goal=cut&weight_kg=82.5&auto_week=1&planner=v2&debug=0&view=mobile_plan' +
    '&include_next_week_preview=0&snapshot_contract=personal_mobile_v1&days_per_week=3&experience=beginner' +
    '&equipment=gym&training_days_pref=1%2C3%2C5&returning=none&avoid_foods=pork&avoid_foods=fish' +
    '&avoid_foods=nuts&strength_focus_enabled=false';
  jest.spyOn(clock, 'now').mockReturnValue(1736150400000);

  expect(buildPlanUrl('https://api.example', profile, { includeCacheBuster: false })).toBe(url);
  expect(buildPlanUrl('https://api.example', profile)).toBe(`${url}&t=1736150400000`);
});

test.each<[PlanQueryOptions, string, string | null]>([
  [{ userId: ' 7 ' }, 'user_id', '7'],
  [{ userId: ' ' }, 'user_id', '42'],
  [{ weekIndex: 0 }, 'week_index', '0'],
  [{ weekIndex: '2' }, 'week_index', '2'],
  [{ weekIndex: 'next' }, 'week_index', null],
  [{ autoWeek: false }, 'auto_week', null],
  [{ view: null }, 'view', null],
  [{ view: '' }, 'view', 'mobile_plan'],
  [{ includeNextWeekPreview: true }, 'include_next_week_preview', '1'],
])('the option %j makes %s %p', (options, name, value) => {
  expect(query({}, options).get(name)).toBe(value);
});

test.each([
  [{}, '4', null],
  [{ training_days_pref: '6,,0,9,x', days_per_week: 5 }, '2', '0,6'],
  [{ training_days_pref: '0,1,2,3,4,5,6', equipment: 'none' }, '4', '0,1,2,3,4,5,6'],
  [{ training_days_pref: [1, 3], training: { daysPerWeek: '3,5' } }, '3.5', null],
  [{ workouts_per_week: 9 }, '7', null],
])('%j trains on %s days a week, preferring %p', (fields, count, preferred) => {
  expect(query(fields).get('days_per_week')).toBe(count);
  expect(query(fields).get('training_days_pref')).toBe(preferred);
});

test.each([
  [{ dietary: { kosher: true, halal: true, glutenFree: true } }, ['gluten', 'pork', 'seafood']],
  [{ dietary: { allergies: ['Яйца', 'мёд', 'Молочное, пшеница'] } }, ['eggs', 'dairy', 'gluten']],
  [{ dietary: { noPork: true }, avoid_foods: 'Чеснок, pork,, лук' }, ['pork', 'Чеснок', 'лук']],
  [{ nutrition: { avoidFoods: [' лук ', '', {}] } }, ['лук']],
])('%j avoids %j', (fields, foods) => {
  expect(query(fields).getAll('avoid_foods')).toEqual(foods);
});

test('a strength goal sends its current level only when the member knows it', () => {
  const strengthPart = (knows_current_level: boolean) => {
    const levels = { current_weight_kg: 72.5, current_reps: 5, goal_extra_weight_kg: null, goal_reps: 8 };
    const strengthGoal = {
      enabled: true,
      exercise_id: 'squat_barbell' as const,
      knows_current_level,
      ...levels,
    };
    return buildPlanQueryParams({ id: 42, weight: 80 }, { strengthGoal })
      .filter(([name]) => name.startsWith('strength_'))
      .map((pair) => pair.join('=').replace('strength_', ''))
      .join(' ');
  };
  const start = 'focus_enabled=true exercise_id=squat_barbell';
  expect(strengthPart(true)).toBe(
    `${start} knows_current_level=true current_weight_kg=72.5 current_reps=5 goal_reps=8`,
  );
  expect(strengthPart(false)).toBe(`${start} knows_current_level=false goal_reps=8`);
});

test('no plan is asked for without a user or a weight', () => {
  expect(() => buildPlanQueryParams({})).toThrow('Не удалось определить пользователя для загрузки плана.');
  expect(() => query({ weight: 0 })).toThrow('В профиле не найден корректный вес.');
});

test('user and weight are found in profiles of older shapes', () => {
  expect(getProfileUserId({ basic: { user_id: '' }, account: { user_id: 42 }, id: 'row' })).toBe('42');
  expect(getProfileUserId({ user_id: ' ', id: 'row' })).toBe('');
  expect(getProfileWeightKg({ basic: { weight: -1 }, weight: 'много', body: { weight_kg: '61,5' } })).toBe(
    61.5,
  );
});

test.each([
  [planGoalToParam, 'Рекомпозиция тела', 'recomp'],
  [planGoalToParam, 'Сушка', 'cut'],
  [planGoalToParam, 'Набор массы', 'gain'],
  [planGoalToParam, 'Поддержание', 'maintenance'],
  [planExperienceToParam, 'Опыта нет', 'beginner'],
  [planExperienceToParam, 'Средний (3–5 лет)', 'intermediate'],
  [planExperienceToParam, 'Опытный (5+ лет)', 'advanced'],
  [planEquipmentToParam, 'Без тренировок', 'none'],
  [planEquipmentToParam, 'Зал', 'gym'],
  [planEquipmentToParam, '', 'home_basic'],
  [planReturningToParam, 'Более 3 месяцев', '3m_plus'],
  [planReturningToParam, '1–3 месяца', '1_3m'],
  [planReturningToParam, '2-4w', '2_4w'],
  [planReturningToParam, '2–4 недели', '2_4w'],
  [planReturningToParam, '2–4 месяца', 'none'],
])('%p turns %p into %s', (toParam, text, code) => {
  expect(toParam(text)).toBe(code);
});
