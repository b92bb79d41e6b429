import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useSyncExternalStore } from 'react';
import type { LocalDay } from '@/lib/localDay';
import type { CoachedRationContext } from '@/ration/coachedRationContext';
import { useLasting } from '@/ui/useLasting';
import { createCoachedDay } from '../activity/createCoachedDay';
import { useCoachingMode } from '../mode/useCoachingMode';
import { coachedNutrition } from './coachedNutrition';

/** A check that is over sooner, while the mode can still be relied on, stops no save that is under way. */
const UNNOTICED_MS = 300;

/** The ration's context for a day, once the signed-in member is known to be coached and their day has been read. */
export function useCoachedRation(day: LocalDay) {
  const { cachedState, cachedMode, mode, visible, usable, verified, message, refresh } = useCoachingMode();
  const owner = cachedState?.user_id ?? '';
  const isRenewing = usable && !verified && !message;
  const isSlow = useLasting(isRenewing, UNNOTICED_MS);
  const isCoached = mode === 'coached' && (verified || (isRenewing && !isSlow));
  const rationDay = useMemo(() => createCoachedDay(owner, day), [owner, day]);
  const { entry, hasFailed } = useSyncExternalStore(rationDay.subscribe, rationDay.get);
  useFocusEffect(useCallback(() => (isCoached ? rationDay.open() : undefined), [isCoached, rationDay]));

  const detail = entry?.detail;
  const active = isCoached && !hasFailed;
  const context = useMemo<CoachedRationContext | null>(() => {
    if (!detail) return null;
    const { targets, message: assignment } = coachedNutrition(detail, owner, day);
    return { owner, day, targets, actual: detail.actual, message: assignment, active };
  }, [detail, owner, day, active]);

  return {
    cachedMode,
    context,
    visible,
    /** Why the check has failed, if it has. */
    message: hasFailed ? 'Не удалось обновить питание. Повторите проверку.' : message,
    check() {
      void refresh();
      if (isCoached) void rationDay.load(true);
    },
  };
}
