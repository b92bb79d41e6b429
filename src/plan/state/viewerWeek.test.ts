/*
 * Checks how a family week and the member's own week are merged into one. The first test follows a
 * single day through day matching, meal pairing and item marking; the others cover the last resort
 * for matching days and the inputs that give null.
 */
import { buildViewerWeekFromFamilyWeekPlan } from './viewerWeek';

/**
 * The other member comes first, so taking a portion by position instead of by user_id would give
 * 300 g of rice.
 */
const portions = (mine: object[]) => [
  { user_id: 'other', items: [{ food_id: 'rice', grams: 300 }] },
  { user_id: 'me', items: mine },
];

test('the viewer gets their portion, their own training, and of their own meal everything but the food', () => {
  // Dinner is listed before lunch on purpose: the expected rows have lunch first and dinner at
  // meal_index 1.
  const familyWeek = {
    week_plan: [
      {
        ymd: '2026-03-09',
        day_index: 0,
        workout: { kind: 'family' },
        meals: [
          { slot: 'dinner', items: [{ id: 'soup' }] },
          {
            slot: 'lunch',
            member_portions: portions([
              { id: 'rice', grams: 120 },
              { id: 'egg', replacement_id: 'fmr_1' },
            ]),
          },
        ],
      },
    ],
  };
  // Only the date leads to the right day here. By place, the family's first day would get the rest
  // day of 2026-03-08.
  const own = [
    { ymd: '2026-03-08', day_index: 6, workout: { kind: 'rest' } },
    {
      ymd: '2026-03-09',
      workout: { kind: 'strength' },
      meals: [
        { slot: 'breakfast', note: 'утро' },
        { slot: 'lunch', note: 'день', items: [{ id: 'fish' }], base_items: [{ id: 'fish' }] },
      ],
    },
  ];

  const rows = buildViewerWeekFromFamilyWeekPlan(familyWeek, own, 'me');

  expect(rows).toMatchObject([
    {
      workout: { kind: 'strength' },
      meals: [
        {
          title: 'Обед',
          note: 'день',
          items: [
            { food_id: 'rice', item_id: 'rice', grams: 120, portion_user_id: 'me', replacement_scope: '' },
            {
              family_item_index: 1,
              replacement_scope: 'my_family_restriction',
              replacement_reason: 'family_member_restriction',
            },
          ],
        },
        // No portion of their own: the shared food. And the meal at its place is taken already.
        expect.not.objectContaining({ note: expect.anything() }),
      ],
    },
  ]);
  expect(rows).toMatchObject([
    { meals: [{}, { items_full: [{ food_id: 'soup', meal_index: 1, meal_title: 'Ужин' }] }] },
  ]);
  // The member's own lunch lends its note, while its items and base_items must both be
  // overwritten.
  expect(JSON.stringify(rows)).not.toContain('fish');
});

test('a day that matches no own day takes the one at its place', () => {
  // Dates differ and so do the indexes, 3 against 0, which leaves place 0. The training is taken
  // from there, but the date stays the family's.
  const rows = buildViewerWeekFromFamilyWeekPlan(
    { week_plan: [{ ymd: 'x' }], viewer_week_plan: [{ ymd: '2026-03-16', day_index: 3 }] },
    [{ ymd: '2026-03-09', day_index: 0, training: 'own' }],
    'me',
  );
  expect(rows).toMatchObject([{ ymd: '2026-03-16', training: 'own' }]);
});

test('without days or a viewer there is no week', () => {
  expect(buildViewerWeekFromFamilyWeekPlan({ week_plan: [] }, [], 'me')).toBeNull();
  expect(buildViewerWeekFromFamilyWeekPlan({ week_plan: [{}] }, [], '')).toBeNull();
});
