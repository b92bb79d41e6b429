/** What follows an accepted change of the plan's food. The change stands, whatever becomes of the loads. */
import { dorvakDebugLogsEnabled, errorFields, log } from '@/lib/log';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import type { JsonRecord } from '@/lib/read';
import type { PlanShoppingList } from '../list/createPlanShoppingList';
import type { PanelsPlanTab } from '../planTab';

/** The line is always written; what it tells of the member's food needs the debug flag. */
export function note(line: string, contents: JsonRecord) {
  log.info(line, dorvakDebugLogsEnabled() ? contents : {});
}

interface Reloads {
  tab: PanelsPlanTab;
  shopping: PlanShoppingList;
  withFamilyWeek: boolean;
  withShopping: boolean;
}

/** Nobody waits for it, and it never fails. */
export async function reloadInBackground(
  { tab, shopping, withFamilyWeek, withShopping }: Reloads,
  lineAtEnd: string,
  contents: JsonRecord,
) {
  void notePlanChanged({ userId: tab.get().activePlanUserId });
  await Promise.all([
    tab
      .refreshPlan({ background: true, afterWrite: true })
      .catch((error: unknown) => log.warn('The changed plan was not loaded', errorFields(error))),
    withFamilyWeek && tab.loadFamilyWeekPlan({ background: true, compact: true, force: true }),
    withShopping && shopping.loadPlanShoppingList(),
  ]);
  note(lineAtEnd, contents);
}

/**
 * One call after another, until the account changes. When a call fails after others have been accepted, `onBreakOff`
 * learns of their number before the failure is passed on.
 */
export async function sendInTurn<Place>(
  places: readonly Place[],
  isSameAccount: () => boolean,
  send: (place: Place, position: number) => Promise<unknown>,
  onBreakOff: (accepted: number) => void,
): Promise<unknown[]> {
  const answers: unknown[] = [];
  for (const [position, place] of places.entries()) {
    if (!isSameAccount()) break;
    try {
      answers.push(await send(place, position));
    } catch (error) {
      if (answers.length > 0 && isSameAccount()) onBreakOff(answers.length);
      throw error;
    }
  }
  return answers;
}
