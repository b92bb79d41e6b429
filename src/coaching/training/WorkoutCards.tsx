import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { CoachingWorkout, WorkoutExerciseRow, WorkoutSet } from '../clients/records/coachingWorkout';
import { formatRest } from '../kit/restTime';

const COLUMNS = ['Подход', 'Повторы / сек.', 'Вес, кг', 'RIR', 'Отдых'] as const;

/** A workout to read, with a table of its sets. */
export function WorkoutCards({ workout: { title, cancelled, snapshot } }: { workout: CoachingWorkout }) {
  const hasRir = snapshot.some(({ sets }) => sets.some(({ rir }) => rir !== null));
  return (
    <View style={styles.cards}>
      <View>
        <AppText variant="subheading" role="heading" aria-level={3}>
          {title}
        </AppText>
        <AppText variant="small" tone="muted">
          {`${cancelled ? 'Отменена · ' : ''}Упражнений: ${snapshot.length}`}
        </AppText>
      </View>
      {snapshot.map((row, index) => (
        <ExerciseCard key={index} row={row} number={index + 1} />
      ))}
      {hasRir && (
        <AppText variant="small" tone="muted">
          RIR — сколько повторений осталось в запасе. «—» — не задано.
        </AppText>
      )}
    </View>
  );
}

function ExerciseCard({
  row: { exercise, note, sets },
  number,
}: {
  row: WorkoutExerciseRow;
  number: number;
}) {
  const [isOpen, setOpen] = useState(false);
  return (
    <Card>
      <View>
        <AppText variant="bodyStrong">{`${number}. ${exercise.name}`}</AppText>
        <AppText variant="small" tone="muted">
          {`Подходов: ${sets.length}`}
        </AppText>
      </View>
      <SetTable sets={sets} />
      {!!note && <AppText variant="small">{`Комментарий тренера: ${note}`}</AppText>}
      {!!exercise.description && (
        <View>
          <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
            <AppText variant="smallStrong" tone="accent">
              {`${isOpen ? '▾' : '▸'} Техника выполнения`}
            </AppText>
          </Tappable>
          {isOpen && <AppText variant="small">{exercise.description}</AppText>}
        </View>
      )}
    </Card>
  );
}

/** Large text has no room for five columns: each set then is a list of its own. */
function SetTable({ sets }: { sets: WorkoutSet[] }) {
  const largeText = useLargeText();
  return (
    <View>
      {!largeText && (
        <View aria-hidden style={styles.row}>
          {COLUMNS.map((head) => (
            <AppText key={head} variant="meta" tone="muted" centered style={styles.cell}>
              {head}
            </AppText>
          ))}
        </View>
      )}
      {sets.map((set, at) => {
        const cells = cellsOf(set, at);
        const spoken = COLUMNS.map((head, column) => `${head}: ${cells[column]}`);
        return (
          <View
            key={at}
            accessible
            role="group"
            aria-label={spoken.join(', ')}
            style={largeText ? styles.list : styles.row}
          >
            {(largeText ? spoken : cells).map((text, column) => (
              <AppText
                key={column}
                variant="small"
                centered={!largeText}
                style={[styles.digits, !largeText && styles.cell]}
              >
                {text}
              </AppText>
            ))}
          </View>
        );
      })}
    </View>
  );
}

function cellsOf({ reps, seconds, load_kg: load, rir, rest_seconds: rest }: WorkoutSet, at: number) {
  const amount = reps ?? (seconds === null ? '—' : `${seconds} с`);
  return [at + 1, amount, load === null ? '—' : formatNumber(load, 3), rir ?? '—', formatRest(rest) || '—'];
}

const styles = StyleSheet.create({
  cards: { gap: space.md },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.xs,
    paddingVertical: space.sm,
    borderBottomWidth: 1,
    borderBottomColor: lines.soft,
  },
  list: { paddingVertical: space.sm, borderBottomWidth: 1, borderBottomColor: lines.soft },
  cell: { flex: 1 },
  digits: { fontVariant: ['tabular-nums'] },
});
