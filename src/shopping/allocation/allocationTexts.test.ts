import { allocationTexts } from './allocationTexts';

test.each([
  [
    { can_apply: true, blocked_days_count: 0 },
    'Доступные продукты распределены с учётом дневных целей.',
    /^$/,
  ],
  [
    { can_apply: true, partial_apply: true, macro_audit: { outside_days_count: 2 } },
    'Безопасные изменения готовы. Без изменений: 2 дня.',
    /^Применятся только безопасные/,
  ],
  [
    { can_apply: false, blocked_days_count: 5, ready_patch_contracts_count: 3 },
    'Безопасного варианта пока нет: 5 дней.',
    /^Пока нет набора изменений/,
  ],
  [{}, 'Доступные продукты распределены с учётом дневных целей.', /Менять рацион не требуется/],
])('the preview %j is summed up as "%s"', (preview, verdict, note) => {
  const texts = allocationTexts(preview);
  expect(texts.verdict.text).toBe(verdict);
  expect(texts.closingNote).toMatch(note);
});

test('days, obstacles and advice are put into words', () => {
  const texts = allocationTexts({
    allocation_window: { changed_days_count: 2, from_ymd: '2026-12-31', through_ymd: '2027-01-01' },
    day_coverage: [
      { ymd: '2026-03-08', status: 'partial', changed_meals_count: 5, unresolved_food_ids: ['egg', 'rice'] },
      { ymd: '2026-13-08', status: 'blocked' },
    ],
    macro_blockers: [
      { macro: 'protein', direction: 'deficit', absolute_gap: 12.34, actual: 87.66, target: 100 },
      { macro: 'kcal', direction: 'excess', absolute_gap: 300, actual: 2300, target: 2000 },
    ],
    missing_nutrition: [
      { title: 'Овощи', recommended_add_grams: 349.6, recommended_add_servings: 2 },
      { title: 'Рыба', recommended_add_servings: 1.5 },
      { recommended_add: 4.4, unit: 'мг' },
    ],
  });

  expect(texts.window).toBe('Запас распределён на 2 дня: 31 декабря — 1 января.');
  expect([...texts.days, ...texts.blockers, ...texts.recommendations].map(Object.values)).toEqual([
    ['8 марта', 'частично · 5 приёмов, не хватило для 2'],
    ['День', 'без изменений · не прошёл контроль КБЖУ'],
    ['День', 'Не хватает 12,3 г белка. Сейчас 87,7 г, цель 100 г.'],
    ['День', 'Выше цели на 300 ккал. Сейчас 2300 ккал, цель 2000 ккал.'],
    ['Овощи', '350 г'],
    ['Рыба', '1,5 порц.'],
    ['Рацион', '4 мг'],
  ]);
});

test('a long preview is cut to a week of days and six reasons', () => {
  const nine = Array(9).fill({});
  const { days, blockers, recommendations } = allocationTexts({
    day_coverage: nine,
    macro_blockers: nine,
    nutrition_recommendations: nine,
  });
  expect([days.length, blockers.length, recommendations.length]).toEqual([7, 6, 6]);
});
