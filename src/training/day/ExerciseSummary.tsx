import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { StepNumber } from '@/ui/StepNumber';
import { radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import {
  itemMeta,
  itemReplacedFromText,
  itemReplacementPatchId,
  itemTitle,
  type WorkoutItem,
} from '../workout/items';
import type { ActivityEntry } from './activityDay';

export function replacedLine(item: WorkoutItem): string {
  const former = itemReplacedFromText(item);
  return former ? `Было: ${former}` : 'Заменено через план';
}

interface ExerciseSummaryProps {
  entry: ActivityEntry;
  summary: string;
  chevron?: IconName;
}

/** With large text the number and the chevron get a line of their own, and the words the whole width. */
export function ExerciseSummary({ entry: { item, index }, summary, chevron }: ExerciseSummaryProps) {
  const largeText = useLargeText();
  const isReplaced = itemReplacementPatchId(item) !== '';
  const words = (
    <View style={[styles.words, !largeText && styles.beside]}>
      <View style={styles.title}>
        <AppText variant="bodyStrong" style={styles.name}>
          {itemTitle(item)}
        </AppText>
        {isReplaced && (
          <AppText variant="meta" tone="accent" style={styles.tag}>
            замена
          </AppText>
        )}
      </View>
      <AppText variant="small" tone="soft">
        {itemMeta(item) || 'выполнить спокойно, с контролем техники'}
      </AppText>
      {!!summary && (
        <AppText variant="smallStrong" tone="success">
          Факт: {summary}
        </AppText>
      )}
      {isReplaced && (
        <AppText variant="meta" tone="muted">
          {replacedLine(item)}
        </AppText>
      )}
    </View>
  );

  return (
    <>
      <View style={styles.head}>
        <StepNumber number={index + 1} />
        {!largeText && words}
        {chevron && <Icon name={chevron} tone="accent" size={24} />}
      </View>
      {largeText && words}
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between', gap: space.md },
  words: { gap: space.xxs, paddingTop: 3 },
  beside: { flex: 1 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.sm },
  name: { flexShrink: 1 },
  tag: {
    paddingHorizontal: space.sm,
    paddingVertical: space.xxs,
    borderRadius: radius.pill,
    backgroundColor: surfaces.selected,
  },
});
