import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ProgressBar } from '@/ui/ProgressBar';
import { radius, space } from '@/ui/theme';
import { quotaAccent } from './quotaAccent';

interface AmountRowProps {
  /** A bar's code or a metric's id: it gives the colour. */
  kind: string;
  title: string;
  /** What the amount is: "остаток" or "доступно". */
  caption: string;
  amount: string;
  value: number;
  max: number;
  /** Stands under the bar. */
  children?: ReactNode;
}

/** One kind of quota in full: how much of it there is, in words and as a bar. */
export function AmountRow({ kind, title, caption, amount, value, max, children }: AmountRowProps) {
  const color = quotaAccent(kind);
  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <View style={styles.title}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          <AppText variant="smallStrong" style={styles.shrinking}>
            {title}
          </AppText>
        </View>
        <AppText variant="small" tone="muted">
          {`${caption} `}
          <AppText variant="smallStrong" tone="text">
            {amount}
          </AppText>
        </AppText>
      </View>
      <ProgressBar value={value} max={max} color={color} label={`${title}: ${caption} ${amount}`} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { gap: space.xs },
  words: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  title: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: space.sm },
  shrinking: { flexShrink: 1 },
  dot: { width: 8, height: 8, borderRadius: radius.pill },
});
