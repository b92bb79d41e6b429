/*
 * Shows the menu as a sheet that rises over a dimmed backdrop, above the tab bar. The parent owns
 * the open state; this component animates the change and reports a choice or a wish to close.
 * While merely expected it is mounted but not displayed, and once closed it takes no more touches
 * while it fades out.
 */
import { Animated, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Grip } from '@/ui/Grip';
import { moveFocus } from '@/ui/moveFocus';
import { OverlayHeader } from '@/ui/OverlayHeader';
import { lines, radius, space, surfaces, withOpacity } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { useLatest } from '@/ui/useLatest';
import { usePresence } from '@/ui/usePresence';
import { useShortScreen } from '@/ui/useShortScreen';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { type MemberMenuAction, openMenuAction } from './menuActions';
import { MenuEntries } from './MenuEntries';

const MAX_SHARE_OF_WINDOW = 0.8;

interface QuickMenuProps {
  open: boolean;
  /** A finger is on the menu's button: the menu is built unseen, and is ready when the finger lifts. */
  expected: boolean;
  /** The height of the tab bar, which stays uncovered and usable; hence no modal `Sheet`. */
  bottom: number;
  /** Called just before the chosen entry is opened. */
  onChoose: () => void;
  onClose: () => void;
}

export function QuickMenu({ open, expected, bottom, onChoose, onClose }: QuickMenuProps) {
  const insets = useInsets();
  // In a window 800 high the sheet may take 640. On a short screen the limit is the whole window,
  // and `flexShrink` fits the sheet into the room between the top inset and the tab bar.
  const maxHeight = useWindowDimensions().height * (useShortScreen() ? 1 : MAX_SHARE_OF_WINDOW);
  const { present, progress } = usePresence(open);
  // The order matters: the parent's `onChoose` may reset the navigation to a state it took
  // earlier, and a reset after the push would throw the new page away.
  const choose = useLatest((action: MemberMenuAction) => {
    onChoose();
    openMenuAction(action);
  });
  // This return has to stay below the hooks, which must run in every render.
  if (!present && !expected) return null;

  // At progress 0 the sheet sits `space.xxl` below its place, at 0.5 half as far, and at 1 it has
  // arrived.
  const rise = progress.interpolate({ inputRange: [0, 1], outputRange: [space.xxl, 0] });
  return (
    <View
      style={[
        styles.place,
        { bottom, paddingTop: insets.top + space.sm },
        !open && styles.leaving,
        !present && styles.unseen,
      ]}
    >
      <Animated.View aria-hidden style={[styles.backdrop, { opacity: progress }]}>
        <Pressable testID="menu-backdrop" tabIndex={-1} onPress={onClose} style={styles.fill} />
      </Animated.View>
      <Animated.View
        role="dialog"
        aria-label="Меню"
        style={[styles.sheet, { maxHeight, opacity: progress, transform: [{ translateY: rise }] }]}
      >
        <Grip />
        <OverlayHeader
          eyebrow="БЫСТРЫЙ ДОСТУП"
          title="Меню"
          closeLabel="Закрыть меню"
          closeRef={open ? moveFocus : undefined}
          onClose={onClose}
        />
        <MenuEntries onChoose={choose} />
      </Animated.View>
    </View>
  );
}

/**
 * `overflow` on `place` clips the sheet at the upper edge of the tab bar while it is still low.
 */
const styles = StyleSheet.create({
  place: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'flex-end',
    paddingHorizontal: 14,
    paddingBottom: 10,
    overflow: 'hidden',
  },
  unseen: { display: 'none' },
  leaving: { pointerEvents: 'none' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: withOpacity(vmPremiumTheme.colors.black, 0.38) },
  fill: { flex: 1 },
  sheet: {
    flexShrink: 1,
    width: '100%',
    maxWidth: 520,
    backgroundColor: surfaces.raised,
    borderRadius: radius.hero,
    borderWidth: 1,
    borderColor: lines.accent,
    overflow: 'hidden',
  },
});
