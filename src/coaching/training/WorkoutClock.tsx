import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { clock } from '@/lib/clock';
import { appState } from '@/platform/appState';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, TOUCH_SIZE } from '@/ui/theme';
import { formatRest } from '../kit/restTime';
import { restLeft, stopwatchSeconds, workoutClock, type WorkoutClockState } from './workoutClock';

const REFRESH_MS = 250;

/** A stopwatch, and the rest after a set. It redraws itself alone, and only when a second has passed. */
export function WorkoutClock({ storageKey }: { storageKey: string }) {
  const store = workoutClock(storageKey);
  const state = useSyncExternalStore(store.subscribe, store.get);
  const { started, isRead, message } = state;

  return (
    <View style={styles.clock}>
      <View style={styles.row}>
        <AppText role="timer" variant="figure" tone="muted" style={styles.time}>
          <Stopwatch state={state} />
        </AppText>
        <Button
          variant="secondary"
          compact
          label={started === null ? 'Старт таймера' : 'Пауза'}
          disabled={!isRead}
          onPress={started === null ? store.start : store.pause}
        />
        <Button variant="quiet" compact label="Сброс" disabled={!isRead} onPress={store.reset} />
      </View>
      <Rest state={state} onEnd={store.endRest} />
      {!!message && (
        <AppText variant="small" tone="muted" aria-live="polite">
          {message}
        </AppText>
      )}
    </View>
  );
}

const Stopwatch = ({ state }: { state: WorkoutClockState }) =>
  formatRest(useFigure(state, stopwatchSeconds, state.started !== null));

/** Its line is always there, so that marking a set doesn't move the sets away from the finger. */
function Rest({ state, onEnd }: { state: WorkoutClockState; onEnd: () => void }) {
  const seconds = useFigure(state, restLeft, state.restUntil !== null);
  if (seconds === null) {
    return (
      <View style={styles.rest}>
        <AppText variant="small" tone="muted">
          Отдых начнётся, когда отметите подход.
        </AppText>
      </View>
    );
  }
  return (
    <Tappable onPress={onEnd} style={[styles.rest, seconds > 0 ? styles.resting : styles.rested]}>
      <AppText variant="bodyStrong" tone={seconds > 0 ? 'accent' : 'success'} style={styles.digits}>
        {seconds > 0 ? `Отдых ${formatRest(seconds)} · закончить` : 'Отдых завершён ✓'}
      </AppText>
    </Tappable>
  );
}

/** What is worked out from the present moment changes its component only when it reads differently. */
function useFigure<Figure extends number | null>(
  state: WorkoutClockState,
  read: (state: WorkoutClockState, now: number) => Figure,
  isRunning: boolean,
) {
  return useSyncExternalStore(isRunning ? everyTick : never, () => read(state, clock.now()));
}

const never = () => () => {};

function everyTick(onTick: () => void) {
  const timer = setInterval(onTick, REFRESH_MS);
  const stop = appState.subscribe(onTick);
  return () => {
    clearInterval(timer);
    stop();
  };
}

const styles = StyleSheet.create({
  clock: { gap: space.sm },
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: space.sm },
  time: { flexGrow: 1, fontVariant: ['tabular-nums'] },
  digits: { fontVariant: ['tabular-nums'] },
  rest: { minHeight: TOUCH_SIZE, justifyContent: 'center', borderRadius: radius.control },
  resting: { paddingHorizontal: space.md, backgroundColor: surfaces.selected },
  rested: { paddingHorizontal: space.md, backgroundColor: surfaces.success },
});
