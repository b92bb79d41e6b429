/*
 * Draws one set: what was planned, two fields for what was done, and a button for the rest timer
 * that all sets share. A row finds out whether the timer is its own by comparing set numbers; the
 * owner shows the time that is left and, while the timer is open, the panel with its controls. The
 * countdown is read in two small components and not in the row, so a tick doesn't redraw the input
 * fields. Typed text goes up through onChange and comes back in the set.
 */
import { StyleSheet, View } from 'react-native';
import type { Countdown } from '@/lib/countdown';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { NumberField } from '@/ui/NumberField';
import { ProgressBar } from '@/ui/ProgressBar';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces, tones } from '@/ui/theme';
import { useCountdown } from '@/ui/useCountdown';
import type { useFieldChain } from '@/ui/useFieldChain';
import type { SetResult } from '../checkin/checkinDraft';
import { Columns } from '../Columns';
import {
  getLoadInputLabel,
  getLoadPlaceholder,
  getPlannedLoadText,
  isBodyweightStrengthExercise,
} from '../loads';
import { looks } from '../looks';
import { formatTimerClock } from './strengthRest';
import type { StrengthRestTimer } from './useRestTimer';

interface SetRowProps {
  set: SetResult;
  /**
   * The index from 0 names the fields and addresses the changes; the timer and the visible labels
   * go by set.set_number.
   */
  position: number;
  exerciseId: string;
  timer: StrengthRestTimer;
  /**
   * Gives the props that link a field into the chain. The names asked for here have to be among
   * those CheckinForm listed.
   */
  field: ReturnType<typeof useFieldChain<string>>;
  onChange: (position: number, changes: Partial<SetResult>) => void;
}

export function SetRow({ set, position, exerciseId, timer, field, onChange }: SetRowProps) {
  // No row owns the timer before the first start, when its number is null. Ownership outlasts a
  // folded panel, so the row goes on showing the time. This relies on set numbers being unique
  // within the day.
  const ownsTimer = timer.setNumber === set.set_number;
  // The open flag is shared by all rows; without the test for ownership each of them would show
  // the panel.
  const isOpen = ownsTimer && timer.isOpen;
  const onBody = isBodyweightStrengthExercise(exerciseId);
  // One key serves both for reading the value and for the change: typing 10 on a bodyweight
  // exercise sends { actual_extra_weight: '10' }, on another { actual_weight: '10' }. The body
  // weight itself is asked for once, above the sets.
  const load = onBody ? 'actual_extra_weight' : 'actual_weight';
  const loadLabel = onBody ? 'Доп. вес' : getLoadInputLabel(exerciseId);
  return (
    <View
      role="group"
      aria-label={`Подход ${set.set_number}`}
      style={[styles.row, ownsTimer && styles.resting]}
    >
      <View style={[looks.ends, styles.head]}>
        <View style={styles.titles}>
          <AppText variant="bodyStrong">Подход {set.set_number}</AppText>
          <AppText variant="meta" tone="muted">
            План: {getPlannedLoadText(set, exerciseId)} × {set.planned_reps ?? '—'} повторов
          </AppText>
        </View>
        <Tappable
          aria-label={`Таймер подхода ${set.set_number}`}
          aria-expanded={isOpen}
          onPress={() => timer.press(set.set_number)}
          style={[looks.line, styles.timerButton]}
        >
          <Icon name="timer-outline" size={18} tone={ownsTimer ? 'success' : 'accent'} />
          <AppText variant="bodyStrong" tone={ownsTimer ? 'success' : 'accent'} style={styles.digits}>
            {ownsTimer ? <Remaining countdown={timer.countdown} /> : formatTimerClock(timer.restSeconds)}
          </AppText>
        </Tappable>
      </View>
      {/* A browser's field doesn't claim its tap, which would close the timer and move the field away. */}
      <View onStartShouldSetResponder={() => timer.isOpen}>
        <Columns>
          <NumberField
            label={loadLabel}
            placeholder={onBody ? 'По плану; 0 — без веса' : getLoadPlaceholder(exerciseId)}
            value={set[load]}
            onChangeText={(text) => onChange(position, { [load]: text })}
            inputStyle={set[load] ? looks.bigInput : styles.longPlaceholder}
            {...field(`load${position}`)}
          />
          <NumberField
            label="Повторы"
            inputMode="numeric"
            placeholder={String(set.planned_reps ?? 5)}
            value={set.actual_reps}
            onChangeText={(text) => onChange(position, { actual_reps: text })}
            inputStyle={looks.bigInput}
            {...field(`reps${position}`)}
          />
        </Columns>
      </View>
      {isOpen && <RestPanel timer={timer} />}
    </View>
  );
}

/**
 * A component of its own so that useCountdown redraws only these digits. It returns plain text and
 * has to stand inside an AppText.
 */
function Remaining({ countdown }: { countdown: Countdown }) {
  return formatTimerClock(useCountdown(countdown).remainingSeconds);
}

/**
 * Mounted only in the row that owns the open timer. Folding it away removes the view but not the
 * countdown, which lives in useRestTimer. With 45 of 180 seconds left the clock reads 0:45 and the
 * bar is given 45 of 180.
 */
function RestPanel({ timer }: { timer: StrengthRestTimer }) {
  const { remainingSeconds, totalSeconds, running } = useCountdown(timer.countdown);
  // At zero the finished text takes the place of the status and the start button is disabled,
  // which leaves the reset and the fold button.
  const isOver = remainingSeconds <= 0;
  const status = running ? 'Идёт отдых' : 'Пауза';
  // Used both as a text tone and as a key of tones for the bar, so a new value has to exist in
  // both.
  const tone = isOver ? 'success' : 'accent';
  return (
    <View style={[looks.box, styles.panel, isOver && styles.over]}>
      <View style={looks.line}>
        <View style={looks.grow}>
          <AppText variant="meta" tone="muted">
            Отдых после подхода
          </AppText>
          <AppText variant="smallStrong" tone={tone} role="status">
            {isOver ? 'Отдых завершён' : status}
          </AppText>
        </View>
        <IconButton icon="chevron-up" label="Свернуть таймер" onPress={timer.collapse} />
      </View>
      <AppText variant="display" tone={tone} centered role="timer" style={styles.digits}>
        {formatTimerClock(remainingSeconds)}
      </AppText>
      <ProgressBar value={remainingSeconds} max={totalSeconds} label="Осталось отдыха" color={tones[tone]} />
      <ButtonRow>
        <Button
          variant="secondary"
          label={running ? 'Пауза' : 'Старт'}
          disabled={isOver}
          onPress={timer.toggleRestTimer}
        />
        <Button variant="secondary" label="Сброс" onPress={timer.resetRestTimer} />
      </ButtonRow>
    </View>
  );
}

/**
 * The resting style follows row in the array to override its border colour. Tabular digits are
 * equally wide, which keeps the clock from shifting as it counts. The small longPlaceholder type
 * is for an empty load field, whose hint may be a whole phrase; typed loads get the big type.
 */
const styles = StyleSheet.create({
  row: {
    gap: space.sm,
    padding: space.md,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
  },
  resting: { borderColor: selectedLook.borderColor },
  head: { rowGap: space.sm },
  titles: { flexGrow: 1, flexBasis: 170 },
  timerButton: {
    gap: space.xs,
    paddingHorizontal: space.md,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  digits: { fontVariant: ['tabular-nums'] },
  longPlaceholder: { fontSize: 11, lineHeight: 28 },
  panel: { gap: space.sm, paddingTop: space.xs },
  over: { backgroundColor: surfaces.success },
});
