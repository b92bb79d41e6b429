import { Children, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** Equal columns, stacked with large text. They end in one line, so fields stay level however their labels wrap. */
export function Columns({ children, alignTop }: { children: ReactNode; alignTop?: boolean }) {
  const largeText = useLargeText();
  return (
    <View style={[styles.fields, !largeText && styles.row, !largeText && !alignTop && styles.level]}>
      {Children.map(
        children,
        (field) => isValidElement(field) && <View style={!largeText && styles.cell}>{field}</View>,
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fields: { gap: space.sm },
  row: { flexDirection: 'row' },
  level: { alignItems: 'flex-end' },
  cell: { flex: 1 },
});
