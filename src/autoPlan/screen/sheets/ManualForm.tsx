import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { FigureLine } from '@/ui/FigureLine';
import { NumberField } from '@/ui/NumberField';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { AutoPlanDraftItem } from '../../draft/draftItem';
import type { ManualFields } from '../../draft/newItems';
import type { EditorActions } from '../../state/editorState';
import { macroLine } from '../itemTexts';

const NUMBER_FIELDS = [
  { field: 'grams', caption: 'Граммы' },
  { field: 'kcal', caption: 'Ккал / 100 г' },
  { field: 'protein', caption: 'Б / 100 г' },
  { field: 'fat', caption: 'Ж / 100 г' },
  { field: 'carbs', caption: 'У / 100 г' },
] as const;

interface ManualFormProps {
  fields: ManualFields;
  preview: AutoPlanDraftItem | null;
  onChange: EditorActions['setManualField'];
}

export function ManualForm({ fields, preview, onChange }: ManualFormProps) {
  const largeText = useLargeText();
  return (
    <Body bottomInset={0}>
      <TextField
        label="Название продукта"
        labelInside
        placeholder="Название продукта"
        value={fields.name}
        onChangeText={(text) => onChange('name', text)}
      />
      <View style={styles.grid}>
        {NUMBER_FIELDS.map(({ field, caption }) => (
          <View key={field} style={[styles.cell, largeText && styles.wideCell]}>
            {/* Takes over from the placeholder, or five filled fields could not be told apart. */}
            <AppText aria-hidden variant="meta" tone="muted" style={!fields[field] && styles.unseen}>
              {caption}
            </AppText>
            <NumberField
              label={caption}
              labelInside
              placeholder={caption}
              value={fields[field]}
              onChangeText={(text) => onChange(field, text)}
            />
          </View>
        ))}
      </View>
      {preview && <FigureLine tone="accent">{`Добавится: ${macroLine(preview)}`}</FigureLine>}
    </Body>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: space.xs, marginHorizontal: -space.xs },
  cell: { width: '33.3%', gap: space.xxs, paddingHorizontal: space.xs },
  wideCell: { width: '100%' },
  unseen: { opacity: 0 },
});
