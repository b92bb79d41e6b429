/*
 * Connects a mounted screen to one plan store of its own. It subscribes to the plan, the journal
 * and the check-in drafts, and on each render builds the calendar days and the check-in target
 * from what they hold. Loaded data stays in the store, while the hook itself keeps just today's
 * date and the selected key. Loading starts on mount, and a new day or a return of focus can set
 * it off again.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { localToday } from '@/lib/localDay';
import { getProfileWeightKg } from '@/lib/plan/planQuery';
import { firstText } from '@/lib/read';
import { useOnFocus } from '@/ui/useOnFocus';
import { buildStrengthCalendar, resolveDefaultStrengthDay } from '../calendar/strengthCalendar';
import { useStrengthDayRollover } from '../calendar/useStrengthDayRollover';
import type { CheckinTarget } from '../checkin/checkinDraft';
import { keyOf } from '../checkin/createCheckins';
import { createStrengthPlan } from './createStrengthPlan';

/** Joins the store to the screen, and keeps which day is selected. */
export function useStrengthPlan() {
  const [store] = useState(createStrengthPlan);
  const { history: historyStore, forms } = store.checkins;
  const state = useSyncExternalStore(store.subscribe, store.get);
  const history = useSyncExternalStore(historyStore.subscribe, historyStore.get);
  const [today, setToday] = useState<string>(localToday);
  const [selectedKey, selectDay] = useState<string>();

  useEffect(() => {
    void store.loadStrengthScreen();
    return store.close;
  }, [store]);
  useOnFocus(store.catchUp);
  // The selection is dropped together with the date change, so that the default day is worked out
  // anew instead of yesterday's staying open.
  useStrengthDayRollover(today, (day) => {
    setToday(day);
    selectDay(undefined);
    void store.loadStrengthScreen({ force: true });
  });

  const { plan, nextPlan, goal, profile, userId } = state;
  const days = buildStrengthCalendar(plan, nextPlan, history.entries);
  // A key that the rebuilt days no longer contain falls back to the default day, just as no
  // selection does.
  const day = days.find(({ key }) => key === selectedKey) ?? resolveDefaultStrengthDay(days, today);
  const target: CheckinTarget | undefined = day && {
    day,
    exerciseId: firstText(day.strength?.exercise_id, goal?.exercise_id),
    userId,
    today,
    planStartYmd: firstText(plan?.plan_start_ymd, plan?.planStartYmd) || null,
    profileWeightKg: getProfileWeightKg(profile) || null,
  };
  // The snapshot is '' for a missing or unsaved draft, so typing into an unsaved one gives an
  // equal value and no render from here.
  const savedAs = useSyncExternalStore(forms.subscribe, () => {
    const draft = target && forms.get().drafts[keyOf(target)];
    return draft?.saved ? draft.done : '';
  });

  function loadMore() {
    // Repeated end-of-list events while a page is on its way must not ask for the same page twice.
    if (history.busy || !userId) return;
    void store.checkins.loadSavedStrengthCheckins(
      userId,
      goal?.exercise_id ?? '',
      history.nextBefore ?? undefined,
    );
  }

  return { store, state, history, days, target, savedAs, selectDay, loadMore };
}
