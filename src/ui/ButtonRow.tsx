import { Children, isValidElement, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { space } from './theme';
import { useLargeText } from './useLargeText';

/** Two buttons side by side while their labels fit, else one under the other. Cancel comes first. */
export function ButtonRow({ children }: { children: ReactNode }) {
  const largeText = useLargeText();
  return (
    <View style={styles.row}>
      {Children.map(
        children,
        (button) =>
          isValidElement(button) && <View style={[styles.cell, !largeText && styles.even]}>{button}</View>,
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  cell: { flexGrow: 1, maxWidth: '100%' },
  even: { minWidth: '46%' },
});
