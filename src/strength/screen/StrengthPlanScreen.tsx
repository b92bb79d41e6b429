/*
 * Shows the strength goal with its calendar and history, or leads to another screen when the goal
 * calls for one. The plan hook supplies the store, the state and the selected day; a loading state
 * comes first, then the goal's route decides between giving way and drawing the journal. The
 * journal receives its parts as ready elements, while the tab, the open panel and the opened
 * history entry are kept here. Goal edits, saves and retries go back to the store, whose new state
 * redraws the screen.
 */
import { type Href, router } from 'expo-router';
import { useEffect, useState } from 'react';
import type { StrengthCheckin } from '@/lib/strength/checkinsClient';
import { strengthGoalRoute } from '@/lib/strength/strengthEntry';
import { getCachedStrengthGoal } from '@/lib/strength/strengthGoalStore';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { ProfileSidePanel } from '@/ui/ProfileSidePanel';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen, ScreenHeader } from '@/ui/Screen';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { useOnFocus } from '@/ui/useOnFocus';
import { keyOf } from '../checkin/createCheckins';
import { UnsentResults } from '../checkin/UnsentResults';
import { StrengthDayPanel } from '../day/StrengthDayPanel';
import { GoalCard } from '../goal/GoalCard';
import { nextReviewDate } from '../journal/journalFormats';
import { SelectedDayCard } from '../journal/SelectedDayCard';
import { StrengthHistoryDetails } from '../journal/StrengthHistoryDetails';
import { type JournalTab, StrengthJournal } from '../journal/StrengthJournal';
import { WeekCalendar } from '../journal/WeekCalendar';
import { useStrengthPlan } from './useStrengthPlan';

/**
 * Tested against the wording of a load error, in Russian or English and in either case; a single
 * one of these words is enough.
 */
const ASKS_FOR_SIGN_IN = /авториз|email|аккаунт|auth|required/i;

/** Everything on it is one member's, so it starts afresh when the phone changes hands. */
export function StrengthPlanScreen() {
  return <MembersPlan key={useMemberTurn()} />;
}

function MembersPlan() {
  const plan = useStrengthPlan();
  const { goal, loading } = plan.state;
  // Stays null without a goal, so a failed load goes on to the journal with its error and is not
  // sent to the set-up.
  const route = goal && strengthGoalRoute(goal);
  if (loading) {
    return (
      <Screen>
        <Loading text="Загружаю силовую цель…" />
      </Screen>
    );
  }
  return route && route !== '/plan/strength' ? <GiveWayTo route={route} /> : <GoalAndJournal {...plan} />;
}

/** A plain replace would take all the tabs away, and leave the set-up nothing to close to. */
function GiveWayTo({ route }: { route: Href }) {
  useOnFocus(async () => {
    // The goal may have been set up while this screen waited in its tab; it is then being loaded anew.
    if (strengthGoalRoute(await getCachedStrengthGoal()) === '/plan/strength') return;
    router.dismissTo('/plan');
    router.push(route);
  });
  return <Screen />;
}

/**
 * One panel state serves both side panels, so the day and a history entry cannot be open together.
 */
function GoalAndJournal(plan: ReturnType<typeof useStrengthPlan>) {
  const { store, state, history, days, target, savedAs, selectDay, loadMore } = plan;
  const { loadError, goalForm, savingGoal, refreshing } = state;
  const [tab, setTab] = useState<JournalTab>('week');
  const [panel, setPanel] = useState<'day' | 'entry' | null>(null);
  const [entry, setEntry] = useState<StrengthCheckin>();
  // After a load error the goal counts as absent, which hides its card, the notices below the week
  // and the save button, even if the state still holds a goal.
  const goal = loadError ? null : state.goal;
  const day = target?.day;
  // Dates written as year, month and day sort as text in calendar order, so '2026-03-10' is
  // greater than '2026-03-09'.
  const future = !!target && target.day.ymd > target.today;
  const weekOf = (isNextWeek: boolean) => days.filter((other) => other.isNextWeek === isNextWeek);
  const openDay = () => setPanel('day');
  const closePanel = () => setPanel(null);
  // The goal and the days of the week are drawn first: the rest is below them, or closed.
  const isPastTop = usePastFrame();

  const above = (
    <>
      <ScreenHeader title="Силовая цель" subtitle="Календарь, задачи и результат по выбранному упражнению" />
      {!!loadError && <LoadError text={loadError} onRetry={store.retry} />}
      <UnsentResults checkins={store.checkins} />
      {goal && (
        <GoalCard
          goal={goal}
          focus={day?.strength ?? null}
          form={goalForm}
          onToggle={store.toggleEditor}
          onChange={store.editGoal}
        />
      )}
    </>
  );
  const week = (
    <>
      <WeekCalendar
        days={weekOf(!!day?.isNextWeek)}
        selectedKey={day?.key}
        hasNextWeek={weekOf(true).length > 0}
        hasChart={isPastTop}
        onWeek={(isNextWeek) => selectDay(weekOf(isNextWeek)[0]?.key)}
        onSelect={selectDay}
      />
      {day && isPastTop && <SelectedDayCard day={day} savedAs={savedAs} future={future} onOpen={openDay} />}
    </>
  );
  // Comparing with false matters: with no goal the value is undefined, and neither of these blocks
  // may appear.
  const below = (
    <>
      {goal?.enabled === false && (
        <SwitchedOff busy={savingGoal} onLaunch={store.launchStrengthGoalFromDisabled} />
      )}
      {goal?.enabled && !day?.strength && (
        <Notice
          title="Силовая цель включена"
          text="Пересобираю силовой календарь. Если блок не появился, обнови экран свайпом вниз."
        />
      )}
    </>
  );

  // The label follows the form and not the saved goal, so switching the form off offers to disable
  // the goal before anything is sent.
  const saveGoal = goal && goalForm && (
    <Button
      label={goalForm.enabled ? 'Сохранить силовую цель' : 'Отключить силовую цель'}
      busy={savingGoal}
      onPress={store.submitStrengthGoalDraft}
    />
  );
  // Offered on work days of the week tab only. A day with a result, or one still to come, is
  // opened to look at and not to start.
  const train = tab === 'week' && day?.isWork && (
    <Button
      label={savedAs || future ? 'Посмотреть тренировку →' : 'Начать тренировку\u00a0→'}
      onPress={openDay}
    />
  );
  // Without the journal the week's marks are only the plan's.
  const isOutdated = !loadError && (state.isStale || (tab === 'week' && !!history.error));
  // An open goal form takes the button's place from training, while the outdated line can stand
  // above either. With none of the three the footer is left out.
  const footer = (isOutdated || saveGoal || train) && (
    <>
      {isOutdated && <RefreshFailureLine onRetry={store.retry} retrying={refreshing} />}
      {saveGoal || train}
    </>
  );

  return (
    <Screen wide scroll={false} footer={footer}>
      <StrengthJournal
        above={above}
        week={week}
        below={below}
        tab={tab}
        reviewDate={nextReviewDate(weekOf(false))}
        history={history}
        refresh={{ refreshing, onRefresh: store.refresh }}
        onTab={setTab}
        onMore={loadMore}
        onHistory={(opened) => {
          // Closing the panel leaves this entry set, so its details do not vanish before the panel
          // does.
          setEntry(opened);
          setPanel('entry');
        }}
      />
      {target && isPastTop && (
        <StrengthDayPanel
          key={keyOf(target)}
          target={target}
          checkins={store.checkins}
          open={panel === 'day'}
          onClose={closePanel}
        />
      )}
      <ProfileSidePanel
        open={panel === 'entry'}
        title="История тренировки"
        eyebrow="СИЛОВАЯ ЦЕЛЬ"
        onClose={closePanel}
      >
        {entry && <StrengthHistoryDetails entry={entry} />}
      </ProfileSidePanel>
    </Screen>
  );
}

/** True from the second frame on. `useDeferredValue` would have the plan's week, beneath this screen, go first. */
function usePastFrame() {
  const [isPast, setPast] = useState(false);
  useEffect(() => {
    // The frame callback runs before that frame is painted; the timeout inside it puts the heavier
    // parts off until after.
    const frame = requestAnimationFrame(() => setTimeout(() => setPast(true)));
    return () => cancelAnimationFrame(frame);
  }, []);
  return isPast;
}

function LoadError({ text, onRetry }: { text: string; onRetry: () => void }) {
  // A retry cannot help someone who is not signed in, so such an error leads to the profile. "Не
  // удалось загрузить силовую цель." has none of the words and gets the retry.
  const action = ASKS_FOR_SIGN_IN.test(text)
    ? { label: 'Открыть профиль', onPress: () => router.replace('/profile') }
    : { label: 'Повторить', onPress: onRetry };
  return <Notice kind="warning" text={text} action={action} />;
}

/**
 * The launch also opens the editor, where the exercise can then be chosen; busy covers the saving
 * in between.
 */
function SwitchedOff({ busy, onLaunch }: { busy: boolean; onLaunch: () => void }) {
  return (
    <Card title="Силовая цель выключена">
      <AppText variant="small" tone="soft">
        Обычный тренировочный план работает без силового блока. Нажми запуск, чтобы включить силовую цель,
        выбрать упражнение и начать вести чек-ин.
      </AppText>
      <Button variant="secondary" label="ЗАПУСК" busy={busy} onPress={onLaunch} />
    </Card>
  );
}
