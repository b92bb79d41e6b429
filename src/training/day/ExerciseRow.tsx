import { type ReactNode, useEffect, useRef, useSyncExternalStore } from 'react';
import { Keyboard, type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { space, type Tone } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import { useShortScreen } from '@/ui/useShortScreen';
import { openExerciseDetail } from '../exercise/exerciseRoute';
import type { SetLog } from '../sets/createSetLog';
import { formatExerciseResultSummary } from '../sets/exerciseResults';
import { SetDrawer } from '../sets/SetDrawer';
import { isReplaceableTrainingExercise, itemReplacementPatchId, itemTitle } from '../workout/items';
import { formatTimerClock, itemRestSeconds } from '../workout/rest';
import type { ActivityDay, ActivityEntry } from './activityDay';
import { ExerciseSummary } from './ExerciseSummary';

interface ExerciseRowProps {
  day: ActivityDay;
  entry: ActivityEntry;
  setLog: SetLog;
  onRest: (key: string, seconds: number) => void;
  scrollTo: (y: number) => void;
  /** Whether the rest timer is among the children. */
  resting: boolean;
  /** What stands between the row and its sets: the rest timer, the tick of a warm-up. */
  children: ReactNode;
}

export function ExerciseRow({ day, entry, setLog, onRest, scrollTo, resting, children }: ExerciseRowProps) {
  const { key, item } = entry;
  const log = useSyncExternalStore(setLog.subscribe, () => setLog.get().exercises[key]);
  const open = useSyncExternalStore(setLog.subscribe, () => setLog.get().openKey === key);
  const laidOut = useRef({ open, resting, saved: log?.saved });
  const headHeight = useRef(0);
  const shortScreen = useShortScreen();
  const title = itemTitle(item);
  const isExercise = isReplaceableTrainingExercise(item);
  const summary = formatExerciseResultSummary(log?.saved ?? entry.result, item);

  const takeResult = useLatest(() => setLog.takeResult(entry));
  const result = JSON.stringify(entry.result);
  useEffect(takeResult, [takeResult, result]);

  function toggle() {
    Keyboard.dismiss();
    setLog.toggleExerciseSets(entry);
  }

  /**
   * The row goes to the top: opened, to keep its fields above the keyboard; closed by a save, to show the result.
   * On a low phone a rest that begins while the member types takes the place of the row's head: it would push the
   * field in use under the keyboard.
   */
  function onLayout({ nativeEvent: { layout } }: LayoutChangeEvent) {
    const before = laidOut.current;
    laidOut.current = { open, resting, saved: log?.saved };
    if (open !== before.open) {
      if (open || log?.saved !== before.saved) scrollTo(layout.y - space.xs);
    } else if (open && resting && !before.resting && shortScreen && Keyboard.isVisible()) {
      scrollTo(layout.y + headHeight.current + space.md);
    }
  }

  return (
    <View role="group" aria-label={title} onLayout={onLayout}>
      <Card contentStyle={styles.card}>
        <View
          onLayout={({ nativeEvent }) => (headHeight.current = nativeEvent.layout.height)}
          style={styles.head}
        >
          {isExercise ? (
            <Tappable aria-expanded={open} onPress={toggle}>
              <ExerciseSummary
                entry={entry}
                summary={summary}
                chevron={open ? 'chevron-up' : 'chevron-down'}
              />
            </Tappable>
          ) : (
            <ExerciseSummary entry={entry} summary={summary} />
          )}
          <Tools day={day} entry={entry} onRest={onRest} />
        </View>
        {children}
        {!!summary && (
          <Badge
            icon="check-circle"
            tone="success"
            text="Выполнено"
            label={`${title} выполнено, подходы сохранены`}
          />
        )}
        {!!log?.unsent && !open && (
          <Badge icon="cloud-alert-outline" tone="warning" text="Подходы не отправлены" />
        )}
        {open && log && <SetDrawer day={day} entry={entry} log={log} setLog={setLog} onClose={toggle} />}
      </Card>
    </View>
  );
}

function Tools({ day, entry, onRest }: Pick<ExerciseRowProps, 'day' | 'entry' | 'onRest'>) {
  const { key, item } = entry;
  const restSeconds = itemRestSeconds(item);
  const isExercise = isReplaceableTrainingExercise(item);
  if (!restSeconds && !isExercise) return null;
  const isReplaced = itemReplacementPatchId(item) !== '';

  return (
    <View style={styles.tools}>
      {restSeconds !== null && (
        <Button
          compact
          variant="quiet"
          icon="timer-outline"
          label={formatTimerClock(restSeconds)}
          aria-label={`Начать отдых ${formatTimerClock(restSeconds)}`}
          onPress={() => onRest(key, restSeconds)}
          style={[styles.tool, styles.rest]}
        />
      )}
      {isExercise && (
        <>
          <Button
            compact
            variant="quiet"
            label=">>"
            aria-label="Разбор упражнения"
            onPress={() => openExerciseDetail(day, entry)}
            style={styles.tool}
          />
          <Button
            compact
            variant="quiet"
            label={isReplaced ? 'Управлять' : 'Замена'}
            onPress={() => openExerciseDetail(day, entry, !isReplaced)}
            style={styles.tool}
          />
        </>
      )}
    </View>
  );
}

function Badge({
  icon,
  tone,
  text,
  label = text,
}: {
  icon: IconName;
  tone: Tone;
  text: string;
  label?: string;
}) {
  return (
    <View accessible role="status" aria-label={label} style={styles.badge}>
      <Icon name={icon} tone={tone} />
      <AppText variant="smallStrong" tone={tone} style={styles.badgeText}>
        {text}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { padding: space.md },
  head: { gap: space.md },
  // The buttons have no outline, so their touch areas may reach into the card's padding.
  tools: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    margin: -space.sm,
    marginTop: -space.md,
  },
  tool: { paddingHorizontal: space.md },
  rest: { marginRight: 'auto', gap: space.lg },
  badge: { flexDirection: 'row', alignItems: 'center', gap: space.lg, paddingHorizontal: space.xs },
  badgeText: { flex: 1 },
});
