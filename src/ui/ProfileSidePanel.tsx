import { useIsFocused } from 'expo-router';
import { BottomTabBarHeightContext } from 'expo-router/js-tabs';
import { type ReactNode, type Ref, use, useEffect, useRef } from 'react';
import { Animated, Pressable, type ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';
import { Body, type BodyProps } from './Body';
import { BodyScannerVisibility } from './bodyMap/useBodyScanner';
import { DOUBLE_TAP_MS } from './motion';
import { moveFocus } from './moveFocus';
import { Overlay } from './Overlay';
import { OverlayHeader } from './OverlayHeader';
import { BACKDROP, lines, space, surfaces } from './theme';
import { useBackButton } from './useBackButton';
import { useInsets } from './useInsets';
import { useLasting } from './useLasting';
import { usePresence } from './usePresence';

const PROFILE_EYEBROW = 'ПРОФИЛЬ';
const STRIP_WIDTH = 9;
const MAX_WIDTH = 640;

interface ProfileSidePanelProps extends BodyProps {
  open: boolean;
  title: string;
  eyebrow?: string;
  /**
   * The content keeps its state between openings. A window of its own can't do that, so the panel then
   * covers only its parent: put it after the `Screen`, and wrap that in `BehindPanel`.
   */
  keepMounted?: boolean;
  scrollRef?: Ref<ScrollView>;
  onClose: () => void;
  /** Called each time the panel has slid all the way out. */
  onClosed?: () => void;
}

/**
 * Slides in from the right. Like a sheet, it only asks to close. It is away while its screen is out of view,
 * and comes back with it.
 */
export function ProfileSidePanel({
  open: wanted,
  title,
  eyebrow = PROFILE_EYEBROW,
  keepMounted,
  onClose,
  onClosed,
  ...body
}: ProfileSidePanelProps) {
  const focused = useIsFocused();
  const open = wanted && focused;
  const presence = usePresence(open, onClosed);
  const insets = useInsets();
  const aboveTabBar = use(BottomTabBarHeightContext) !== undefined;
  const bottomInset = keepMounted && aboveTabBar ? 0 : insets.bottom;
  const width = Math.min(useWindowDimensions().width - STRIP_WIDTH, MAX_WIDTH);
  const slide = presence.progress.interpolate({ inputRange: [0, 1], outputRange: [width, 0] });
  const askToClose = () => open && onClose();
  // Also on the way out: the second press of a double press would otherwise leave the screen.
  useBackButton(focused && presence.present, askToClose);

  const panel = (
    <Animated.View
      style={[
        styles.panel,
        { width, paddingTop: Math.max(insets.top, space.md), transform: [{ translateX: slide }] },
      ]}
    >
      <OverlayHeader
        title={title}
        eyebrow={eyebrow}
        closeLabel={eyebrow === PROFILE_EYEBROW ? 'Вернуться к профилю' : 'Закрыть панель'}
        closeRef={keepMounted && open ? moveFocus : undefined}
        onClose={onClose}
      />
      <Body bottomInset={bottomInset} {...body} />
    </Animated.View>
  );

  return (
    <BodyScannerVisibility value={open}>
      {keepMounted ? (
        <Layer open={open} presence={presence} label={title} bottomInset={bottomInset} onClose={askToClose}>
          {panel}
        </Layer>
      ) : (
        // A window would lie over whichever screen has come into view.
        focused && (
          <Overlay open={open} presence={presence} label={title} onClose={onClose}>
            {panel}
          </Overlay>
        )
      )}
    </BodyScannerVisibility>
  );
}

interface LayerProps {
  open: boolean;
  presence: ReturnType<typeof usePresence>;
  label: string;
  bottomInset: number;
  onClose: () => void;
  children: ReactNode;
}

function Layer({ open, presence, label, bottomInset, onClose, children }: LayerProps) {
  const isSettled = useLasting(open, DOUBLE_TAP_MS);
  return (
    <View
      role="dialog"
      aria-label={label}
      aria-modal={open}
      aria-hidden={!open}
      style={[styles.layer, !presence.present && styles.away]}
    >
      <Animated.View aria-hidden style={[styles.backdrop, { opacity: presence.progress }]}>
        <Pressable testID="backdrop" tabIndex={-1} onPress={onClose} style={styles.fill} />
      </Animated.View>
      <AboveKeyboard bottomInset={bottomInset} style={styles.passTouches}>
        {children}
      </AboveKeyboard>
      {/* Catches the second tap of a double tap on the button that has opened or closed the panel. */}
      {!isSettled && <View style={StyleSheet.absoluteFill} />}
    </View>
  );
}

/** What a `keepMounted` panel covers: out of reach of screen reader and keyboard, and without motion. */
export function BehindPanel({ covered, children }: { covered: boolean; children: ReactNode }) {
  const opener = useRef<View>(null);
  useEffect(() => {
    if (!covered) moveFocus(opener.current);
  }, [covered]);
  // Only a browser knows `inert`, so React Native's types lack it.
  const unreachable = { 'aria-hidden': covered, inert: covered };
  return (
    <View
      collapsable={false}
      onFocus={({ target }) => (opener.current = target as View)}
      style={styles.fill}
      {...unreachable}
    >
      <BodyScannerVisibility value={!covered}>{children}</BodyScannerVisibility>
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    flex: 1,
    alignSelf: 'flex-end',
    overflow: 'hidden',
    backgroundColor: surfaces.raised,
    borderTopLeftRadius: 28,
    borderBottomLeftRadius: 28,
    boxShadow: `-1px 0 0 ${lines.accent}`,
  },
  layer: { ...StyleSheet.absoluteFill, zIndex: 10, overflow: 'hidden' },
  away: { display: 'none' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: BACKDROP },
  passTouches: { pointerEvents: 'box-none' },
  fill: { flex: 1 },
});
