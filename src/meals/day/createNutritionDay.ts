import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { confirmedNutritionItems } from '@/lib/nutrition/loggedItems';
import {
  getNutritionDaySnapshot,
  type NutritionDaySnapshot,
  refreshNutritionDaySnapshot,
  subscribeNutritionDaySnapshot,
} from '@/lib/nutrition/nutritionDaySnapshot';
import type { Macros } from '@/lib/nutrition/per100';
import { knownUserId, ownIdentity } from '@/lib/session/authSession';
import { memberTurn } from '@/lib/session/memberTurn';

/** Of a read that the member is waiting for. One that only the day's age asks for stays 'idle'. */
type Refresh = 'idle' | 'running' | 'failed';

type NutritionDayState =
  | { kind: 'loading' }
  | { kind: 'failed'; text: string }
  | { kind: 'ready'; snapshot: NutritionDaySnapshot; refresh: Refresh };

/** The held log loses the service's nutrient summaries when a meal is written, and only a read brings them back. */
const lacksSummaries = ({ log }: NutritionDaySnapshot) =>
  !log.nutrition_day_resolution && confirmedNutritionItems(log).length > 0;

/** One day of the signed-in member, as Today has handed it over. Anybody else's is neither shown nor asked for. */
export function createNutritionDay(userId: string, ymd: string, routeTargets: Macros) {
  const store = createStore<NutritionDayState>({ kind: 'loading' });
  const loads = createNewestRun();
  let isOwnDay = knownUserId() === userId;
  const fail = (text: string) => store.set({ kind: 'failed', text });

  function showHeld(refresh: Refresh = 'idle') {
    const snapshot = getNutritionDaySnapshot(userId, ymd);
    store.set(snapshot ? { kind: 'ready', snapshot, refresh } : { kind: 'loading' });
    return snapshot;
  }

  /** Never fails. Without `force`, a day that was handed over within the last minute costs no request. */
  async function load(force = false) {
    if (!userId || !ymd) return fail('Не удалось определить день для разбора.');
    const run = loads.begin();
    const signedIn = await ownIdentity();
    if (!run.isCurrent()) return;
    isOwnDay = signedIn === userId;
    if (!isOwnDay) return fail('Открой разбор заново из экрана «Сегодня».');

    const held = getNutritionDaySnapshot(userId, ymd);
    const isAwaited = force || (!!held && lacksSummaries(held));
    showHeld(isAwaited ? 'running' : 'idle');
    const hasFailed = await refreshNutritionDaySnapshot({
      userId,
      ymd,
      force: isAwaited,
      load: getNutritionDayLog,
      macroTargets: held?.macroTargets ?? routeTargets,
    }).then(
      () => false,
      () => true,
    );
    if (run.isCurrent() && !showHeld(isAwaited && hasFailed ? 'failed' : 'idle'))
      fail('Не удалось обновить разбор дня. Потяни экран вниз, чтобы повторить.');
  }

  /** Loads the day and follows it until the result is called. */
  function start(): () => void {
    const stops = [
      loads.cancel,
      subscribeNutritionDaySnapshot(userId, ymd, () => isOwnDay && showHeld()),
      memberTurn.subscribe(() => {
        isOwnDay = false;
        store.set({ kind: 'loading' });
        void load();
      }),
    ];
    void load();
    return () => stops.forEach((stop) => stop());
  }

  if (isOwnDay) showHeld();
  return { get: store.get, subscribe: store.subscribe, load, start };
}
