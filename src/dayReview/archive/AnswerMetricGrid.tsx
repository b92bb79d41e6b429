/*
 * Shows one day's answered scales as tiles that wrap over the width, each read out as a single
 * image with its full spoken name.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, radius, space, surfaces } from '@/ui/theme';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import { ANSWER_SCALES } from './answerScales';

/** The evening's answers of one day. */
export function AnswerMetricGrid({ metrics }: { metrics: DayReviewArchiveItem['answer_metrics'] }) {
  // Null and 0 both mean no answer here, so a day with sleep 4 and mood 0 gets a tile for sleep
  // and none for mood.
  const answered = ANSWER_SCALES.filter(({ key }) => (metrics[key] ?? 0) > 0);
  // Without this an unanswered day would leave an empty grid that still takes up a gap in its
  // parent.
  if (!answered.length) return null;
  return (
    <View style={styles.grid}>
      {answered.map(({ key, label, spoken, color }) => (
        <View
          key={key}
          accessible
          role="img"
          aria-label={`${spoken}: ${metrics[key]} из 5`}
          style={styles.tile}
        >
          <AppText variant="figure" color={color}>
            {metrics[key]}/5
          </AppText>
          <AppText variant="eyebrow" tone="muted">
            {label}
          </AppText>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  tile: {
    flexGrow: 1,
    minWidth: 76,
    padding: space.md,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
