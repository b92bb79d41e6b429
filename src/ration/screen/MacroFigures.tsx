import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText, type TextVariant } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { fmt } from '../values/foodValues';

const LETTERS = [
  ['protein', 'Б'],
  ['fat', 'Ж'],
  ['carbs', 'У'],
] as const;

/** Protein, fat and carbohydrates, each in its colour. */
export function MacroFigures({
  macros,
  unit = '',
  variant,
}: {
  macros: Macros;
  unit?: string;
  variant: TextVariant;
}) {
  return (
    <View style={styles.figures}>
      {LETTERS.map(([name, letter]) => (
        <AppText key={name} variant={variant} color={vmPremiumTheme.nutrient[name]}>
          {`${letter} ${fmt(macros[name])} ${unit}`.trim()}
        </AppText>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm, maxWidth: '100%' },
});
