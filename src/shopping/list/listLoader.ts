/*
 * Brings a list onto the screen, the kept one from the disk first and then the service's answer,
 * which is shown and stored in turn. Nothing loads before `start`. Each `reload` begins a new run,
 * and a run that is no longer the newest drops what it reads after its next check. One timer
 * serves both a family list still being prepared and an answer overtaken by an edit. Marks
 * acknowledged while a load is under way are laid over what it reads.
 */
import { SECOND_MS } from '@/lib/clock';
import { failureText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { createNewestRun } from '@/lib/newestRun';
import type { FamilyShoppingWeek } from '@/lib/shopping/shoppingWeek';
import { writeShoppingListSnapshot } from '@/lib/shoppingListStore/shoppingListStore';
import { persistedFamilyCanonicalSnapshotKey } from './canonicalList';
import type { HeldOperations } from './heldOperations';
import { contextOf, shoppingListStoreQuery } from './listContext';
import type { ListCore, Mark } from './listCore';
import { belongsToList } from './listOperations';
import { isOfPastWeek, readKeptList, requestList } from './listSources';
import type { ListContext } from './listState';
import { withMark } from './rows';

/**
 * `retries` is the index: 0, 1 and 2 wait 1, 3 and 8 seconds. At 3 there is no delay left, so the
 * waiting ends until `stopRetrying` sets the count back.
 */
const SNAPSHOT_RETRY_DELAYS_MS = [SECOND_MS, 3 * SECOND_MS, 8 * SECOND_MS];
const OVERTAKEN_RETRY_DELAY_MS = 2 * SECOND_MS;
const LOAD_FAILED = 'Не удалось загрузить закупку.';

/**
 * The family requests carry neither user id nor weight, so only the personal list can be held up
 * by the lack of them.
 */
function obstacleOf({ hasActiveFamily, userId, weightKg }: ListContext): string {
  if (hasActiveFamily) return '';
  if (!userId) return 'Не удалось определить пользователя для списка.';
  return weightKg ? '' : 'Не указан вес профиля. Обнови план и открой закупку ещё раз.';
}

export type ListLoader = ReturnType<typeof createListLoader>;

export function createListLoader(core: ListCore, held: HeldOperations) {
  let isStarted = false;
  const loads = createNewestRun();
  let retries = 0;
  let retryTimer: ReturnType<typeof setTimeout> | undefined;
  /** Acknowledged since the newest load began: gone from the outbox, and perhaps not in what that load has read. */
  let lateMarks: { operation: MutationOperation; mark: Mark }[] = [];

  function withLateMarks(list: FamilyShoppingWeek) {
    // Matched against the list just read rather than the one on screen, which may be missing or of
    // another week.
    const context = contextOf(core.address, core.facts(), list);
    const own = lateMarks.filter(({ operation }) => belongsToList(operation, context));
    return own.map(({ mark }) => mark).reduce(withMark, list);
  }

  function reloadIn(delayMs: number) {
    retryTimer = setTimeout(() => {
      // Emptied before the reload, or `waitForSnapshot` would take the spent timer for a running
      // one and plan no further try.
      retryTimer = undefined;
      void reload();
    }, delayMs);
  }

  function waitForSnapshot() {
    const delayMs = SNAPSHOT_RETRY_DELAYS_MS[retries];
    if (retryTimer || !delayMs) return;
    retries += 1;
    reloadIn(delayMs);
  }

  function stopRetrying() {
    clearTimeout(retryTimer);
    retryTimer = undefined;
    retries = 0;
  }

  /** Stores the list that was just put on screen. */
  async function keep(data: FamilyShoppingWeek, isCurrent = () => true) {
    const query = shoppingListStoreQuery(core.get().context);
    try {
      const isStored = await writeShoppingListSnapshot({ query, data, isCurrent });
      if (isStored) core.set({ persistedKey: persistedFamilyCanonicalSnapshotKey(data) });
    } catch (error) {
      // A failed write costs only the kept copy. The list stays on screen and the load still
      // counts as done.
      log.warn('A shopping list was not stored', errorFields(error));
    }
  }

  async function load(isNewest: () => boolean, isForced: boolean) {
    const context = contextOf(core.address, core.facts(), null);
    // What had finished before the request is taken to be in its answer. With [A] here and [A, B]
    // when the answer comes, only B stays laid over the new list.
    const { finished } = core.facts();
    const [kept] = await Promise.all([readKeptList(shoppingListStoreQuery(context)), held.read()]);
    if (!isNewest()) return null;
    // A list on screen is never older than the kept one.
    if (kept && !core.facts().served) {
      const persistedKey = persistedFamilyCanonicalSnapshotKey(kept.data);
      core.set({ served: withLateMarks(kept.data), persistedKey, isLoading: false });
    }

    // Counted after the disk has been read, right before the request, so an edit made during that
    // read doesn't cost the answer.
    const edits = core.editCount();
    const answer = await requestList(context, { keptAt: kept?.storedAt, isForced });
    if (!isNewest()) return null;
    if (answer === 'not_ready') {
      waitForSnapshot();
      return core.get().list;
    }
    if (answer?.ok !== true) throw new Error(LOAD_FAILED);
    // Has to come before `reloadIn` below, whose timer it would otherwise clear. With nothing on
    // screen even an overtaken answer is shown, being better than none.
    stopRetrying();
    if (edits !== core.editCount() && core.facts().served) {
      // Without another try, one early tick would leave an old list on screen for the whole visit.
      reloadIn(OVERTAKEN_RETRY_DELAY_MS);
      return null;
    }

    const served = withLateMarks(answer);
    const finishedSince = core.facts().finished.filter((operation) => !finished.includes(operation));
    core.set({ served, finished: finishedSince, isLoading: false });
    // The check compares identity: once another list or a confirmed mark has replaced `served`,
    // this one is no longer current for the store.
    await keep(served, () => core.facts().served === served);
    return isNewest() ? core.get().list : null;
  }

  /** The list then shown; null when the load failed or was overtaken. Never fails. */
  async function reload({ refreshing = false, isForced = false } = {}): Promise<FamilyShoppingWeek | null> {
    if (!isStarted) return null;
    // Begun before the obstacle is looked at, so that an older load still under way can't put its
    // list over the message.
    const isNewest = loads.begin().isCurrent;
    const obstacle = obstacleOf(core.get().context);
    if (obstacle) {
      core.set({ served: null, loadError: obstacle, isLoading: false, isRefreshing: false });
      return null;
    }

    lateMarks = [];
    core.set({ loadError: '', isLoading: !core.facts().served, ...(refreshing && { isRefreshing: true }) });
    try {
      return await load(isNewest, isForced);
    } catch (error) {
      // An overtaken load keeps its failure to itself, since the message would land on a list that
      // it wasn't loading.
      if (isNewest()) core.set({ loadError: failureText(error, LOAD_FAILED) });
      return null;
    } finally {
      if (isNewest()) core.set({ isLoading: false, isRefreshing: false });
    }
  }

  return {
    reload,
    keep,
    noteAcknowledged: (operation: MutationOperation, mark: Mark) => void lateMarks.push({ operation, mark }),
    /** Loads for the member and the list that are now known; whatever was under way is dropped. */
    start() {
      isStarted = true;
      stopRetrying();
      // A screen may be left open for days.
      const { served } = core.facts();
      // Dropped before the reload, which then shows loading instead of last week's rows.
      if (served && isOfPastWeek(served)) core.set({ served: null });
      void reload();
    },
    stop() {
      isStarted = false;
      loads.cancel();
      stopRetrying();
    },
  };
}
