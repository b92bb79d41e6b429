/** Which day is open, and at which meal: today by itself, until the member or a link says otherwise. */
import { sameInputs } from '@/lib/memoize';
import { planDayYmd } from '@/lib/plan/planDay';
import { readLenientNumber, readText } from '@/lib/read';
import { mealFocusForNextOpenSlot } from '../confirmedMeals';
import { logOfDay } from './dayLogs';
import type { DayMode, DayRow, OpenDay, PlanLink, PlanTabState } from './planTabState';
import type { PlanTabStore } from './planTabStore';
import { findRow, isNextWeekRow } from './weekRows';

const NO_FOCUS = { focusMealSlot: null, focusMealIndex: null };

export function createDaySelection(tab: PlanTabStore) {
  let appliedLinkKey = '';
  /** A day that was chosen or linked to, and has ended since. */
  let overYmd = '';

  function atNextOpenMeal(row: DayRow | undefined, ymd: string): OpenDay {
    const { mealSlot, mealIndex } = mealFocusForNextOpenSlot(
      row,
      isNextWeekRow(row) ? null : logOfDay(tab.get(), ymd),
    );
    return { ymd, mode: 'food', focusMealSlot: mealSlot, focusMealIndex: mealIndex };
  }

  function pressDay(row: DayRow, ymd: string) {
    const { openDay } = tab.get();
    overYmd = '';
    if (openDay?.ymd === ymd) return tab.set({ ...choiceOf(row, ymd), openDay: null });
    tab.set({
      ...choiceOf(row, ymd),
      openDay:
        openDay?.mode === 'training' ? { ymd, mode: 'training', ...NO_FOCUS } : atNextOpenMeal(row, ymd),
      scrollRequest: { ymd, cause: 'cell' },
    });
  }

  function toggleExpandedDayMode(date: string, mode: DayMode) {
    const ymd = date.slice(0, 10);
    if (!ymd) return;
    overYmd = '';
    const { openDay, shownRows } = tab.get();
    const row = findRow(shownRows, ymd);
    if (openDay?.ymd === ymd && openDay.mode === mode)
      return tab.set({ ...choiceOf(row, ymd), openDay: null });
    tab.set({
      ...choiceOf(row, ymd),
      openDay: mode === 'food' ? atNextOpenMeal(row, ymd) : { ...NO_FOCUS, ...openDay, ymd, mode },
      scrollRequest: { ymd, cause: 'mode' },
    });
  }

  function openToday(state: PlanTabState) {
    const { link, apiPlan, todayRow, shownRows, confirmableYmd: ymd, selectedYmd, isDayChosen } = state;
    const isRunning = ['', 'active'].includes(readText(apiPlan?.plan_phase));
    // In an app left open for days, the day of an old tap or link has moved out of the strip.
    const isStillShown = (day: string) => day >= ymd || (day !== overYmd && Boolean(findRow(shownRows, day)));
    const linkedYmd = readText(link.openYmd).slice(0, 10);
    const isElsewhere =
      (linkedYmd && isStillShown(linkedYmd)) || (isDayChosen && isStillShown(selectedYmd ?? ''));
    if (isElsewhere || !todayRow || !isRunning) return;
    tab.set({
      selectedYmd: ymd,
      isDayChosen: false,
      ...(!isLookingAhead(tab.get()) && { openDay: atNextOpenMeal(todayRow, ymd) }),
    });
  }

  function openLinkedDay({ link, shownRows }: PlanTabState) {
    const [date = '', modeText, trainingFlag = '', slot = '', index] = linkTexts(link);
    const ymd = date.slice(0, 10);
    if (!ymd) appliedLinkKey = '';
    const row = shownRows.find((day) => (planDayYmd(day) || readText(day.day).slice(0, 10)) === ymd);
    if (!ymd || !row || ymd === overYmd) return;

    const mode = modeText === 'training' || ['1', 'true'].includes(trainingFlag) ? 'training' : 'food';
    // A link applies once, so the member may move on; but again when more days arrive and move the strip.
    const key = [ymd, mode, trainingFlag, slot, index, shownRows.length].join('|');
    if (key === appliedLinkKey) return;
    appliedLinkKey = key;

    const focus =
      mode === 'food' ? { focusMealSlot: slot || null, focusMealIndex: readLenientNumber(index) } : NO_FOCUS;
    tab.set({
      ...choiceOf(row, ymd),
      openDay: { ymd, mode, ...focus },
      scrollRequest: { ymd, cause: 'link' },
    });
  }

  /** Whoever chose today last evening wants today in the morning, not yesterday. */
  function leaveEndedDay(ymd: string) {
    overYmd = ymd;
    openToday(tab.get());
  }

  // The logs are among the inputs, so today's window moves on to the next meal as the member eats.
  tab.watch(
    (state) => [state.apiPlan?.plan_phase, state.dayLog, state.weekLogs, state.link, state.todayRow],
    openToday,
  );
  tab.watch((state) => [state.link, state.shownRows], openLinkedDay);

  return {
    pressDay,
    toggleExpandedDayMode,
    leaveEndedDay,
    followLink(link: PlanLink) {
      if (!sameInputs(linkTexts(link), linkTexts(tab.get().link))) tab.set({ link });
    },
  };
}

/** A day of next week can be looked at, but has no log and no targets to select. */
function choiceOf(row: DayRow | undefined, ymd: string) {
  return isNextWeekRow(row) ? {} : { selectedYmd: ymd, isDayChosen: true };
}

/** Opening a day of next week chooses nothing, yet a log that arrives must not take its window away. */
function isLookingAhead({ openDay, scrollRequest, confirmableYmd }: PlanTabState): boolean {
  return openDay !== null && openDay.ymd === scrollRequest?.ymd && openDay.ymd > confirmableYmd;
}

function linkTexts({ openYmd, openMode, openTraining, openMealSlot, openMealIndex }: PlanLink): string[] {
  return [openYmd, openMode, openTraining, openMealSlot, openMealIndex].map(readText);
}
