import { createContext, use, useEffect, useRef, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import type { DayCard } from './createDayCard';
import type { DayEdit } from './createDayEdit';

/** Counts the refreshes that the member asked the page for. A new number has every card on it read again. */
export const PageRefreshes = createContext(0);

export function useDayCard<Value>(card: DayCard<Value>) {
  useEffect(() => card.open(), [card]);
  useOnFocus(card.focus, card.blur);
  const refreshes = use(PageRefreshes);
  const seen = useRef(refreshes);
  useEffect(() => {
    if (refreshes === seen.current) return;
    seen.current = refreshes;
    void card.load();
  }, [card, refreshes]);
  return useSyncExternalStore(card.subscribe, card.get);
}

export function useDayEdit<Value, Command extends object>({ card, busy }: DayEdit<Value, Command>) {
  const isBusy = useSyncExternalStore(busy.subscribe, busy.get);
  const { value, ...state } = useDayCard(card);
  return { ...state, isBusy, record: value?.record ?? null, pending: value?.pending ?? null };
}
