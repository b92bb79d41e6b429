/*
 * Draws one running quota: its title and what is left in words, with a progress bar below. The
 * words come from `remain` and `unit`, the bar's fill from `percent`, so a change to one doesn't
 * move the other.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ProgressBar } from '@/ui/ProgressBar';
import { space } from '@/ui/theme';
import type { SupplyQuotaBar } from '../records/supplyQuota';
import { formatQuotaValue } from './formatQuotaValue';

/** What is left of a running quota, over a bar. */
export function QuotaRow({ bar, color }: { bar: SupplyQuotaBar; color: string }) {
  // Worded once for both the visible text and the bar's label: 1500.4 in "kcal" reads "1 500 ккал"
  // in each.
  const remainder = formatQuotaValue(bar.remain, bar.unit);
  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <AppText variant="meta" tone="muted" style={styles.title}>
          {bar.title}
        </AppText>
        <AppText variant="meta" tone="text">
          {remainder}
        </AppText>
      </View>
      <ProgressBar
        value={bar.percent}
        max={100}
        color={color}
        label={`${bar.title}: осталось ${remainder}`}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { gap: space.xs },
  words: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.sm },
  title: { flexShrink: 1 },
});
