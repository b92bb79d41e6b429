import { useIsFocused } from 'expo-router';
import { useEffect, useSyncExternalStore } from 'react';
import { useOnForeground } from '@/ui/useOnForeground';
import { useToday } from '@/ui/useToday';
import { EMPTY_ANSWERS } from './answers/eveningForm';
import { cardStatusOf } from './cardStatus';
import type { DayReviewStore } from './createDayReview';

/** Joins the evening to its screen. What was locked, or belongs to a day that is over, is loaded anew in passing. */
export function useDayReview({ get, subscribe, open }: DayReviewStore) {
  const state = useSyncExternalStore(subscribe, get);
  const focused = useIsFocused();
  const today = useToday();
  useOnForeground(() => focused && open());
  useEffect(() => void (focused && open()), [focused, today, open]);

  const status = cardStatusOf(state.card);
  /** What the overview counts: the saved answers, or the form while they are not complete. */
  const shownAnswers = (status.submitted && status.savedAnswers) || state.answers;
  /** The day of answers that midnight has overtaken: they can still be read. */
  const endedDay = state.answers !== EMPTY_ANSWERS && state.formDay !== today ? state.formDay : null;
  return { state, status, shownAnswers, endedDay };
}
