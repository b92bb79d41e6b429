/*
 * Checks how a member's profile, partly in free Russian wording, becomes the parameters for
 * requesting or editing a plan. Requests and edits fill gaps differently, so the same profile is
 * put through both.
 */
import {
  avoidFoodsFromProfile,
  experienceToParam,
  goalToParam,
  planTrainingParamsFromProfile,
  requestTrainingParams,
  resolveBackendGoal,
  returningToParam,
  trainingDaysPrefFromProfile,
} from './profileParams';

// Each row holds a profile, the pair expected for a request and the pair expected for an edit.
// Nine days are cut to 7; zero days become none and 4 in a request, while an edit keeps the 0.
test.each([
  [{ goal: { days_per_week: 3 } }, ['none', 4], ['home_basic', 3]],
  [{ goal: { equipment: 'Gym', days_per_week: 9 } }, ['gym', 7], ['gym', 7]],
  [{ goal: { equipment: 'gym', days_per_week: 0 } }, ['none', 4], ['none', 0]],
  [{ goal: { equipment: 'gym', daysPerWeek: '' }, training_days: 3 }, ['none', 4], ['gym', 3]],
  [{ goal: { equipment: '' }, equipment: 'gym' }, ['home_basic', 4], ['gym', 4]],
  [{ equipment: 'gym', training: { mode: 'without_training' } }, ['none', 4], ['none', 0]],
  [{ equipment: 'gym', training: { label: 'Без тренировок' } }, ['none', 4], ['gym', 4]],
])('the profile %j asks for %j and edits with %j', (profile, requested, edited) => {
  const pair = ({ equipment, days_per_week }: { equipment: string; days_per_week: number }) => [
    equipment,
    days_per_week,
  ];
  expect(pair(requestTrainingParams(profile))).toEqual(requested);
  // The empty plan leaves the profile as the only source for the edit.
  expect(pair(planTrainingParamsFromProfile(profile, {}))).toEqual(edited);
});

test('for an edit the plan’s own training values come first', () => {
  const plan = { days_per_week: 2, equipment: 'gym', experience: 'advanced', returning: '1_3m' };
  expect(
    planTrainingParamsFromProfile({ goal: { equipment: 'none', experience: 'Новичок' } }, plan),
  ).toMatchObject(plan);
});

// '30 дней' must give none, although it begins with the same digit as the answers about three
// months.
test.each([
  [
    goalToParam,
    {
      Рекомпозиция: 'recomp',
      'Поддержание массы': 'maintenance',
      Похудение: 'cut',
      Набор: 'gain',
      '': 'maintenance',
    },
  ],
  [
    experienceToParam,
    {
      'Опыта нет': 'beginner',
      '1–2 года': 'intermediate',
      Опытный: 'advanced',
      intermediate: 'intermediate',
    },
  ],
  [
    returningToParam,
    { '': 'none', '2_4w': '2_4w', '1–3 месяца': '1_3m', 'Более 3 месяцев': '3m_plus', '30 дней': 'none' },
  ],
])('%p knows the member’s words', (toParam, params) => {
  expect(Object.keys(params).map((words) => toParam(words))).toEqual(Object.values(params));
});

// The plan's goal wins over the profile's, and an unknown code gives way to the title. An empty
// goal in the plan is not replaced by active_goal; the profile then decides, with 'maintain' and
// not the 'maintenance' of goalToParam.
test.each([
  [{ goal: 'Сушка' }, 'cut'],
  [{ goal: { code: 'x', title: 'Набор массы' } }, 'gain'],
  [{ goal: '', active_goal: 'cut' }, 'maintain'],
  [null, 'maintain'],
])('with the plan %j a member who keeps their weight has the goal %s', (plan, goal) => {
  expect(resolveBackendGoal({ goal: { goal: 'Поддержание' } }, plan)).toBe(goal);
});

// One allergy text yields both dairy and gluten, and the pork among the dislikes is dropped as a
// repeat.
test('each food to avoid is named once: flags, then allergies, then dislikes', () => {
  const dietary = { halal: true, kosher: true, allergies: ['Молоко и глютен'] };
  expect(avoidFoodsFromProfile({ dietary, avoid_foods: ' soy, pork,' })).toEqual([
    'pork',
    'seafood',
    'dairy',
    'gluten',
    'soy',
  ]);
});

// The second 1, the 8 and the word are dropped, and the rest is sorted to 1,5. A text of blanks
// and commas gives null, not an empty text.
test('preferred days are weekdays, each once and ascending', () => {
  expect(trainingDaysPrefFromProfile({ training_days_pref: [5, 1, 1, 8, 'среда'] })).toBe('1,5');
  expect(trainingDaysPrefFromProfile({ training_days_pref: ' ,' })).toBeNull();
});
