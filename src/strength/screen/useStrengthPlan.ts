import { useEffect, useState, useSyncExternalStore } from 'react';
import { localToday } from '@/lib/localDay';
import { getProfileWeightKg } from '@/lib/plan/planQuery';
import { firstText } from '@/lib/read';
import { useOnFocus } from '@/ui/useOnFocus';
import {
  buildStrengthCalendar,
  dayOfResult,
  resolveDefaultStrengthDay,
  type StrengthCalendarDay,
} from '../calendar/strengthCalendar';
import { useStrengthDayRollover } from '../calendar/useStrengthDayRollover';
import type { CheckinTarget } from '../checkin/checkinDraft';
import { formOf, keyOf } from '../checkin/createCheckins';
import type { UnsavedCheckin } from '../checkin/unsavedCheckins';
import { createStrengthPlan } from './createStrengthPlan';

/** Joins the store to the screen, and keeps which day is selected. */
export function useStrengthPlan() {
  const [store] = useState(createStrengthPlan);
  const { history: historyStore, forms } = store.checkins;
  const state = useSyncExternalStore(store.subscribe, store.get);
  const history = useSyncExternalStore(historyStore.subscribe, historyStore.get);
  const [today, setToday] = useState<string>(localToday);
  const [selectedKey, selectDay] = useState<string>();
  /** The day whose form is open. It stays when midnight, or a new week, changes the calendar behind it. */
  const [openedDay, setOpenedDay] = useState<CheckinTarget | null>(null);

  useEffect(() => {
    void store.loadStrengthScreen();
    return store.close;
  }, [store]);
  useOnFocus(store.catchUp);
  useStrengthDayRollover(today, (day) => {
    setToday(day);
    selectDay(undefined);
    void store.loadStrengthScreen({ force: true });
  });

  const { plan, nextPlan, goal, profile, userId } = state;
  const days = buildStrengthCalendar(plan, nextPlan, history.entries);
  const day = days.find(({ key }) => key === selectedKey) ?? resolveDefaultStrengthDay(days, today);
  const member = { userId, today, profileWeightKg: getProfileWeightKg(profile) || null };
  const targetOn = (day?: StrengthCalendarDay): CheckinTarget | undefined =>
    day && {
      ...member,
      day,
      exerciseId: firstText(day.strength?.exercise_id, goal?.exercise_id),
      planStartYmd: firstText(plan?.plan_start_ymd, plan?.planStartYmd) || null,
    };
  const target = targetOn(day);
  const todays = targetOn(days.find(({ ymd }) => ymd === today));
  const targetOf = ({ about, planStartYmd }: UnsavedCheckin): CheckinTarget => ({
    ...member,
    day: dayOfResult(about),
    exerciseId: about.exercise_id,
    planStartYmd,
  });
  const savedAs = useSyncExternalStore(forms.subscribe, () => {
    const draft = target && formOf(target, forms.get(), history);
    return draft?.saved ? draft.done : '';
  });

  function loadMore() {
    if (history.busy || !userId) return;
    void store.checkins.loadSavedStrengthCheckins(
      userId,
      goal?.exercise_id ?? '',
      history.nextBefore ?? undefined,
    );
  }

  return {
    store,
    state,
    history,
    days,
    target,
    todaysKey: todays && keyOf(todays),
    targetOf,
    openedDay: openedDay && { ...openedDay, ...member },
    setOpenedDay,
    savedAs,
    selectDay,
    loadMore,
  };
}
