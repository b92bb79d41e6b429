/*
 * Checks how the candidates of one meal become a single offer, and how that offer is worded. A
 * small overlay with one member and one day is built for each case and read through the same
 * function the panel uses.
 */
import type { JsonRecord } from '@/lib/read';
import {
  familyPortionQuestion,
  familyPortionText,
  familyTrainingMemberPortionPreviewForMeal,
} from './familyTrainingPortion';

/**
 * A candidate that passes every condition, so that a case names just the field it spoils.
 */
const offer = (fields: JsonRecord) => ({
  meal_index: 1,
  preview_available: true,
  can_adjust_member_portion: true,
  old_member_grams: 200,
  new_member_grams: 180,
  ...fields,
});

function previewOf(candidates: JsonRecord[], viewer = 'usr_anna') {
  const days = [{ day_index: 2, ymd: '2026-03-11', portion_adjustment_candidates: candidates }];
  const overlay = { members: [{ member_user_id: 'usr_anna', days }] };
  const place = { day: { ymd: '2026-03-11' }, meal: { title: 'Обед' }, mealIndex: 1 };
  return familyTrainingMemberPortionPreviewForMeal(
    { family_training_nutrition_overlay_shadow: overlay },
    viewer,
    place,
  );
}

// The bread is left out because its old portion is 0 g. The rest add up to -12.34 - 20 + 0 =
// -32.34, rounded to -32.3 and told as 32 g. The oil takes part in the sum but is third, so it is
// not named.
test('several foods are told as one change, with two of them by name', () => {
  const preview = previewOf([
    offer({ delta_grams: -12.34, name: 'Рис', meal_title: 'Обед' }),
    offer({ delta_grams: -20, name: 'Курица' }),
    offer({ delta_grams: 0, name: 'Масло' }),
    offer({ delta_grams: 50, name: 'Хлеб', old_member_grams: 0 }),
  ])!;
  expect(preview.delta_grams_total).toBe(-32.3);
  expect(familyPortionText(preview)).toBe(
    'Можно снизить примерно 32 г в этом приёме. Затронет: Рис, Курица.',
  );
  expect(familyPortionQuestion(preview)).toContain('в «Обед» примерно на -32 г?');
});

test.each([
  ['no preview', [offer({ preview_available: false })], 'usr_anna'],
  ['another meal', [offer({ meal_index: 0 })], 'usr_anna'],
  ['another viewer', [offer({})], 'usr_oleg'],
  ['nobody', [offer({})], ''],
])('there is no offer for %s', (_, candidates, viewer) => expect(previewOf(candidates, viewer)).toBeNull());
