import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ProgressBar } from '@/ui/ProgressBar';
import { space } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { purchaseCounts } from './listLines';

type SummaryCardProps = ReturnType<typeof purchaseCounts> & { children: ReactNode };

export function SummaryCard({ purchased, total, remaining, children }: SummaryCardProps) {
  return (
    <VmPremiumPanel variant="hero" contentStyle={styles.card}>
      <View style={styles.figures}>
        <View accessible style={[styles.figure, styles.remaining]}>
          <AppText variant="eyebrow" tone="accentSoft">
            Осталось купить
          </AppText>
          <AppText variant="display">{remaining}</AppText>
        </View>
        <View accessible style={[styles.figure, styles.bought]}>
          <AppText variant="eyebrow" tone="muted">
            Куплено
          </AppText>
          <AppText variant="heading" tone="accent" style={styles.count}>
            {purchased}
            <AppText tone="muted"> / {total || '—'}</AppText>
          </AppText>
        </View>
      </View>
      <ProgressBar value={purchased} max={total} label={`Куплено: ${purchased} из ${total}`} />
      {children}
    </VmPremiumPanel>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.xs, paddingHorizontal: space.lg, paddingTop: space.lg, paddingBottom: space.xs },
  figures: { flexDirection: 'row', gap: space.sm },
  figure: { justifyContent: 'space-between' },
  remaining: { flex: 1 },
  bought: { alignItems: 'flex-end' },
  count: { marginBottom: 3, fontVariant: ['tabular-nums'] },
});
