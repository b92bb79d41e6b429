/**
 * Lets the purge reach the store without importing it: shared by two lazy pieces, all its code would load before
 * a browser's first drawing. A store that was never loaded holds nothing and writes nothing.
 */
type FutureFamilyWeekStore = { resetMemory(): void; waitForPersistence(): Promise<unknown> };

let loaded: FutureFamilyWeekStore | undefined;

export const noteLoadedFutureWeekStore = <Store extends FutureFamilyWeekStore>(store: Store) =>
  (loaded = store);

export async function forgetFutureFamilyWeeks(): Promise<void> {
  loaded?.resetMemory();
  await loaded?.waitForPersistence();
}
