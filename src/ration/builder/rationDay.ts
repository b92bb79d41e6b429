/** Loading the day, and taking in what the writes answer. */
import { isWordedForMember, refusalText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { knownUnsettledEdit } from '@/lib/nutrition/confirmedMealEdit';
import { subscribeMealEdits } from '@/lib/nutrition/confirmedMealWrites';
import { NUTRITION_LOG_SCOPE_RATION_BUILDER, type NutritionLogPlace } from '@/lib/nutrition/dayLog';
import { followDayLogs, getHeldDayLog } from '@/lib/nutrition/heldDayLogs';
import { readRecord } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { whileCurrent } from '@/lib/watchedStore';
import { getActiveSupplyQuotaState } from '../advice/supplyQuotas';
import { keepEditedItemOrder, mergeRationReceipt } from '../diary/dayLogChanges';
import { OtherDayWaits } from '../diary/personalDiaryDelivery';
import type { RationReply, RationTransport } from '../diary/rationTransport';
import { itemsOf, rationItemsOf } from '../values/mealSlots';
import {
  coachedMealSchedule,
  loadRationContext,
  type RationContext,
  recallRationContext,
} from './rationContext';
import type { Failure, RationStore } from './rationState';

export type RationDayLoader = ReturnType<typeof createRationDay>;

function failureOf(of: Failure['of'], error: unknown, otherwise: string): Failure {
  const text = refusalText(error, otherwise);
  const waitingDay = error instanceof OtherDayWaits ? error.day : undefined;
  return { of, text, title: isWordedForMember({ message: text }) ? '' : otherwise, waitingDay };
}

export function createRationDay(store: RationStore, transport: RationTransport) {
  const loads = createNewestRun();
  // Side by side, an older answer could take the place of a newer list.
  const writes = createSerialQueue();

  function showContext({ targets, mealSchedule, ...context }: RationContext) {
    // A coached member's meals follow from the diary, which is read next.
    const schedule = store.get().coached ? store.get().schedule : mealSchedule;
    store.set({ ...context, planTargets: targets, schedule });
  }

  /** An independent member's day is the one that Today and the plan show. */
  function showHeldLog() {
    const { userId, ymd, rationLog, dayLog, coached } = store.get();
    const held = getHeldDayLog(userId, ymd);
    // Until a replacement that broke off is mended, the log may lack its food.
    const unsettled = knownUnsettledEdit(userId);
    const isBroken = unsettled?.remove && unsettled.meal.isRation && unsettled.meal.ymd === ymd;
    if (coached || held === dayLog || (held && dayLog && isBroken)) return;
    const items = keepEditedItemOrder(rationItemsOf(held), itemsOf(rationLog));
    store.set({ dayLog: held, rationLog: held && { ...held, items } });
  }

  // A replacement passes through a log that lacks its food, so none is shown until the write has ended.
  store.watch(
    ({ userId, busy }) => [userId, busy],
    ({ userId, busy, coached }) => (busy || coached ? undefined : followDayLogs(userId, showHeldLog)),
  );

  store.watch(
    () => [],
    ({ coached, ymd }) =>
      whileCurrent(async (isCurrent) => {
        const context = !coached && (await recallRationContext(ymd).catch(() => null));
        if (context && isCurrent() && !store.get().userId) showContext(context);
      }),
  );

  store.watch(
    () => [],
    () => loads.cancel,
  );

  store.watch(
    () => [],
    () => subscribeMealEdits(({ kind }) => kind === 'completed' && showHeldLog()),
  );

  async function readDay(run: Run) {
    const { ymd, coached } = store.get();
    const context = await loadRationContext(ymd, coached);
    if (!run.isCurrent()) return;
    showContext(context);
    const rationLog = await transport.getNutritionDayLog(
      context.userId,
      ymd,
      NUTRITION_LOG_SCOPE_RATION_BUILDER,
    );
    if (!run.isCurrent()) return;
    const dayLog = await transport.getNutritionDayLog(context.userId, ymd);
    if (!run.isCurrent()) return;
    if (coached) {
      store.set({
        rationLog,
        dayLog,
        schedule: coachedMealSchedule(itemsOf(rationLog).map((item) => item.meal_slot)),
      });
    }
    showHeldLog();
    const quotas = await getActiveSupplyQuotaState().catch(() => null);
    if (run.isCurrent()) store.set({ quotas });
  }

  /** `keepError`: the load follows a failed write, whose message the member has yet to read. */
  async function load({ keepError = false } = {}) {
    if (store.get().coached?.active === false || !store.isOpen()) return;
    const run = loads.begin();
    store.set({ loading: true, ...(!keepError && { error: null }) });
    await readDay(run).catch((error: unknown) => {
      if (!run.isCurrent() || keepError) return;
      store.set({ error: failureOf('load', error, 'Не удалось загрузить рацион.') });
    });
    if (run.isCurrent()) store.set({ loading: false });
  }

  async function refresh() {
    store.set({ refreshing: true });
    await load();
    store.set({ refreshing: false });
  }

  /** Takes in a write's reply. Without one, or for an independent member, the whole day is read again too. */
  function refreshActualDayLog(reply?: RationReply) {
    const { userId, ymd, coached, dayLog } = store.get();
    if (coached && reply) {
      const rationLog = readRecord(reply.day_log);
      return store.set({ rationLog, dayLog: mergeRationReceipt(dayLog, rationLog) });
    }
    showHeldLog();
    transport.getNutritionDayLog(userId, ymd).then(
      (log) => coached && store.set({ dayLog: log }),
      () => {},
    );
  }

  function place(): NutritionLogPlace {
    const { userId, ymd } = store.get();
    return { user_id: userId, ymd, list_scope: NUTRITION_LOG_SCOPE_RATION_BUILDER };
  }

  /** A change of the meal's rows. False when it failed; the error line then says why. */
  async function write(send: () => Promise<RationReply>, otherwise: string): Promise<boolean> {
    store.set({ busy: true, error: null });
    try {
      refreshActualDayLog(await writes.run(send));
      return true;
    } catch (error) {
      store.set({ error: failureOf('write', error, otherwise) });
      return false;
    } finally {
      store.set({ busy: false, newPortion: null });
    }
  }

  return { load, refresh, refreshActualDayLog, place, write, inTurn: writes.run };
}
