import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { type Girth, GIRTH_KEYS, GIRTHS } from './bodyInputState';

interface BodyMeasurementFieldsProps {
  values: Record<Girth, string>;
  editable: (key: Girth) => boolean;
  onChange: (key: Girth, text: string) => void;
  onGuide: () => void;
  /** The keyboard's "done" on the last field. */
  onDone: () => void;
}

export function BodyMeasurementFields({
  values,
  editable,
  onChange,
  onGuide,
  onDone,
}: BodyMeasurementFieldsProps) {
  const field = useFieldChain(GIRTH_KEYS.filter(editable), onDone);
  const largeText = useLargeText();
  return (
    <View style={styles.rows}>
      {GIRTHS.map(({ key, label }, at) => (
        <View key={key} style={!largeText && styles.row}>
          <View style={styles.label}>
            <AppText aria-hidden variant="meta" tone="accentSoft">
              {`0${at + 1}`}
            </AppText>
            <AppText aria-hidden variant="bodyStrong">
              {label}
            </AppText>
            {!editable(key) && <Icon name="lock-outline" size={16} tone="muted" />}
          </View>
          <TextField
            label={`Обхват ${label.toLowerCase()}, сантиметры`}
            labelHidden
            placeholder="—"
            unit="см"
            inputMode="decimal"
            autoCorrect={false}
            autoCapitalize="none"
            selectTextOnFocus
            value={values[key]}
            onChangeText={(text) => onChange(key, text)}
            style={!largeText && styles.field}
            {...(editable(key) ? field(key) : { readOnly: true })}
          />
        </View>
      ))}
      <ListRow icon="human-male-height" title="Как правильно измерить" onPress={onGuide} />
    </View>
  );
}

const styles = StyleSheet.create({
  rows: { gap: space.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  label: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: space.sm },
  field: { width: 168 },
});
