import { StyleSheet, View } from 'react-native';
import { type JsonRecord, readList, readRecord, readRecords, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { FoldingCard } from './FoldingCard';

interface TrainingCardProps {
  workout: JsonRecord;
  isOpen: boolean;
  onToggle: () => void;
}

export function TrainingCard({ workout, isOpen, onToggle }: TrainingCardProps) {
  const items = normalizeWorkoutItems(workout);
  return (
    <FoldingCard title="Тренировка" isOpen={isOpen} onToggle={onToggle}>
      {items.length === 0 && <AppText tone="muted">Тренировка пока не задана.</AppText>}
      {items.map((item, position) => (
        <View key={position} style={styles.item}>
          <AppText variant="bodyStrong">{`• ${readText(item.name)}`}</AppText>
          {[volumeOf(item), readText(item.target), readText(item.note)].filter(Boolean).map((line, place) => (
            <AppText key={place} variant="small" tone="soft" style={styles.line}>
              {line}
            </AppText>
          ))}
        </View>
      ))}
    </FoldingCard>
  );
}

/** Of an entry in a block only the exercise and its sets and reps are shown. */
function normalizeWorkoutItems({ items, blocks }: JsonRecord): JsonRecord[] {
  if (Array.isArray(items)) return items.map(readRecord);
  return readRecords(blocks)
    .flatMap((block) => readList(block.items).map(readRecord))
    .map(({ name, target, sets, reps }) => ({ name, target, sets, reps }));
}

/** "3×8–12 • отдых 90с" */
function volumeOf({ sets, reps, restSec }: JsonRecord): string {
  return [sets && `${readText(sets)}×`, reps && readText(reps), restSec && ` • отдых ${readText(restSec)}с`]
    .filter(Boolean)
    .join('');
}

const styles = StyleSheet.create({
  item: { gap: space.xxs },
  line: { paddingLeft: space.md },
});
