/*
 * Ties a day card's opening, focus and state to the component that shows it. The edit hook reads
 * through the same card and flattens its value, so record and pending are both null while the card
 * has none.
 */
import { useEffect, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import type { DayCard } from './createDayCard';
import type { DayEdit } from './createDayEdit';

export function useDayCard<Value>(card: DayCard<Value>) {
  useEffect(() => card.open(), [card]);
  useOnFocus(card.focus, card.blur);
  return useSyncExternalStore(card.subscribe, card.get);
}

export function useDayEdit<Value, Command extends object>({ card, busy }: DayEdit<Value, Command>) {
  const isBusy = useSyncExternalStore(busy.subscribe, busy.get);
  const { value, ...state } = useDayCard(card);
  return { ...state, isBusy, record: value?.record ?? null, pending: value?.pending ?? null };
}
