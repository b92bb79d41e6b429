/*
 * Shows a label with its value as one accessible element, stacked when large text is on and in a
 * wrapping row otherwise.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** A label and its value, side by side while both fit. */
export function InfoRow({ label, value }: { label: string; value: string }) {
  const largeText = useLargeText();
  // An empty value is drawn as a muted dash, so the row keeps its shape.
  return (
    <View accessible style={!largeText && styles.row}>
      <AppText variant="small" tone="muted">
        {label}
      </AppText>
      <AppText variant="smallStrong" tone={value ? 'text' : 'muted'}>
        {value || '—'}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.lg },
});
