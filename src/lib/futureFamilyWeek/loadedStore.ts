/**
 * Lets the purge reach the store without importing it: shared by two lazy pieces, all its code would load before
 * a browser's first drawing. A store that was never loaded holds nothing and writes nothing.
 */
import type { FutureFamilyWeekStore } from './futureFamilyWeekStore';

let loaded: FutureFamilyWeekStore | undefined;

export const noteLoadedFutureWeekStore = (store: FutureFamilyWeekStore) => (loaded = store);

export async function forgetFutureFamilyWeeks(): Promise<void> {
  loaded?.resetMemory();
  await loaded?.waitForPersistence();
}
