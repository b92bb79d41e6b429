/*
 * Folds a product's nutrition, composition and description under one heading. Whether it is open
 * is the component's own state, and the content comes in ready from the caller. The heading
 * toggles it, and a press anywhere on the opened text closes it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { supplyNutritionRows, type SupplyProductDetails } from '../productDetails';

/** What the product is made of, closed at first. Give it a `key` that names the product. */
export function SupplyComposition({ details }: { details: SupplyProductDetails }) {
  // React keeps this value when only `details` change. Without a new key, a product shown after an
  // opened one would start out opened too.
  const [isOpen, setOpen] = useState(false);
  // Details is mounted only while open, so the nutrition rows aren't built for a closed block.
  return (
    <Appear style={styles.block}>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
        <Icon name="flask-outline" tone="accent" />
        <AppText variant="bodyStrong" tone="accent" style={styles.word}>
          Состав
        </AppText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="accent" />
      </Tappable>
      {isOpen && <Details details={details} onPress={() => setOpen(false)} />}
    </Appear>
  );
}

/**
 * The whole text is one press target. Its onPress only ever closes, which is enough because this
 * part exists only while the block is open.
 */
function Details({ details, onPress }: { details: SupplyProductDetails; onPress: () => void }) {
  // Nutrients normally stand in equal columns. Large text wouldn't fit there, so each gets a line
  // with its label and value at opposite ends.
  const largeText = useLargeText();
  return (
    // A label of its own would keep a screen reader from the text.
    <Tappable accessibilityHint="Скрыть состав" onPress={onPress} style={styles.details}>
      <AppText variant="smallStrong">КБЖУ на 100 г</AppText>
      <View style={!largeText && styles.columns}>
        {supplyNutritionRows(details).map(({ label, text }) => (
          <View key={label} style={largeText ? styles.line : styles.column}>
            <AppText variant="meta" tone="muted">
              {label}
            </AppText>
            <AppText variant="smallStrong">{text}</AppText>
          </View>
        ))}
      </View>
      <AppText variant="smallStrong">Состав</AppText>
      <AppText variant="small" tone="soft">
        {details.composition || 'Состав пока не указан.'}
      </AppText>
      <AppText variant="smallStrong">Описание</AppText>
      <AppText variant="small" tone="soft">
        {details.description || 'Описание пока не указано.'}
      </AppText>
      <AppText variant="meta" tone="muted">
        Нажмите на текст, чтобы свернуть
      </AppText>
    </Tappable>
  );
}

/**
 * `line` may wrap, so a value that doesn't fit beside its label moves below it instead of being
 * squeezed.
 */
const styles = StyleSheet.create({
  block: { borderRadius: radius.control, borderWidth: 1, borderColor: lines.soft },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.sm, paddingHorizontal: space.lg },
  word: { flex: 1 },
  details: {
    gap: space.sm,
    padding: space.lg,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  columns: { flexDirection: 'row' },
  column: { flex: 1 },
  line: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.sm },
});
