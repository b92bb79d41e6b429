import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { radius, space, surfaces } from '@/ui/theme';
import { fmt } from '../values/foodValues';
import { MacroFigures } from './MacroFigures';

function overText({ kcal, protein, fat, carbs }: Macros): string {
  const parts = [
    kcal > 0 && `+${fmt(kcal)} ккал`,
    protein > 0 && `Б +${fmt(protein)}г`,
    fat > 0 && `Ж +${fmt(fat)}г`,
    carbs > 0 && `У +${fmt(carbs)}г`,
  ];
  return parts.filter(Boolean).join(' ');
}

interface RemainingCardProps {
  remaining: Macros;
  over: Macros;
  /** It is not known yet what has been eaten. */
  isEstimate: boolean;
}

export function RemainingCard({ remaining, over, isEstimate }: RemainingCardProps) {
  const excess = overText(over);
  return (
    <View style={styles.card}>
      <AppText variant="meta" tone="muted">
        Остаётся на день:
      </AppText>
      <View style={styles.figures}>
        <AppText variant="bodyStrong">{`${isEstimate ? '≈ ' : ''}${fmt(remaining.kcal)} ккал`}</AppText>
        <MacroFigures macros={remaining} unit="г" variant="smallStrong" />
      </View>
      {!!excess && <AppText variant="small" tone="danger">{`Перебор: ${excess}`}</AppText>}
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    paddingHorizontal: space.md,
    paddingVertical: 6,
    borderRadius: radius.row,
    backgroundColor: surfaces.control,
  },
  figures: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
});
