import type { ReactNode } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import type { IconName } from './Icon';
import { IconRing } from './IconRing';
import { Overlay } from './Overlay';
import { lines, radius, space, surfaces } from './theme';
import { useInsets } from './useInsets';
import { usePresence } from './usePresence';

interface DialogProps {
  open: boolean;
  /** Another value for each question, where one takes the place of the last. */
  turn?: number;
  icon?: IconName;
  title: string;
  message?: string;
  children?: ReactNode;
  /** The buttons; they stay in sight while a long message scrolls. */
  footer: ReactNode;
  onClose: () => void;
}

/** For a question that needs a field or a busy button. Plain messages and choices go through `alerts.show`. */
export function Dialog({ open, turn, icon, title, message, children, footer, onClose }: DialogProps) {
  const insets = useInsets();
  const presence = usePresence(open);
  const scale = presence.progress.interpolate({ inputRange: [0, 1], outputRange: [0.96, 1] });

  return (
    <Overlay open={open} turn={turn} presence={presence} label={title} onClose={onClose}>
      <View style={[styles.place, { marginTop: insets.top, marginBottom: insets.bottom }]}>
        <Animated.View style={[styles.dialog, { opacity: presence.progress, transform: [{ scale }] }]}>
          <ScrollView
            tabIndex={0}
            keyboardShouldPersistTaps="handled"
            style={styles.scroller}
            contentContainerStyle={styles.content}
          >
            {icon && (
              <View style={styles.icon}>
                <IconRing name={icon} />
              </View>
            )}
            <View aria-live="polite" style={styles.words}>
              <AppText variant="heading" role="heading">
                {title}
              </AppText>
              {!!message && <AppText tone="soft">{message}</AppText>}
            </View>
            {children}
          </ScrollView>
          <View style={styles.footer}>{footer}</View>
        </Animated.View>
      </View>
    </Overlay>
  );
}

const PADDING = 20;

const styles = StyleSheet.create({
  place: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: space.xl,
    pointerEvents: 'box-none',
  },
  dialog: {
    flexShrink: 1,
    width: '100%',
    maxWidth: 420,
    backgroundColor: surfaces.raised,
    borderRadius: radius.hero,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  // For the ring that a browser draws around it when it has the focus.
  scroller: { borderTopLeftRadius: radius.hero - 1, borderTopRightRadius: radius.hero - 1 },
  content: { gap: space.lg, padding: PADDING, paddingBottom: space.xs },
  icon: { alignSelf: 'flex-start' },
  words: { gap: space.sm },
  footer: { gap: space.sm, padding: PADDING },
});
