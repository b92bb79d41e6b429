/*
 * Checks that overlays stack on one meal and come off again in reverse. Lunch is set to 70 and
 * then to 55 grams by two operations; each overlay remembers what was shown when it was added,
 * nothing for the first and 70 for the second. `take` hands that memory back, and `putMealsBack`
 * shows it.
 */
import { operationOf, mealRebalance } from '@/lib/mutationOutbox/mutations.fixture';
import { draft } from '../draft/draftItem.fixture';
import { createAutoPlanEditor } from '../state/createAutoPlanEditor';
import { createOverlays } from './overlays';
import { putMealsBack } from './patchedMeals';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

test('of two changes of a meal the newer is shown, and each is undone to what lay beneath it', () => {
  const { core } = createAutoPlanEditor({ ymd: '2026-03-11' });
  const overlays = createOverlays(core);
  const shownGrams = () => core.get().slotDrafts.get('lunch')?.[0]?.grams;
  const operations = [70, 55].map((grams) => {
    const operation = operationOf(mealRebalance(), { op_id: `mout_${grams}` });
    overlays.add(operation, new Map([['lunch', [draft({ grams })]]]));
    return operation;
  });

  const shown = [shownGrams()];
  // Newest first, since each overlay's memory is the state left by the one before it.
  for (const operation of operations.reverse()) {
    putMealsBack(core, overlays.take(operation)?.previousBySlot ?? new Map());
    shown.push(shownGrams());
  }
  expect(shown).toEqual([55, 70, undefined]);
  // The slot itself must be gone, not left behind with an empty list.
  expect(core.get().slotDrafts.has('lunch')).toBe(false);
});
