import { router, useFocusEffect } from 'expo-router';
import { useCallback, useRef } from 'react';
import { clock, HOUR_MS } from '@/lib/clock';
import { localDayAt } from '@/lib/localDay';
import { appState } from '@/platform/appState';
import { useLatest } from './useLatest';

/** So long after midnight, a late supper still belongs to the evening before. */
const NIGHT_MS = 4 * HOUR_MS;

/**
 * Leads from a day's screen to the plan if the day has ended since the member last saw it. Left open overnight, the
 * screen would log the next breakfast under the former day.
 */
export function useLeaveOvernight(ymd: string, leave = () => router.dismissTo('/plan')) {
  const toPlan = useLatest(leave);
  const dayInView = useRef<string | null>(null);
  useFocusEffect(
    useCallback(() => {
      function look() {
        const isOver = ymd < localDayAt(clock.now() - NIGHT_MS);
        if (isOver && dayInView.current === ymd) toPlan();
        dayInView.current = isOver ? null : ymd;
      }
      look();
      return appState.subscribe(look);
    }, [ymd, toPlan]),
  );
}
