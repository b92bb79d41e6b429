/*
 * Fills the room a screen has left with a ringed icon, a title, an optional text and whatever
 * follows as children, all centred. The words sit in a live region of their own, so a screen
 * reader announces a change in them without reading out the buttons below.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Icon, type IconName } from './Icon';
import { lines, radius, space, surfaces } from './theme';

interface EmptyStateProps {
  icon: IconName;
  title: string;
  /**
   * An empty string counts as none, so no blank line is left under the title.
   */
  text?: string;
  /** An alert for a failure that needs the member. */
  role?: 'status' | 'alert';
  /** The button that leads on from here. */
  children?: ReactNode;
}

/**
 * Without a `role` the words are a mere status; the region stays polite even for an alert.
 */
export function EmptyState({ icon, title, text, role = 'status', children }: EmptyStateProps) {
  return (
    <View style={styles.state}>
      <View style={styles.ring}>
        <Icon name={icon} size={28} tone="accent" />
      </View>
      <View role={role} aria-live="polite" style={styles.words}>
        <AppText variant="subheading" centered>
          {title}
        </AppText>
        {!!text && (
          <AppText tone="muted" centered>
            {text}
          </AppText>
        )}
      </View>
      {children}
    </View>
  );
}

/**
 * `flexGrow` centres the block only where the parent has height to spare, as `List`'s growing
 * content has.
 */
const styles = StyleSheet.create({
  state: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space.lg,
    paddingVertical: space.xl,
  },
  ring: {
    padding: space.lg,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.selected,
  },
  words: { width: '100%', maxWidth: 340, gap: space.xs },
});
