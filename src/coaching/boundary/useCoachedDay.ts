/*
 * Ties the store of a coached day to a screen: it is opened on focus, followed while shown, and
 * replaced when the owner or the date changes.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import { useToday } from '@/ui/useToday';
import { createCoachedDay } from '../activity/createCoachedDay';

/** The owner's day as their trainer has set it up. It follows the date. */
export function useCoachedDay(owner: string) {
  const day = useToday();
  // Without the memo each render would make a new store, subscribe anew and run the focus effect
  // again.
  const coachedDay = useMemo(() => createCoachedDay(owner, day), [owner, day]);
  const { entry, hasFailed } = useSyncExternalStore(coachedDay.subscribe, coachedDay.get);
  useFocusEffect(useCallback(() => coachedDay.open(), [coachedDay]));
  return {
    day,
    value: entry,
    message: hasFailed ? 'Не удалось обновить сводку. Повторите запрос.' : '',
    refresh: () => coachedDay.load(true),
  };
}
