import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';

interface SheetFooterProps {
  label: string;
  isReady: boolean;
  saving: boolean;
  onApply: () => void;
  onCancel: () => void;
}

/** Tighter than a `ButtonRow`: a second line of buttons above the keyboard would leave no room for what was found. */
export function SheetFooter({ label, isReady, saving, onApply, onCancel }: SheetFooterProps) {
  return (
    <View style={styles.row}>
      <Button variant="secondary" label="Отмена" onPress={onCancel} style={styles.button} />
      <Button label={label} disabled={!isReady} busy={saving} onPress={onApply} style={styles.button} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  button: { flexGrow: 1, paddingHorizontal: space.sm },
});
