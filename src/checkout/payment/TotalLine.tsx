import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';

interface TotalLineProps {
  name?: string;
  /** The sum that will be charged, or was. Null while there is none. */
  total: string | null;
  /** Stands in for the sum. */
  otherwise?: string;
  /** False while the sum is still being reckoned. */
  isSettled?: boolean;
}

export function TotalLine({ name = 'Итого', total, otherwise, isSettled = true }: TotalLineProps) {
  return (
    <View style={styles.line}>
      <AppText tone="muted">{name}</AppText>
      {total === null ? (
        <AppText tone="muted">{otherwise}</AppText>
      ) : (
        <AppText variant="figure" tone={isSettled ? 'accent' : 'muted'} aria-live="polite">
          {total}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: space.md,
    minHeight: 28,
  },
});
