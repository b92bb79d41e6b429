/*
 * Sums up a workout in a card with its title, two figures and a bar of one segment per exercise.
 * It is all worked out from `rows` at render, and only the number of sets is read from a row, so
 * the caller can pass anything that has such a list.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { radius, space, tones } from '@/ui/theme';

/**
 * Sets neighbouring segments apart: the first four get 0.45, 0.7, 0.95 and 0.45 again. The `at %
 * 3` below must match the length of this list.
 */
const SHADES = [0.45, 0.7, 0.95] as const;

interface WorkoutOverviewProps {
  title: string;
  rows: readonly { sets: { length: number } }[];
  children?: ReactNode;
}

/** A workout's structure: how many exercises and sets, and how the sets are spread. */
export function WorkoutOverview({ title, rows, children }: WorkoutOverviewProps) {
  // Rows of 4, 3 and 0 sets give 7. At 0 the bar is left out and the hint asks for exercises, even
  // if there are rows without sets.
  const total = rows.reduce((sum, { sets }) => sum + sets.length, 0);
  return (
    <Card variant="instrument">
      <View>
        <AppText variant="eyebrow" tone="accentSoft">
          КАРТА ТРЕНИРОВКИ
        </AppText>
        <AppText variant="subheading">{title.trim() || 'Соберите тренировку'}</AppText>
      </View>
      <View style={styles.figures}>
        <Figure value={rows.length} caption="упражнений" />
        <Figure value={total} caption="подходов" />
      </View>
      {total > 0 && (
        <View
          accessible
          role="img"
          aria-label={`Всего ${total} подходов в ${rows.length} упражнениях`}
          style={styles.bar}
        >
          {rows.map(({ sets }, at) => (
            <View
              key={at}
              style={[styles.segment, { flexGrow: Math.max(1, sets.length), opacity: SHADES[at % 3] }]}
            />
          ))}
        </View>
      )}
      <AppText variant="meta" tone="muted">
        {total > 0
          ? 'Каждый сегмент — упражнение. Ширина показывает число подходов.'
          : 'Добавьте упражнения — здесь появится структура занятия.'}
      </AppText>
      {children}
    </Card>
  );
}

const Figure = ({ value, caption }: { value: number; caption: string }) => (
  <View style={styles.figure}>
    <AppText variant="figure">{value}</AppText>
    <AppText variant="small" tone="muted">
      {caption}
    </AppText>
  </View>
);

/**
 * With a `flexBasis` of 0, widths follow `flexGrow` alone. Rows of 4, 2 and 0 sets grow by 4, 2
 * and 1 and take 4/7, 2/7 and 1/7 of the bar, less the gaps. The minimum of 1 keeps an exercise
 * without sets visible.
 */
const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.xl },
  figure: { flexDirection: 'row', alignItems: 'baseline', gap: space.xs },
  bar: { flexDirection: 'row', gap: space.xxs, height: space.md },
  segment: { flexBasis: 0, borderRadius: radius.pill, backgroundColor: tones.accent },
});
