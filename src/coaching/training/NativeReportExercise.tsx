import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import type { WorkoutExerciseRow } from '../clients/records/coachingWorkout';
import { formatRest } from '../kit/restTime';
import { exerciseSummary } from './exerciseSummary';
import type { ReportFact, SetEdit } from './reportCommand';
import { fieldsOf, ReportSetHeads, ReportSetLine } from './ReportSetLine';

interface NativeReportExerciseProps {
  row: WorkoutExerciseRow;
  /** Its position in the workout. */
  index: number;
  /** Of this exercise's sets. */
  facts: ReportFact[];
  open: boolean;
  disabled: boolean;
  onToggle: () => void;
  onChange: (setIndex: number, changes: SetEdit) => void;
  /** A set was done after which this many seconds of rest are planned. */
  onRest: (seconds: number) => void;
}

export function NativeReportExercise({
  row,
  index,
  facts,
  open,
  onToggle,
  ...form
}: NativeReportExerciseProps) {
  const done = facts.filter(({ isDone }) => isDone).length;
  const isDone = done > 0 && done === facts.length;
  return (
    <View style={styles.exercise}>
      <Tappable
        aria-label={row.exercise.name}
        aria-expanded={open}
        accessibilityHint={`${exerciseSummary(row)}, выполнено ${done} из ${facts.length}`}
        onPress={onToggle}
        style={styles.header}
      >
        <View style={[styles.badge, isDone && styles.done]}>
          <AppText variant="smallStrong" tone={isDone ? 'success' : 'soft'} centered>
            {isDone ? '✓' : index + 1}
          </AppText>
        </View>
        <View style={styles.words}>
          <AppText variant="bodyStrong">{row.exercise.name}</AppText>
          <AppText variant="small" tone="muted">
            {exerciseSummary(row)}
          </AppText>
        </View>
        <AppText variant="smallStrong" tone={isDone ? 'success' : 'soft'} style={styles.digits}>
          {`${done}/${facts.length}`}
        </AppText>
        <AppText tone="muted">{open ? '⌃' : '⌄'}</AppText>
      </Tappable>
      {open && <Sets row={row} facts={facts} {...form} />}
    </View>
  );
}

type SetsProps = Pick<NativeReportExerciseProps, 'row' | 'facts' | 'disabled' | 'onChange' | 'onRest'>;

function Sets({ row: { exercise, note, sets }, facts, disabled, onChange, onRest }: SetsProps) {
  const [hasDetails, setDetails] = useState(false);
  const largeText = useLargeText();
  const names = sets.flatMap((set, at) => fieldsOf(set, hasDetails).map(({ name }) => `${name}${at}`));
  const field = useFieldChain(names, () => {});

  function mark(at: number, isDone: boolean) {
    onChange(at, { isDone });
    const rest = sets[at]?.rest_seconds;
    if (isDone && rest) onRest(rest);
  }

  return (
    <View style={styles.sets}>
      {!!note && <AppText variant="small">{note}</AppText>}
      <AppText variant="small" tone="muted">
        Нажмите номер выполненного подхода.
      </AppText>
      {!largeText && <ReportSetHeads hasDetails={hasDetails} />}
      {sets.map(
        (planned, at) =>
          facts[at] && (
            <ReportSetLine
              key={at}
              planned={planned}
              {...facts[at]}
              hasDetails={hasDetails}
              disabled={disabled}
              field={field}
              onMark={mark}
              onChange={onChange}
            />
          ),
      )}
      <Tappable aria-expanded={hasDetails} onPress={() => setDetails(!hasDetails)}>
        <AppText variant="smallStrong" tone="accent">
          {hasDetails ? 'Скрыть детали' : 'Техника · RIR · отдых'}
        </AppText>
      </Tappable>
      {hasDetails && (
        <>
          {!!exercise.description && <AppText variant="small">{exercise.description}</AppText>}
          <AppText variant="small" tone="muted">
            RIR — повторы в запасе. Вес можно не указывать.
          </AppText>
          <AppText variant="small" tone="muted">
            {`Отдых: ${sets.map(({ rest_seconds: rest }, at) => `${at + 1} — ${formatRest(rest) || 'не задан'}`).join(' · ')}`}
          </AppText>
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  exercise: { borderTopWidth: 1, borderTopColor: lines.soft },
  header: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.sm },
  badge: {
    minWidth: 32,
    minHeight: 32,
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
  done: { backgroundColor: surfaces.success },
  words: { flex: 1 },
  digits: { fontVariant: ['tabular-nums'] },
  sets: { gap: space.sm, paddingBottom: space.sm },
});
