import { useSyncExternalStore } from 'react';
import { type LocalDay, localToday } from '@/lib/localDay';
import { watchDay } from '@/lib/watchDay';

/** Today's date, also on a screen that is left open over midnight. */
export const useToday = (): LocalDay => useSyncExternalStore(watchDay, localToday);
