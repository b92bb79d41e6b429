import type { ComponentProps, ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Chips } from '@/ui/Chips';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** Chips in one line that scrolls sideways. With large text, when it would show but one of them, they wrap. */
export function FilterChips<Value extends string>({
  children,
  ...chips
}: ComponentProps<typeof Chips<Value>> & { children?: ReactNode }) {
  const line = (
    <>
      <Chips {...chips} />
      {children}
    </>
  );
  if (useLargeText()) return <View>{line}</View>;
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={styles.edgeToEdge}
      contentContainerStyle={styles.line}
    >
      {line}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  edgeToEdge: { marginHorizontal: -space.lg },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs, paddingHorizontal: space.lg },
});
