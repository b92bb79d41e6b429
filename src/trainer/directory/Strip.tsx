import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** Small buttons in one line, which runs on past the screen's edge. With large text they stand in rows. */
export function Strip({ children }: { children: ReactNode }) {
  if (useLargeText()) return <View style={styles.rows}>{children}</View>;
  return (
    <ScrollView
      horizontal
      tabIndex={0}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.strip}
      contentContainerStyle={styles.line}
    >
      {children}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  rows: { gap: space.sm },
  strip: { flexGrow: 0, marginHorizontal: -space.lg },
  line: { gap: space.sm, paddingHorizontal: space.lg },
});
