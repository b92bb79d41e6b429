import { restartApp } from '../restartApp';

export type App = Awaited<ReturnType<typeof loadApp>>;

/** Kills the running app with its timers, and loads what the sync tests need of a new one. Nothing runs yet. */
export async function loadApp() {
  restartApp();
  const nowMs = Date.now();
  // This also winds the clock back to its start.
  jest.clearAllTimers();
  jest.setSystemTime(nowMs);
  return {
    ...(await import('@/lib/clock')),
    ...(await import('@/lib/random')),
    ...(await import('@/lib/session/authSessionService')),
    ...(await import('@/lib/profile/profileStore')),
    ...(await import('@/lib/mutationOutbox/runtime')),
    ...(await import('@/lib/mutationOutbox/handlerRegistry')),
    ...(await import('@/lib/mutationOutbox/handlers/defaultHandlers')),
    ...(await import('@/lib/shopping/shoppingMutations')),
    ...(await import('@/lib/shoppingListStore/shoppingListStore')),
    ...(await import('@/lib/family/familyMutations')),
    ...(await import('@/lib/planStore/planStore')),
    ...(await import('@/lib/planStore/planRefresh')),
    ...(await import('@/lib/planMeals/personalPatchMutations')),
    ...(await import('@/lib/planMeals/familyPatchMutations')),
    ...(await import('@/platform/appEvents')),
    ...(await import('@/platform/appState.memory')),
    ...(await import('@/platform/alerts')),
    ...(await import('@/shell/startUp')),
    ...(await import('@/shopping/list/createShoppingList')),
    ...(await import('@/shopping/list/togglePurchase')),
  };
}
