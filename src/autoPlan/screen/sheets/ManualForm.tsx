/*
 * Collects a product's name, weight and values per 100 g by hand. Every keystroke goes to the
 * caller, which owns the texts and returns a preview item or null. The preview is shown as the
 * line of what will be added, and its presence also decides whether finishing the fields adds the
 * product.
 */
import { StyleSheet, View } from 'react-native';
import { Body } from '@/ui/Body';
import { FigureLine } from '@/ui/FigureLine';
import { NumberField } from '@/ui/NumberField';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import type { AutoPlanDraftItem } from '../../draft/draftItem';
import type { ManualFields } from '../../draft/newItems';
import type { EditorActions } from '../../state/editorState';
import { macroLine } from '../itemTexts';

/**
 * The order here is both the order on screen and the order of the field chain. Each name is also
 * the key of its text in the manual fields, and perLine is how many such cells share a row at
 * normal text size.
 */
const NUMBER_FIELDS = [
  { name: 'grams', label: 'Граммы', perLine: 2 },
  { name: 'kcal', label: 'Ккал / 100 г', perLine: 2 },
  { name: 'protein', label: 'Б / 100 г', perLine: 3 },
  { name: 'fat', label: 'Ж / 100 г', perLine: 3 },
  { name: 'carbs', label: 'У / 100 г', perLine: 3 },
] as const;

interface ManualFormProps {
  fields: ManualFields;
  preview: AutoPlanDraftItem | null;
  onChange: EditorActions['setManualField'];
  onAdd: () => void;
}

export function ManualForm({ fields, preview, onChange, onAdd }: ManualFormProps) {
  const largeText = useLargeText();
  // The name comes first, then the numbers. The closing callback adds the product only if there is
  // a preview, so unfinished input is not submitted.
  const field = useFieldChain(['name', ...NUMBER_FIELDS.map(({ name }) => name)], () => preview && onAdd());
  return (
    <Body bottomInset={0}>
      <TextField
        label="Название продукта"
        labelInside
        autoFocus
        {...field('name')}
        value={fields.name}
        onChangeText={(text) => onChange('name', text)}
      />
      <View style={styles.grid}>
        {NUMBER_FIELDS.map(({ name, label, perLine }) => (
          <NumberField
            key={name}
            label={label}
            labelInside
            {...field(name)}
            value={fields[name]}
            onChangeText={(text) => onChange(name, text)}
            style={[styles.cell, { width: `${Math.floor(100 / (largeText ? 1 : perLine))}%` }]}
          />
        ))}
      </View>
      {preview && <FigureLine tone="accent">{`Добавится: ${macroLine(preview)}`}</FigureLine>}
    </Body>
  );
}

/**
 * Widths are rounded down, so three cells take 33% each and flexGrow shares out the remaining 1%.
 * Each cell's side padding makes the gaps between columns, and the grid's negative margin cancels
 * it at the outer edges. With large text a cell takes the full 100%.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.md, marginHorizontal: -space.xs },
  cell: { flexGrow: 1, paddingHorizontal: space.xs },
});
