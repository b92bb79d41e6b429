import { useFocusEffect } from 'expo-router';
import { createContext, use, useCallback, useEffect, useRef, useSyncExternalStore } from 'react';
import { useLatest } from '@/ui/useLatest';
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
  useFocusEffect(useCallback(() => card.open(), [card]));
  useOnPageRefresh(() => card.load());
  const answer = useSyncExternalStore(card.answer.subscribe, card.answer.get);
  const news = useSyncExternalStore(card.news.subscribe, card.news.get);
  return { ...news, value: answer.kind === 'ready' ? answer.value.value : null };
}

export function useDayEdit<Value, Command extends object>(edit: DayEdit<Value, Command>) {
  const isBusy = useSyncExternalStore(edit.busy.subscribe, edit.busy.get);
  const pending = useSyncExternalStore(edit.subscribe, edit.pending);
  const { value: record, ...state } = useDayCard(edit.card);
  return { ...state, isBusy, record, pending };
}
