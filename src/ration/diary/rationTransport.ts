/** The builder's one door to stored food: the food log for an independent member, the diary for a coached one. */
import { invalidateActivity } from '@/lib/coaching/activityInvalidation';
import type { ConfirmedMealEdit, Helping } from '@/lib/nutrition/confirmedMealEdit';
import { sendMealEdit, settleMealEdit } from '@/lib/nutrition/confirmedMealWrites';
import type {
  NutritionDayLog,
  NutritionLogItemDeletion,
  NutritionLogItemRequest,
  NutritionLogPlace,
  NutritionLogScope,
  NutritionMealConfirmation,
} from '@/lib/nutrition/dayLog';
import { confirmNutritionMeal, getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { createMyFoodLibraryItem, type NewUserFoodLibraryItem } from '@/lib/nutrition/foodLibraryClient';
import { getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import { type JsonRecord, readText } from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import { crypto } from '@/platform/crypto';
import { keyValueStore } from '@/platform/keyValueStore';
import type { CoachedRationContext } from '../coachedRationContext';
import { idOf, itemsOf } from '../values/mealSlots';
import { ITEM_CHANGED_TEXT } from './dayLogChanges';
import {
  currentDayLog,
  deletionOf,
  editFor,
  findRow,
  intendedEdit,
  portionOf,
  refuseEatenInPlan,
  rowLeftBy,
  settledDayLog,
} from './independentWrites';
import { type DiaryChange, type DiaryDay, readPersonalDay, sendPersonalCommand } from './personalDiaryClient';
import { personalDiaryDelivery, RELOAD_FIRST_TEXT } from './personalDiaryDelivery';

/**
 * One for the whole module, not one per transport: its busy flag and its settled id must be
 * shared, or two builders could send commands side by side.
 */
const delivery = personalDiaryDelivery(keyValueStore, sendPersonalCommand, ownIdentity);

export type RationReply = {
  day_log?: unknown;
  secret_room_event?: unknown;
  next_day_inventory_event?: unknown;
};

export type RationTransport = ReturnType<typeof rationTransport>;

/**
 * `getContext` is asked at every step, so that a step stops once the screen or the account is another. `onArrival` hears
 * of a food that a reload of the diary has brought after all.
 */
export function rationTransport(
  getContext: () => CoachedRationContext | undefined,
  onArrival: (portion: Helping) => void,
) {
  // The diary day that commands are based on. It is null until a first read succeeds, and until
  // then every command is refused with the request to reload.
  let lastDay: DiaryDay | null = null;
  // Goes up with each command and never down, so a read can tell whether a command was started
  // while it was under way.
  let commandCount = 0;
  // Set once an independent save has been worked out against the current log, and cleared when the
  // save succeeds. A save that fails before that point leaves the earlier value standing.
  let failedEdit: ConfirmedMealEdit | null = null;

  // Gives undefined for an independent member, the context for a coached one, and throws if the
  // two no longer match. An owner or day that is left out isn't compared. The signed-in account is
  // asked for last, and only if everything else fits.
  async function guard(owner?: string, day?: string) {
    const context = getContext();
    if (!context) return undefined;
    const fits = context.active && (!owner || owner === context.owner) && (!day || day === context.day);
    if (fits && (await ownIdentity()) === context.owner) return context;
    throw new Error('Режим или аккаунт изменился. Откройте питание заново.');
  }

  async function sendCommand(
    { user_id, ymd: day }: NutritionLogPlace,
    change: DiaryChange,
  ): Promise<RationReply> {
    await guard(user_id, day);
    // A revision belongs to one day of one account. With the 4th loaded, a change meant for the
    // 5th stops here instead of going out with the revision of the 4th.
    if (lastDay?.ymd !== day || lastDay.user_id !== user_id) throw new Error(RELOAD_FIRST_TEXT);
    // Counted before sending, so that a read that overlaps a failed command is rejected as well:
    // the command may have been carried out all the same.
    commandCount += 1;
    const command = {
      ...change,
      request_id: crypto.randomUuid(),
      user_id,
      day,
      base_revision: lastDay.revision,
    };
    // The new `request_id` isn't always the one sent. If a stored command wants the same thing,
    // the delivery sends that one with its own id and base revision, so a second press after a
    // lost reply repeats the first rather than adding the food twice.
    const reply = await delivery.deliver(user_id, command);
    invalidateActivity(user_id, day);
    // The screen may have moved to another day during the send. Then this throws and `lastDay`
    // keeps its old value, though the command itself has been settled.
    await guard(user_id, day);
    // The next command needs the revision that this one has produced; with the old one it would be
    // based on a day that has since changed.
    lastDay = reply.day_log;
    return reply;
  }

  async function saveIndependentItem(
    request: NutritionLogItemRequest,
    replacedId?: string,
  ): Promise<RationReply> {
    // An earlier edit that broke off is finished first. If that fails, the new save doesn't start.
    await settleMealEdit(request.user_id);
    // Undefined for a plain addition. For a replacement it throws when the row can't be found,
    // also counting the row that a failed save has put in its place.
    const rowIn = (log: unknown) => (replacedId ? findRow(replacedId, log, failedEdit) : undefined);
    const shown = getHeldDayLog(request.user_id, request.ymd);
    // The row is looked up twice: in the held log for the edit as intended, then in the current
    // log for the edit as sent, whose known ids and eaten state must be those of the present day.
    await sendMealEdit(intendedEdit(request, rowIn(shown)), async () => {
      const log = await currentDayLog(request);
      return (failedEdit = editFor(request, log, rowIn(log)));
    });
    failedEdit = null;
    return { day_log: getHeldDayLog(request.user_id, request.ymd) };
  }

  return {
    async getNutritionDayLog(
      userId: string,
      day: string,
      list?: NutritionLogScope,
    ): Promise<NutritionDayLog> {
      if (!(await guard(userId, day))) {
        // Should it fail, the read says why.
        await settleMealEdit(userId).catch(() => {});
        return getNutritionDayLog(userId, day, list);
      }
      // Must come before the read, so that the day read next already includes the stored command.
      // If it throws, the day isn't read at all.
      const resumed = await delivery.resume(userId, day);
      if (resumed) invalidateActivity(userId, day);
      // Only commands that carry a portion, additions and replacements, are reported; a resumed
      // removal or confirmation brings no food.
      if (resumed?.portion) onArrival(resumed.portion);
      const countBefore = commandCount;
      const log = await readPersonalDay(userId, day, list);
      await guard(userId, day);
      // A command begun during the read may have made this log old. Taking it as `lastDay` would
      // put an outdated revision under the next command.
      if (commandCount !== countBefore) throw new Error('Состояние питания обновилось во время загрузки.');
      lastDay = log;
      return log;
    },

    /** A meal that was eaten is still so afterwards. */
    async saveNutritionItem(request: NutritionLogItemRequest, replacedId?: string): Promise<RationReply> {
      if (!getContext()) return saveIndependentItem(request, replacedId);
      // Only an addition is checked here, against the held log; a replacement goes straight to the
      // command.
      if (!replacedId) refuseEatenInPlan(getHeldDayLog(request.user_id, request.ymd), request.meal_slot);
      return sendCommand(request, {
        action: replacedId ? 'replace' : 'add',
        meal: request.meal_slot || 'other',
        item_id: replacedId,
        portion: portionOf(request),
      });
    },

    /** The last save if it failed, for `rowLeftBy`. The diary's commands have ids and need no such search. */
    failedEdit: () => failedEdit,

    /** What such a save has left in the log, once that is known for certain. */
    rowLeftBy: async (edit: ConfirmedMealEdit, place: NutritionLogPlace): Promise<JsonRecord | undefined> =>
      rowLeftBy(edit, await settledDayLog(place)),

    async deleteNutritionLogItem(deletion: NutritionLogItemDeletion): Promise<RationReply> {
      // The row is searched for in the held log and again in the current one, so a row that is
      // gone by then raises the error instead of being deleted by an old id.
      if (!getContext()) {
        const { user_id: userId, ymd, item_id } = deletion;
        await settleMealEdit(userId);
        const deletionIn = (log: unknown) => deletionOf(deletion, findRow(item_id, log, failedEdit));
        await sendMealEdit(deletionIn(getHeldDayLog(userId, ymd)), async () =>
          deletionIn(await currentDayLog(deletion)),
        );
        return { day_log: getHeldDayLog(userId, ymd) };
      }
      // The meal is taken from the row in the last diary day, not from the request, and a row that
      // isn't there is never sent for removal.
      const item = itemsOf(lastDay).find((each) => idOf(each) === deletion.item_id);
      if (!item) throw new Error(ITEM_CHANGED_TEXT);
      return sendCommand(deletion, {
        action: 'remove',
        meal: readText(item.meal_slot) || 'other',
        item_id: idOf(item),
      });
    },

    async confirmNutritionMeal(confirmation: NutritionMealConfirmation): Promise<RationReply> {
      if (getContext()) return sendCommand(confirmation, { action: 'confirm', meal: confirmation.meal_slot });
      // A broken-off edit is finished before the meal is confirmed, and here, unlike in the day's
      // read, a failure to do so stops the call.
      await settleMealEdit(confirmation.user_id);
      return confirmNutritionMeal(confirmation);
    },

    async createMyFoodLibraryItem(food: NewUserFoodLibraryItem, userId: string) {
      // Called without owner or day, it only checks that the context is active and belongs to the
      // signed-in account. The second call compares with what was found here, so a change of day
      // during the request throws even though the food has been created.
      const context = await guard();
      const created = await createMyFoodLibraryItem(food, { userId });
      await guard(context?.owner, context?.day);
      return created;
    },
  };
}
