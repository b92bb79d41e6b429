/*
 * Draws the level check from one store and hands each press back to it. A check planned after the
 * known day shows only its outline and the button that moves it to today; otherwise there is a
 * card of fields for each set, a rest timer under the set it follows, and a button that sends
 * them. Loading runs on mount and again when the day changes, and a check already on screen stays
 * there meanwhile. Without a check, the screen offers a retry and the way to the profile.
 */
import { router } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import type { Countdown } from '@/lib/countdown';
import { localToday } from '@/lib/localDay';
import type { StrengthAssessment } from '@/lib/strength/strengthAssessment';
import { closeStrengthScreen } from '@/lib/strength/strengthEntry';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { IconButton } from '@/ui/IconButton';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { ProgressBar } from '@/ui/ProgressBar';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space, surfaces } from '@/ui/theme';
import { useCountdown } from '@/ui/useCountdown';
import { useFieldChain } from '@/ui/useFieldChain';
import { useStrengthDayRollover } from '../calendar/useStrengthDayRollover';
import { Columns } from '../Columns';
import { formatTimerClock } from '../day/strengthRest';
import { looks } from '../looks';
import { openStrengthRoute } from '../openStrengthRoute';
import { kindOfCheck, loadLabelOf, restSecondsOf } from './assessmentSets';
import { createLevelCheck, type LevelCheck, type LevelCheckState } from './createLevelCheck';

export function StrengthAssessmentScreen() {
  // The lazy initializer keeps one store through redraws; creating it in the body would lose the
  // typed sets and the running rest.
  const [store] = useState(() => createLevelCheck(openStrengthRoute));
  const state = useSyncExternalStore(store.subscribe, store.get);
  const { loading, busy, check, isStale, serverToday, notice } = state;
  // Days are year-month-day text, so text order is date order: '2026-03-10' > '2026-03-09' makes
  // the check later. It is false while the check or the day is missing.
  const isLater = !!check && !!serverToday && check.scheduled_ymd > serverToday;
  // The cleanup cancels the run under way, so an answer that comes after leaving can't open
  // another route.
  useEffect(() => {
    void store.load();
    return store.close;
  }, [store]);
  // Tomorrow comes while the phone lies locked with this screen open.
  useStrengthDayRollover(localToday(), () => void store.load());

  // The move button carries no notice here, because the body shows it under the outline in that
  // case.
  const action = isLater ? (
    <Button label="Провести сегодня" busy={busy} onPress={store.moveToToday} />
  ) : (
    <>
      {/* Beside the button whose press it answers: the top of the form is out of sight by then. */}
      {!!notice && <Notice kind="warning" text={notice} />}
      <Button
        icon="check"
        label={busy ? 'Сохраняю...' : 'Подтвердить подходы'}
        busy={busy}
        onPress={store.submit}
      />
    </>
  );

  // The footer depends on the check alone, not on loading. A failed refresh over a check held on
  // the device therefore keeps the form usable and adds a retry line, while a failure with nothing
  // to show gets its retry in the body.
  return (
    <Screen
      wide
      title="Проверка уровня"
      subtitle={check?.exercise_title || 'Силовое упражнение'}
      action={<IconButton icon="close" label="Закрыть" onPress={() => closeStrengthScreen(router, '/')} />}
      footer={
        check && (
          <>
            {isStale && <RefreshFailureLine onRetry={store.load} retrying={loading || busy} />}
            {action}
          </>
        )
      }
    >
      {loading && !check && <Loading text="Открываю…" />}
      {check && (
        <>
          {isLater ? (
            <EmptyState
              icon="calendar-check-outline"
              title="Проверка запланирована на завтра"
              text={outlineOf(check)}
            />
          ) : (
            <Notice icon="calendar-check-outline" title="Можно провести сегодня" text={outlineOf(check)} />
          )}
          {isLater && !!notice && <Notice kind="warning" text={notice} />}
          {!!check.safety && (
            <AppText variant="small" tone="muted" centered={isLater} style={styles.safety}>
              {check.safety}
            </AppText>
          )}
          {!isLater && <Sets check={check} state={state} store={store} />}
        </>
      )}
      {!loading && !check && (
        <>
          <Notice kind="warning" text={notice} action={{ label: 'Повторить', onPress: store.load }} />
          <EmptyState
            icon="weight-lifter"
            title="Активной проверки нет"
            text="Настрой силовую цель в профиле или открой текущий силовой блок."
          >
            <Button label="Открыть профиль" onPress={() => openStrengthRoute('/profile')} />
          </EmptyState>
        </>
      )}
    </Screen>
  );
}

/**
 * The minutes are rounded for reading only: a rest of 150 seconds gives 150 / 60 = 2.5 and reads
 * as 3, while the timer still starts at 150.
 */
const outlineOf = (check: StrengthAssessment) =>
  `${check.required_sets} подхода · отдых около ${Math.round(restSecondsOf(check) / 60)} мин.`;

/**
 * Holds no state of its own: values come from the store, and every keystroke goes back to it with
 * the set's position.
 */
function Sets({
  check,
  state,
  store,
}: {
  check: StrengthAssessment;
  state: LevelCheckState;
  store: LevelCheck;
}) {
  const { sets, afterSetIndex } = state;
  // A bodyweight check gets no load column. A kind that stays unknown does get one, with the
  // general label from loadLabelOf.
  const inputs = [
    ...(kindOfCheck(check) === 'bodyweight' ? [] : [['weight', loadLabelOf(check)] as const]),
    ['reps', 'Повторы'] as const,
    ['reserve', 'В запасе'] as const,
  ];
  // Names join the input and the set's position, row by row: weight0, reps0, reserve0, weight1 and
  // so on. The fields below build the same names, and the two must match for a field to be found
  // in the chain.
  const names = sets.flatMap((_, at) => inputs.map(([name]) => `${name}${at}`));
  const field = useFieldChain(names, Keyboard.dismiss);

  // The position is both the key and the index given to the store, which works because sets are
  // edited in place and not reordered. The last set has no rest button: of three sets, positions 0
  // and 1 have one.
  return sets.map((set, at) => (
    <Card key={at} title={`Подход ${at + 1}`}>
      <Columns>
        {inputs.map(([name, label]) => (
          <NumberField
            key={name}
            label={label}
            placeholder="0"
            value={set[name]}
            onChangeText={(text) => store.editSet(at, { [name]: text })}
            inputStyle={looks.bigInput}
            {...field(`${name}${at}`)}
          />
        ))}
      </Columns>
      {at < sets.length - 1 && (
        <Button
          variant="secondary"
          icon="timer-outline"
          label={`Отдых ${formatTimerClock(restSecondsOf(check))}`}
          onPress={() => store.startRest(at)}
        />
      )}
      {at === afterSetIndex && <RestRow countdown={store.countdown} />}
    </Card>
  ));
}

/**
 * The countdown is read here and not in the screen, so its ticks redraw this row and leave the
 * fields being typed in alone.
 */
function RestRow({ countdown }: { countdown: Countdown }) {
  const { remainingSeconds, totalSeconds, running } = useCountdown(countdown);
  // At zero, words replace the digits and pause is disabled, but the reset button stays usable.
  const isOver = remainingSeconds === 0;
  return (
    <View style={[looks.box, isOver && styles.over]}>
      <View style={looks.ends}>
        <AppText
          role="timer"
          variant={isOver ? 'bodyStrong' : 'display'}
          tone={isOver ? 'success' : 'accent'}
          style={styles.digits}
        >
          {isOver ? 'Можно продолжать' : formatTimerClock(remainingSeconds)}
        </AppText>
        <View style={looks.line}>
          <IconButton
            icon={running ? 'pause' : 'play'}
            label={running ? 'Пауза' : 'Продолжить'}
            disabled={isOver}
            onPress={countdown.toggle}
          />
          <IconButton icon="restart" label="Сброс" onPress={() => countdown.reset()} />
        </View>
      </View>
      <ProgressBar value={remainingSeconds} max={totalSeconds} label="Осталось отдыха" />
    </View>
  );
}

/**
 * Digits of equal width keep the time from shifting sideways as it counts down.
 */
const styles = StyleSheet.create({
  safety: { paddingHorizontal: space.sm },
  digits: { fontVariant: ['tabular-nums'] },
  over: { backgroundColor: surfaces.success },
});
