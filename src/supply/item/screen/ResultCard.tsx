/*
 * Sums up the current choice in one card: level, flavour, total, pickup place, payment and
 * carrier. It is derived entirely from the state through choiceIn and the shared text helpers, so
 * the total comes from the same function as the one on the delivery cards.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { space } from '@/ui/theme';
import type { SupplyItemDetail } from '../../records/supplyItemDetail';
import { choiceIn, participationTotalTextForCarrier, type SupplyItemState } from '../itemView';
import { pickupPlaceLine } from '../pickupPlaceLine';

/** All that was chosen, and what it comes to. */
export function ResultCard({ state, detail }: { state: SupplyItemState; detail: SupplyItemDetail }) {
  const { tier, flavor, payment, carriers } = choiceIn(state);
  // Everything but 'ozon' reads as 5Post, so a further carrier would need a case of its own here.
  const carrier = state.carrier === 'ozon' ? 'Ozon' : '5Post';
  return (
    <Card variant="hero" title="Выбранный вариант">
      <AppText tone="soft" numberOfLines={1}>
        {detail.item.title}
      </AppText>
      <View style={styles.fields}>
        <Field name="Уровень" value={tier?.title} />
        <Field name="Вкус" value={flavor?.title} />
      </View>
      <View>
        <AppText variant="meta" tone="muted">
          Итоговый целевой взнос
        </AppText>
        <AppText variant="figure" tone="accent">
          {participationTotalTextForCarrier(state, state.carrier)}
        </AppText>
      </View>
      <View style={styles.lines}>
        <AppText variant="small" tone="soft" numberOfLines={2}>
          {pickupPlaceLine(carriers[state.carrier].point)}
        </AppText>
        <AppText variant="small" tone="muted">
          {`Оплата: ${payment?.title || '—'} · Перевозчик: ${carrier}`}
        </AppText>
      </View>
    </Card>
  );
}

/**
 * `||` turns an empty title into a dash just like a missing one, so the field keeps its line
 * before anything is chosen.
 */
const Field = ({ name, value }: { name: string; value?: string }) => (
  <View style={styles.field}>
    <AppText variant="meta" tone="muted">
      {name}
    </AppText>
    <AppText variant="bodyStrong">{value || '—'}</AppText>
  </View>
);

/**
 * At a basis of 40% two fields fit on one line and grow to fill it; a third would wrap.
 */
const styles = StyleSheet.create({
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: space.md },
  field: { flexGrow: 1, flexBasis: '40%' },
  lines: { gap: space.xxs },
});
