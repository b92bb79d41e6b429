import type { ReactNode } from 'react';
import { Button, type ButtonProps, ScrollView, StyleSheet } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';
import { AppText, type AppTextProps } from './AppText';
import { space, surfaces } from './theme';
import { useInsets } from './useInsets';

export const INK = '#1b1b1b';
export const FAINT_INK = '#5c5c5c';

/** White, with the system's own buttons: for pages that are tools and no part of the app's look. */
export function PlainPage({ children }: { children: ReactNode }) {
  const { top, bottom } = useInsets();
  return (
    <AboveKeyboard bottomInset={bottom} style={[styles.frame, { paddingTop: top }]}>
      <ScrollView
        tabIndex={0}
        keyboardShouldPersistTaps="handled"
        style={styles.page}
        contentContainerStyle={[styles.content, { paddingBottom: bottom + space.xl }]}
      >
        {children}
      </ScrollView>
    </AboveKeyboard>
  );
}

export const PlainText = (props: AppTextProps) => <AppText color={INK} {...props} />;

/** In a blue on which the white label can be read; the system's own is too light. */
export const PlainButton = (props: ButtonProps) => <Button color="#0b57d0" {...props} />;

const styles = StyleSheet.create({
  // The clock and the battery are drawn in white.
  frame: { backgroundColor: surfaces.screen },
  page: { backgroundColor: '#fff' },
  content: { flexGrow: 1, gap: space.md, padding: space.lg },
});
