import { createContext, type ReactNode, use, useState } from 'react';
import { Animated, Modal, Platform, Pressable, StyleSheet, View } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';
import { DOUBLE_TAP_MS } from './motion';
import { BACKDROP } from './theme';
import { createWindowBack, useBackButton, WindowBack } from './useBackButton';
import { useInsets } from './useInsets';
import { useIsCovered } from './useIsCovered';
import { useIsInView } from './useIsInView';
import { useLasting } from './useLasting';
import type { usePresence } from './usePresence';

/** True for content that is kept but out of sight. A window of its own would still lie over what is shown instead. */
export const IsPutAway = createContext(false);

interface OverlayProps {
  open: boolean;
  /** Changes when something else comes up in the place of what was shown. */
  turn?: number;
  presence: ReturnType<typeof usePresence>;
  label: string;
  inertBackdrop?: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** What sheets, side panels and dialogs share: a window of their own, which takes the focus and gives it back. */
export function Overlay({ open, turn, presence, label, inertBackdrop, onClose, children }: OverlayProps) {
  const insets = useInsets();
  // An owner forgets what it showed the moment it closes; the way out still needs something to draw.
  const [shown, setShown] = useState({ children, label });
  if (open && shown.children !== children) setShown({ children, label });
  // A late answer may open it after the member has left its screen. It then waits there instead of lying over the next.
  const isAway = !useIsInView() && open;
  useBackButton(open && !isAway, onClose);
  const [windowBack] = useState(createWindowBack);
  const isShown = presence.present && !isAway && !use(IsPutAway);
  const isCovered = useIsCovered(isShown);
  const isSettled = useLasting(open, DOUBLE_TAP_MS, turn);
  if (!isShown) return null;

  const askToClose = () => open && onClose();
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={shown.label}
      // In a browser a covered window loses its role, yet stays within a screen reader's reach.
      aria-hidden={isCovered}
      // Android gives the back button to the window alone; a browser would report Escape a second time here.
      onRequestClose={Platform.OS === 'web' ? undefined : () => windowBack.press() || askToClose()}
    >
      <AboveKeyboard bottomInset={insets.bottom}>
        <View style={styles.content}>
          <WindowBack value={windowBack}>{shown.children}</WindowBack>
        </View>
        <Animated.View aria-hidden style={[styles.backdrop, { opacity: presence.progress }]}>
          <Pressable
            testID="backdrop"
            tabIndex={-1}
            onPress={inertBackdrop || !isSettled ? undefined : onClose}
            style={styles.fill}
          />
        </Animated.View>
        {/* The second tap of a double tap on the button that has opened or closed the overlay is for nothing in it. */}
        {!isSettled && <View style={styles.shield} />}
      </AboveKeyboard>
    </Modal>
  );
}

const styles = StyleSheet.create({
  // First in order, so that the focus lands in it and not on the backdrop.
  content: { flex: 1, zIndex: 1, pointerEvents: 'box-none' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: BACKDROP },
  fill: { flex: 1 },
  shield: { ...StyleSheet.absoluteFill, zIndex: 2 },
});
