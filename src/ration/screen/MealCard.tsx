import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Notice } from '@/ui/Notice';
import { lines, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { RationActions } from '../builder/createRationBuilder';
import type { RationMeal } from '../builder/rationState';
import { fmt, sumItems } from '../values/foodValues';
import { MacroFigures } from './MacroFigures';
import { ConfirmButton } from './MealActions';
import { RationItemRow } from './RationItemRow';

interface MealCardProps {
  meal: RationMeal;
  /** False while it is unknown what the day holds. */
  isKnown: boolean;
  loading: boolean;
  busy: boolean;
  isConfirming: boolean;
  actions: RationActions;
}

export function MealCard({ meal, isKnown, loading, busy, isConfirming, actions }: MealCardProps) {
  const largeText = useLargeText();
  if (!isKnown && loading) return <Notice kind="busy" text="Загружаю рацион…" />;

  const { title, items } = meal;
  const totals = sumItems(items);
  const contents = items.length > 0 ? `${items.length} поз. · ${fmt(totals.kcal)} ккал` : 'Пока пусто';
  return (
    <VmPremiumPanel>
      <View style={styles.head}>
        <View>
          <AppText variant="bodyStrong" role="heading" aria-level={3}>
            {title}
          </AppText>
          <AppText variant="meta" tone="muted">
            {isKnown ? contents : '—'}
          </AppText>
        </View>
        <Button
          compact
          variant="quiet"
          label="Подробнее"
          onPress={() => actions.openMealDetail()}
          style={[styles.more, largeText && styles.underTitle]}
        />
      </View>
      {items.length > 0 && (
        <>
          <View role="list" aria-label="Состав приёма">
            {/* By place: a changed amount comes back under a new id, and its row must keep the focus. */}
            {items.map((item, index) => (
              <RationItemRow key={index} item={item} index={index} busy={busy} actions={actions} />
            ))}
          </View>
          <View style={styles.total}>
            <AppText variant="small" tone="muted">
              {`Итого за ${title.toLowerCase()}: `}
              <AppText variant="smallStrong" tone="accent">{`${fmt(totals.kcal)}\u00a0ккал`}</AppText>
            </AppText>
            <MacroFigures macros={totals} unit="г" variant="smallStrong" />
          </View>
        </>
      )}
      {largeText && (
        <View style={styles.confirm}>
          <ConfirmButton
            meal={meal}
            busy={busy}
            isConfirming={isConfirming}
            onPress={actions.confirmRationMeal}
          />
        </View>
      )}
    </VmPremiumPanel>
  );
}

const spread = {
  flexDirection: 'row',
  flexWrap: 'wrap',
  alignItems: 'center',
  justifyContent: 'space-between',
} as const;

const styles = StyleSheet.create({
  head: { ...spread, paddingLeft: space.md, paddingVertical: space.xxs },
  underTitle: { marginLeft: -space.md },
  more: { paddingHorizontal: space.md },
  total: { ...spread, columnGap: space.md, padding: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
  confirm: { padding: space.md },
});
