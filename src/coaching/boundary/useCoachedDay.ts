import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useState, useSyncExternalStore } from 'react';
import { localToday } from '@/lib/localDay';
import { useLeaveOvernight } from '@/ui/useLeaveOvernight';
import { useToday } from '@/ui/useToday';
import { createCoachedDay } from '../activity/createCoachedDay';
import { hasEntries } from '../training/reportEntries';

/**
 * The owner's day as their trainer has set it up. It follows the date, except that a workout under way at midnight stays
 * in sight until the morning.
 */
export function useCoachedDay(owner: string) {
  const today = useToday();
  const [{ day, seen }, setDays] = useState({ day: today, seen: today });
  const coachedDay = useMemo(() => createCoachedDay(owner, day), [owner, day]);
  const { entry, hasFailed } = useSyncExternalStore(coachedDay.subscribe, coachedDay.get);
  if (seen !== today) setDays({ day: hasEntries(entry?.detail.workouts) ? day : today, seen: today });
  useLeaveOvernight(day, () => setDays({ day: localToday(), seen: localToday() }));
  useFocusEffect(useCallback(() => coachedDay.open(), [coachedDay]));
  return {
    day,
    value: entry,
    message: hasFailed ? 'Не удалось обновить сводку. Повторите запрос.' : '',
    refresh: () => coachedDay.load(true),
  };
}
