/*
 * Draws one product as a pressable row with its portions below and, when open, its details under
 * those. It keeps no state: the parent passes details for an open product and a false value
 * otherwise, and that one prop also turns the arrow and sets the expanded state. Presses and the
 * row's position are reported back, so the parent can open a row and scroll to it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { FoodIcon } from '@/ui/FoodIcon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { macroLine } from '../nutrients';
import { Spread } from '../pieces';
import { fmt } from './amounts';
import { Chevron } from './Chevron';
import type { Product } from './mealItems';
import { portionTexts } from './portions';

interface ProductRowProps {
  product: Product;
  /**
   * Used only for the portion texts, where the family's raw amount comes from.
   */
  familySize: number;
  /** Of an open product. */
  details: ReactNode;
  onPress: () => void;
  /**
   * Gets the row's top edge relative to its parent, not to the screen. It is called again whenever
   * the layout changes, for instance when a row above opens.
   */
  onPlaced: (y: number) => void;
}

export function ProductRow({ product, familySize, details, onPress, onPlaced }: ProductRowProps) {
  const largeText = useLargeText();
  const { name, macros, weighingNote } = product;
  // Any of the three may be empty; each place below leaves out what it lacks.
  const { ready, raw, family } = portionTexts(product.item, familySize);
  const kcal = `${fmt(macros.kcal)} ккал`;
  // The ready portion appears here and in the row above. If all three texts are empty, the whole
  // block goes, so no blank box is left.
  const facts = [
    { label: 'Моя порция готового', text: ready },
    { label: 'Моя порция сырого', text: raw },
    { label: 'На семью сырого', text: family },
  ].filter(({ text }) => text);

  // The spoken label drops empty parts before joining, so a product without a weighing note reads
  // as name, portion, energy, macros with no doubled comma. Energy of 0 stays in, as it is already
  // text by then. The facts and details lie outside the pressable part, so touching them doesn't
  // close the row.
  return (
    <View style={styles.product} onLayout={({ nativeEvent }) => onPlaced(nativeEvent.layout.y)}>
      <Tappable
        aria-label={[name, ready, weighingNote, kcal, macroLine(macros, fmt)].filter(Boolean).join(', ')}
        aria-expanded={!!details}
        style={styles.row}
        onPress={onPress}
      >
        {!largeText && <FoodIcon name={name} />}
        <View style={styles.words}>
          <AppText variant="bodyStrong" numberOfLines={2}>
            {name}
          </AppText>
          <Spread>
            {!!ready && <FigureLine>{`готовое: ${ready}`}</FigureLine>}
            <AppText variant="smallStrong" tone="accent">
              {kcal}
            </AppText>
          </Spread>
          {!!weighingNote && (
            <AppText variant="meta" tone="muted">
              {weighingNote}
            </AppText>
          )}
          <FigureLine variant="meta">{macroLine(macros, fmt)}</FigureLine>
        </View>
        <Chevron open={!!details} />
      </Tappable>
      {facts.length > 0 && (
        <View style={styles.facts}>
          {facts.map(({ label, text }) => (
            <Spread key={label}>
              <AppText variant="meta" tone="muted">
                {label}
              </AppText>
              <AppText variant="small" style={!largeText && styles.value}>
                {text}
              </AppText>
            </Spread>
          ))}
        </View>
      )}
      {details}
    </View>
  );
}

/**
 * value fills the rest of its line and aligns right, so the amounts form a column. Large text goes
 * without it, and the amount then follows its label.
 */
const styles = StyleSheet.create({
  product: { gap: space.md, paddingTop: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  words: { flex: 1, gap: space.xxs },
  value: { flexGrow: 1, textAlign: 'right' },
  facts: {
    gap: space.xs,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
});
