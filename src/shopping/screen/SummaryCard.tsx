import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { ProgressBar } from '@/ui/ProgressBar';
import { space } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { ShoppingList } from '../list/createShoppingList';
import { purchaseCounts } from './listLines';
import { usePicked } from '../usePicked';

export function SummaryCard({ list }: { list: ShoppingList }) {
  return (
    <VmPremiumPanel variant="hero" contentStyle={styles.card}>
      <Counts list={list} />
    </VmPremiumPanel>
  );
}

function Counts({ list }: { list: ShoppingList }) {
  const counts = usePicked(list, () => list.get().list && purchaseCounts(list.get().list));
  return (
    <>
      <View style={styles.figures}>
        <View accessible style={[styles.figure, styles.remaining]}>
          <AppText variant="eyebrow" tone="accentSoft">
            Осталось купить
          </AppText>
          <AppText variant="title">{counts?.remaining ?? '—'}</AppText>
        </View>
        <View accessible style={[styles.figure, styles.bought]}>
          <AppText variant="eyebrow" tone="muted">
            Куплено
          </AppText>
          <AppText variant="heading" tone="accent" style={styles.count}>
            {counts?.purchased ?? '—'}
            <AppText tone="muted"> / {counts?.total || '—'}</AppText>
          </AppText>
        </View>
      </View>
      <ProgressBar
        value={counts?.purchased ?? 0}
        max={counts?.total ?? 0}
        label={`Куплено: ${counts ? `${counts.purchased} из ${counts.total}` : 'пока неизвестно'}`}
      />
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.xxs, paddingHorizontal: space.lg, paddingVertical: space.md },
  figures: { flexDirection: 'row', gap: space.sm },
  figure: { justifyContent: 'space-between' },
  remaining: { flex: 1 },
  bought: { alignItems: 'flex-end' },
  count: { marginBottom: space.xxs, fontVariant: ['tabular-nums'] },
});
