import { useIsFocused } from 'expo-router';
import { useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { useOnForeground } from '@/ui/useOnForeground';
import { cardStatusOf } from './cardStatus';
import type { DayReviewStore } from './createDayReview';

/** Joins the evening to its screen. What was locked, or belongs to a day that is over, is loaded anew in passing. */
export function useDayReview({ get, subscribe, open }: DayReviewStore) {
  const state = useSyncExternalStore(subscribe, get);
  const focused = useIsFocused();
  useOnFocus(open);
  useOnForeground(() => focused && open());

  const status = cardStatusOf(state.card);
  /** What the overview counts: the saved answers, or the form while they are not complete. */
  const shownAnswers = (status.submitted && status.savedAnswers) || state.answers;
  return { state, status, shownAnswers };
}
