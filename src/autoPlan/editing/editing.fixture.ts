import { isLocalDay } from '@/lib/localDay';
import { loggedItems } from '@service/world/foodLog';
import { type OpenEditor, pass, TODAY } from '@testing/autoPlan/openEditor';
import type { TestService } from '@testing/startService';
import type { AutoPlanDraftItem } from '../draft/draftItem';

export const LOG_ITEM = '/nutrition/log/item';
export const CONFIRM = 'POST /nutrition/log/meal/confirm';
export const CANDIDATES = 'GET /nutrition/replacement-candidates';

export function itemAt(editor: OpenEditor, position: number): AutoPlanDraftItem {
  const item = editor.get().shownItems.at(position);
  if (!item) throw new Error(`The meal has no item at ${position}`);
  return item;
}

export const shownNames = (editor: OpenEditor) => editor.get().activeItems.map(({ name }) => name);

/** Today's, as the service has them. */
export const loggedToday = (service: TestService, who = 'solo') =>
  isLocalDay(TODAY) ? loggedItems(service.member(who), TODAY) : [];

/** Up to the last tap: the sheet is open with 100 g of cottage cheese chosen. */
export async function chooseCottageCheese({ actions, get }: OpenEditor) {
  actions.openAddSheet();
  actions.setSearchQuery('творог');
  await pass(1000);
  const { results, groups } = get().addSheet;
  const found = [...results, ...groups.flatMap(({ variants }) => variants)];
  actions.selectSearchFood(found.find(({ id }) => id === 'cottage_cheese_5') ?? {});
  actions.setSearchGrams('100');
}

/** Up to the last tap: the sheet is open with the named candidate chosen, else the first. */
export async function chooseReplacement(editor: OpenEditor, position: number, name?: string) {
  editor.actions.openReplacementSheet(itemAt(editor, position));
  await pass(1000);
  const chosen = editor
    .get()
    .replacementSheet?.candidates.find((candidate) => !name || candidate.name === name);
  if (!chosen) throw new Error('No such candidate is on offer');
  editor.actions.chooseReplacement(chosen);
  return chosen;
}
