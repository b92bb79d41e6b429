import { StyleSheet } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Tile, Tiles } from '@/ui/Tiles';
import { useLargeText } from '@/ui/useLargeText';

/** Two or three facts of a word each, side by side; with large text one under the other. */
export function FactTiles({ facts }: { facts: { value: string; label: string }[] }) {
  const largeText = useLargeText();
  return (
    <Tiles>
      {facts.map(({ value, label }) => (
        <Tile key={label} accessible style={!largeText && styles.third}>
          <AppText variant="subheading" style={styles.value}>
            {value}
          </AppText>
          <AppText variant="meta" tone="muted">
            {label}
          </AppText>
        </Tile>
      ))}
    </Tiles>
  );
}

const styles = StyleSheet.create({
  third: { flexBasis: '28%' },
  value: { fontVariant: ['tabular-nums'] },
});
