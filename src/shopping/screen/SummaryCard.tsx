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
        <View accessible style={styles.figure}>
          <AppText variant="eyebrow" tone="accentSoft">
            Осталось купить
          </AppText>
          <AppText variant="display">{remaining}</AppText>
        </View>
        <View accessible style={[styles.figure, styles.bought]}>
          <AppText variant="eyebrow" tone="muted">
            Куплено
          </AppText>
          <AppText variant="figure" tone="accent" style={styles.count}>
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
  figures: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.lg },
  figure: { maxWidth: '100%', justifyContent: 'space-between' },
  bought: { marginLeft: 'auto', alignItems: 'flex-end' },
  count: { marginBottom: 3 },
});
