import { requestJson } from '@/lib/api/requestJson';
import { messageOf } from '@/lib/failureText';
import { daysBetween, readLocalDay } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { sameInputs } from '@/lib/memoize';
import { createNewestRun } from '@/lib/newestRun';
import { buildPlanQueryParams, getProfileUserId } from '@/lib/plan/planQuery';
import { getFullProfile } from '@/lib/profile/profileStore';
import type { JsonRecord } from '@/lib/read';
import { applyDayFamilyEffectivePlan } from './applyDayFamilyEffectivePlan';
import { createFoodReplacement } from './createFoodReplacement';
import { createFormerDayStore, type DayAddress } from './formerDayState';
import { createManualFoods } from './createManualFoods';

export type FormerDayActions = ReturnType<typeof createFormerDay>['actions'];

export function createFormerDay(address: DayAddress) {
  const store = createFormerDayStore(address);
  const loads = createNewestRun();

  async function load() {
    const run = loads.begin();
    store.set({ loading: true, error: '' });
    try {
      const profile = await getFullProfile();
      if (!run.isCurrent()) return;
      // At once: the log of the day can be read while the plan is on its way.
      store.set({ profile });
      const plan = await loadPlan(profile);
      if (run.isCurrent()) store.set({ plan });
    } catch (error) {
      if (run.isCurrent()) store.set({ error: messageOf(error) || String(error) });
    }
    if (run.isCurrent()) store.set({ loading: false });
  }

  store.watch(
    ({ address: { day } }) => [day],
    () => {
      void load();
      return loads.cancel;
    },
  );
  store.watch(
    ({ address: { section } }) => [section],
    ({ address: { section } }) =>
      store.set({ isNutritionOpen: section !== 'workout', isTrainingOpen: section !== 'nutrition' }),
  );

  return {
    ...store,
    actions: {
      ...createFoodReplacement(store, load),
      ...createManualFoods(store),
      /** The router gives a new record with every drawing. */
      setAddress(next: DayAddress) {
        if (!sameInputs(Object.values(next), Object.values(store.get().address)))
          store.set({ address: next });
      },
      toggleNutrition: () => store.set({ isNutritionOpen: !store.get().isNutritionOpen }),
      toggleTraining: () => store.set({ isTrainingOpen: !store.get().isTrainingOpen }),
    },
  };
}

/** The first answer only tells how far the plan has moved on; the second is the week that holds today. */
async function loadPlan(profile: unknown): Promise<JsonRecord> {
  const userId = getProfileUserId(profile);
  if (!userId) throw new Error('Нет user_id в профиле');
  const first = await requestWeek(profile, userId, 0);
  const plan = await requestWeek(profile, userId, currentWeekIndex(first));
  try {
    return await applyDayFamilyEffectivePlan(userId, plan);
  } catch (error) {
    log.warn('DAY_FAMILY_EFFECTIVE_PLAN_FAILED', errorFields(error));
    return plan;
  }
}

function requestWeek(profile: unknown, userId: string, weekIndex: number | null): Promise<JsonRecord> {
  const query = buildPlanQueryParams(profile, { userId, weekIndex, autoWeek: false });
  return requestJson(`/plan?${new URLSearchParams(query)}`, {
    userId,
    refusal: ({ status }) =>
      status === 401
        ? 'Чтобы открыть питание и тренировки, нужно авторизовать почту в профиле.'
        : `Plan API failed: ${status}`,
  });
}

/** Null, which leaves the choice to the service, when the dates can't be read. */
function currentWeekIndex({ plan_start_ymd, server_today_ymd }: JsonRecord): number | null {
  if (!plan_start_ymd || !server_today_ymd) return 0;
  const start = readLocalDay(plan_start_ymd);
  const today = readLocalDay(server_today_ymd);
  return start && today && Math.max(0, Math.floor(daysBetween(start, today) / 7));
}
