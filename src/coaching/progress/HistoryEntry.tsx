import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, radius, space, surfaces } from '@/ui/theme';

export function HistoryEntry({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.entry}>
      <AppText variant="bodyStrong">{title}</AppText>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  entry: {
    gap: space.xs,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
