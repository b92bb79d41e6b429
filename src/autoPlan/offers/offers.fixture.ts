import type { JsonRecord } from '@/lib/read';
import { type OpenEditor, pass, SETTLED_MS } from '@testing/autoPlan/openEditor';
import { itemAt } from '../editing/editing.fixture';
import { offerCardOf } from './offerCard';

export const PORTIONS = 'rebalance_remaining_meal_portions';
export const STOCK = 'inventory_today_rebuild_meal';

export function contractOf(
  patch_kind: string,
  meal_title: string,
  fields: JsonRecord = {},
  target: JsonRecord = {},
) {
  return {
    patch_id: `patch_${meal_title}`,
    patch_kind,
    status: 'patch_contract_ready_shadow',
    expected_before: { fingerprint: '8c1f20d7a94e' },
    target: { meal_title, ...target },
    ...fields,
  };
}

/** The outbox of the app that runs now, with its real handlers. */
export async function startOutbox() {
  (await import('@/lib/mutationOutbox/handlers/defaultHandlers')).registerDefaultMutationOutboxHandlers();
  const runtime = await import('@/lib/mutationOutbox/runtime');
  return {
    statuses: async () => (await runtime.getMutationOutboxOperations()).map(({ status }) => status),
    /** Long enough for any retry that is due. */
    async drain() {
      void runtime.activateMutationOutboxAccount();
      await pass(120_000);
    },
  };
}

export const cardOf = (editor: OpenEditor) => offerCardOf(editor.get());

/** The staged offers change the first item of a meal. */
export const firstItem = (editor: OpenEditor, slot: string) => editor.core.draftOfSlot(slot)[0];

/** Every change of that item from now on, as the screen would draw it. */
export function recordFirstItem(editor: OpenEditor, slot: string, field: 'grams' | 'food_id') {
  const drawn = [firstItem(editor, slot)?.[field]];
  editor.subscribe(() => {
    const value = firstItem(editor, slot)?.[field];
    if (value !== drawn.at(-1)) drawn.push(value);
  });
  return drawn;
}

/** Strikes out the meal's last item, and goes back to the meal that was in view. */
export async function editMeal(editor: OpenEditor, slot: string) {
  const { selectedSlot } = editor.get();
  editor.actions.openMealSlot(slot);
  await editor.actions.removeDraftItem(itemAt(editor, -1));
  await editor.run(editor.actions.openMealSlot(selectedSlot));
}

/** What the meal shows when the member turns to it from another one. */
export async function revisit(editor: OpenEditor, slot: string) {
  for (const next of ['breakfast', slot]) await editor.run(editor.actions.openMealSlot(next));
  const { shownItems, hasChanges } = editor.get();
  return { grams: shownItems[0]?.grams, food: shownItems[0]?.food_id, hasChanges };
}

export const firstFoodOf = ({ materialized_items }: { materialized_items: { food_id: string }[] }) =>
  materialized_items[0]?.food_id;

/** Answers the waiting question with that button and gives its title and message. */
export async function press(button: string) {
  const { alerts } = await import('@/platform/alerts');
  const alert = alerts.current();
  const pressed = alert?.buttons.find(({ text }) => text === button);
  if (!alert || !pressed) throw new Error(`No alert with the button ${button}`);
  alerts.answer(alert, pressed);
  await pass(SETTLED_MS);
  return [alert.title, alert.message];
}
