/** Loads the family's week that belongs to the plan on screen: from the plan store if it can, else from the service. */
import { clock, MINUTE_MS } from '@/lib/clock';
import { failureText, isRefusal } from '@/lib/failureText';
import { FAMILY_PENDING } from '@/lib/family/familyPendingPlan';
import { getFamilyNutritionWeekPlan, type FamilyWeekPlan } from '@/lib/family/familyWeekClient';
import { getFamilyWeekPlanInvalidationMarker } from '@/lib/family/familyWeekInvalidation';
import { familyPlanStoreQuery } from '@/lib/family/nutritionFamily';
import { log } from '@/lib/log';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { hydratePlanStore, publishPlanStoreSnapshot } from '@/lib/planStore/planStore';
import type { PlanStoreQuery } from '@/lib/planStore/planStoreQuery';
import { readRecord } from '@/lib/read';
import { after } from '@/lib/watchedStore';
import { familyIdOf, plannerOfPlan } from './familyWeekKey';
import {
  familyPayloadMatchesResolvedTarget,
  familyWeekPlanHasRemainingDayShadow,
  familyWeekPlanMatchesClientKey,
  familyWeekPlanRevisionIsOlder,
  withFamilyWeekClientKey,
} from './familyWeekPayload';
import type { PlanTabState } from './planTabState';
import type { PlanTabStore } from './planTabStore';
import { planStorePayloadForDisplay, withoutActionableRemainingDayContracts } from './storedPlan';

const FRESH_MS = MINUTE_MS;
const SETTLE_MS = 120;
const COMPACT_VIEW = 'family_viewer_compact';
const MISMATCH = 'family_week_resolved_week_mismatch';
const USABLE_OUTCOMES = ['skipped_fresh', 'fresh', 'not_modified'];
const NO_WEEK = { familyWeek: null, rememberedFamilyRows: null };

interface LoadOptions {
  background?: boolean;
  /** Only the viewer's part of the week, which the plan store may hold already. */
  compact?: boolean;
  force?: boolean;
}

/** Only the load that is `running` may write, the loading flag included. */
type Load = LoadOptions & { key: string };

export type FamilyWeekLoader = ReturnType<typeof createFamilyWeekLoader>;

export function createFamilyWeekLoader(tab: PlanTabStore) {
  let running: Load | null = null;
  let loadedKeys = { compact: '', full: '' };
  let accepted = { key: '', storedAt: 0 };

  function forget() {
    running = null;
    loadedKeys = { compact: '', full: '' };
    accepted = { key: '', storedAt: 0 };
  }
  tab.onClear(forget);

  const fits = (week: FamilyWeekPlan | null) => familyPayloadMatchesResolvedTarget(week, tab.get());

  function holdsWeek(key: string): boolean {
    const { familyWeek } = tab.get();
    return familyWeekPlanMatchesClientKey(familyWeek, key) && fits(familyWeek);
  }

  const holdsCompleteWeek = (key: string) =>
    holdsWeek(key) && familyWeekPlanHasRemainingDayShadow(tab.get().familyWeek);

  /** The week now shown, or null: when there is none to load, the load failed, or another load has the word. */
  async function loadFamilyWeekPlan(options: LoadOptions = {}): Promise<FamilyWeekPlan | null> {
    const { familyState, familyStateResolved, isFamilyView, familyWeekKey: key, familyWeek } = tab.get();
    if (!key) {
      // A family that is merely not known yet costs nothing of what is held.
      const hasNoFamily = !isFamilyView && (familyStateResolved || familyState !== null);
      if (hasNoFamily) forget();
      tab.set({ familyWeekLoading: false, familyWeekError: '', ...(hasNoFamily && NO_WEEK) });
      return null;
    }

    const isFresh = accepted.key === key && isRecent(accepted.storedAt) && fits(familyWeek);
    const isLoaded = options.compact
      ? loadedKeys.compact === key && holdsCompleteWeek(key)
      : loadedKeys.full === key;
    if (!options.force && isFresh && isLoaded) return familyWeek;
    if (!options.force && running?.key === key) return null;
    if (options.compact && !isFresh) loadedKeys.full = '';
    return run({ ...options, key });
  }

  async function run(load: Load): Promise<FamilyWeekPlan | null> {
    const query = compactStoreQuery(tab.get());
    running = load;
    tab.set({
      familyWeekError: '',
      ...(!load.background && { familyWeekLoading: true }),
      ...(!holdsWeek(load.key) && NO_WEEK),
    });
    try {
      const stored = load.compact && query ? await fromStore(load, query) : null;
      return running === load ? (stored ?? (await fromService(load, query))) : null;
    } catch (error) {
      const familyWeekError = failureText(error, 'Не удалось загрузить семейный рацион.');
      // A complete week outlasts any failure. One without offers stays only while nobody answers: it may list what a
      // change of diet has ruled out, so even an outage's error page ends it.
      const hasAnswered = isRefusal(error) || readRecord(error).code === MISMATCH;
      const stays = hasAnswered ? holdsCompleteWeek(load.key) : holdsWeek(load.key);
      if (running === load) tab.set({ familyWeekError, ...(!stays && { familyWeek: null }) });
      return null;
    } finally {
      if (running === load) {
        running = null;
        tab.set({ familyWeekLoading: false });
      }
    }
  }

  async function fromStore(load: Load, query: PlanStoreQuery): Promise<FamilyWeekPlan | null> {
    const [stored, changedAt] = await Promise.all([
      hydratePlanStore(query),
      getFamilyWeekPlanInvalidationMarker(),
    ]);
    const storedAt = stored.metadata?.storedAt || clock.now();
    const copy = planStorePayloadForDisplay(stored);
    // A copy from before the family's last change may stand in for a moment, but its offers must not come back.
    const week = copy && storedAt < changedAt ? withoutActionableRemainingDayContracts(copy) : copy;
    const shown = commitFamilyWeekPayload(load, week, storedAt);
    if (running !== load) return null;
    const isComplete = shown !== null && familyWeekPlanHasRemainingDayShadow(week);
    if (isComplete && !load.force && isRecent(storedAt)) return shown;

    // Unforced, the store would answer with the same copy for a minute.
    const force = load.force || (week !== null && !isComplete);
    const { outcome, state } = await refreshPlanSnapshot(query, { force });
    if (!USABLE_OUTCOMES.includes(outcome)) return null;
    return commitFamilyWeekPayload(
      load,
      planStorePayloadForDisplay(state),
      state.metadata?.storedAt || clock.now(),
    );
  }

  async function fromService(load: Load, query: PlanStoreQuery | null): Promise<FamilyWeekPlan | null> {
    const { key, compact = false, background = false } = load;
    const startedAt = clock.now();
    const week = await getFamilyNutritionWeekPlan({
      planner: plannerOfPlan(tab.get().apiPlan),
      view: compact ? COMPACT_VIEW : null,
    });
    log.debug('PLAN_FAMILY_WEEK_TIMING', {
      requestKey: key,
      total_ms: clock.now() - startedAt,
      compact,
      background,
    });
    if (running !== load) return null;
    if (!fits(week)) throw Object.assign(new Error(FAMILY_PENDING.mismatch.error), { code: MISMATCH });
    if (query) publishPlanStoreSnapshot({ query, plan: week, source: 'legacy_plan' });
    return commitFamilyWeekPayload(load, week, clock.now());
  }

  /** The week shown afterwards; null when this one was refused. */
  function commitFamilyWeekPayload(load: Load, week: FamilyWeekPlan | null, storedAt: number) {
    if (running !== load || !week || !fits(week)) return null;
    const { key } = load;
    const { familyWeek } = tab.get();
    const held = familyWeekPlanMatchesClientKey(familyWeek, key) ? familyWeek : null;
    if (held && familyWeekPlanRevisionIsOlder(week, held)) return held;

    const shown = withFamilyWeekClientKey(week, key, held?.family_training_nutrition_overlay_shadow);
    loadedKeys = { compact: key, full: load.compact ? loadedKeys.full : key };
    accepted = { key, storedAt };
    tab.set({ familyWeek: shown });
    return shown;
  }

  tab.watch(
    (state) => [state.apiPlan, state.familyState, state.familyStateResolved],
    ({ familyWeekKey, familyWeek }) =>
      familyWeekKey || familyWeek ? after(SETTLE_MS, () => loadFamilyWeekPlan({ compact: true })) : undefined,
  );

  tab.watch(
    (state) => [state.familyRows],
    ({ familyRows: rows, familyWeekKey: key }) => {
      if (rows) tab.set({ rememberedFamilyRows: { key, rows } });
    },
  );

  return {
    loadFamilyWeekPlan,

    /** When the week on screen was stored; 0 unless it is complete and of today. */
    completeWeekStoredAt(): number {
      const { familyWeek, familyWeekKey, isFamilyWeekCurrent } = tab.get();
      const isComplete = isFamilyWeekCurrent && familyWeekPlanHasRemainingDayShadow(familyWeek);
      return isComplete && accepted.key === familyWeekKey ? accepted.storedAt : 0;
    },

    /** Calls off the running load and takes the offers off the week, which stays until a new one is asked for. */
    markOutdated() {
      const { familyWeek } = tab.get();
      running = null;
      loadedKeys = { compact: '', full: '' };
      tab.set({
        familyWeekLoading: false,
        familyWeek: familyWeek && withoutActionableRemainingDayContracts(familyWeek),
      });
    },
  };
}

function compactStoreQuery({
  activePlanUserId: userId,
  familyState,
  apiPlan,
}: PlanTabState): PlanStoreQuery | null {
  const familyId = familyIdOf(familyState);
  return userId && familyId
    ? { ...familyPlanStoreQuery(userId, familyId), planner: plannerOfPlan(apiPlan) }
    : null;
}

function isRecent(time: number): boolean {
  const age = clock.now() - time;
  return time > 0 && age >= 0 && age <= FRESH_MS;
}
