import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';

/** The sum that will be charged, or was. `isSettled` is false while it is still being reckoned. */
export function TotalLine({ total, isSettled = true }: { total: string; isSettled?: boolean }) {
  return (
    <View style={styles.line}>
      <AppText tone="muted">Итого</AppText>
      <AppText variant="figure" tone={isSettled ? 'accent' : 'muted'} aria-live="polite">
        {total}
      </AppText>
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
  },
});
