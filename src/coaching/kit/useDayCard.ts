import { createContext, use, useEffect, useRef, useSyncExternalStore } from 'react';
import { useLatest } from '@/ui/useLatest';
import { useOnFocus } from '@/ui/useOnFocus';
import type { DayCard } from './createDayCard';
import type { DayEdit } from './createDayEdit';

/** Counts the refreshes that the member asked the page for. A new number has every card on it read again. */
export const PageRefreshes = createContext(0);

export function useOnPageRefresh(reload: () => unknown) {
  const renew = useLatest(reload);
  const refreshes = use(PageRefreshes);
  const seen = useRef(refreshes);
  useEffect(() => {
    if (refreshes === seen.current) return;
    seen.current = refreshes;
    renew();
  }, [renew, refreshes]);
}

export function useDayCard<Value>(card: DayCard<Value>) {
  useEffect(() => card.open(), [card]);
  useOnFocus(card.focus, card.blur);
  useOnPageRefresh(() => card.load());
  return useSyncExternalStore(card.subscribe, card.get);
}

export function useDayEdit<Value, Command extends object>(edit: DayEdit<Value, Command>) {
  const isBusy = useSyncExternalStore(edit.busy.subscribe, edit.busy.get);
  const pending = useSyncExternalStore(edit.subscribe, edit.pending);
  const { value: record, ...state } = useDayCard(edit.card);
  return { ...state, isBusy, record, pending };
}
