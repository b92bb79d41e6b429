import { keyValueStore } from '@/platform/keyValueStore';
import { readLenientNumber } from '../read';

/** From the last photo analysis; null when there has been none. */
export async function getStoredBodyFatPercent(): Promise<number | null> {
  return readLenientNumber(await keyValueStore.get('last_analysis_bodyfat'));
}
