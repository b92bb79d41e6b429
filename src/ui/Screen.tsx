import { BottomTabBarHeightContext } from 'expo-router/js-tabs';
import { createContext, type ReactNode, type Ref, use, useState } from 'react';
import { Pressable, type ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native';
import { AboveKeyboard } from './AboveKeyboard';
import { AppText, textStyles } from './AppText';
import { Body, type BodyProps } from './Body';
import { IconButton } from './IconButton';
import type { Refresh } from './PullToRefresh';
import { lines, space, surfaces, TOUCH_SIZE } from './theme';
import { BarHeight, usePageInsets } from './useInsets';
import { useLargeText } from './useLargeText';
import { NARROW_GAIN, useNarrowScreen } from './useNarrowScreen';
import { useShortScreen } from './useShortScreen';

const IsWidened = createContext(false);

interface HeaderProps {
  /** Without one the screen draws its own heading. */
  title?: string;
  subtitle?: string;
  onBack?: () => void;
  /** What a screen reader says of the way back. */
  backLabel?: string;
  /** Icon buttons to the right of the title. */
  action?: ReactNode;
}

interface ScreenProps extends HeaderProps, BodyProps {
  /** A tap anywhere on the header goes back, not on its arrow alone. */
  headerGoesBack?: boolean;
  /** For panels that hold much side by side: on a narrow phone all of them take half of the margins. */
  wide?: boolean;
  refresh?: Refresh;
  scrollRef?: Ref<ScrollView>;
  onScroll?: ScrollViewProps['onScroll'];
  /** The moment to scroll to what a render has added: before it, a phone stops at the old height. */
  onContentSizeChange?: () => void;
}

/**
 * A tab's large title scrolls away. A title with a way back stays, unless large text needs the room. Above content
 * that scrolls by itself it always stays, and with large text leaves its subtitle out.
 */
export function Screen({
  title,
  subtitle,
  onBack,
  backLabel,
  action,
  headerGoesBack,
  wide,
  onScroll,
  children,
  ...body
}: ScreenProps) {
  const insets = usePageInsets();
  const barHeight = use(BarHeight) ?? 0;
  const largeText = useLargeText();
  const shortScreen = useShortScreen();
  const isWidened = useNarrowScreen() && !!wide;
  const [isScrolled, setScrolled] = useState(false);
  const aboveTabBar = use(BottomTabBarHeightContext) !== undefined;
  const bottomInset = aboveTabBar ? 0 : insets.bottom;
  const pinned = body.scroll === false || (onBack && !largeText);
  const titles = !!(title || onBack) && (
    <ScreenHeader
      title={title}
      subtitle={pinned && largeText ? undefined : subtitle}
      onBack={onBack}
      backLabel={backLabel}
      action={action}
    />
  );
  // Only a larger target for the finger; a screen reader has the arrow.
  const header = headerGoesBack ? (
    <Pressable accessible={false} tabIndex={-1} onPress={onBack}>
      {titles}
    </Pressable>
  ) : (
    titles
  );

  const followScroll: typeof onScroll = (event) => {
    setScrolled(event.nativeEvent.contentOffset.y > 0);
    onScroll?.(event);
  };

  return (
    <AboveKeyboard
      top={barHeight}
      bottomInset={bottomInset}
      style={[styles.screen, { paddingTop: insets.top }]}
    >
      {pinned && header && <View style={[styles.pinned, isScrolled && styles.edge]}>{header}</View>}
      <Body
        bottomInset={bottomInset}
        dense={shortScreen}
        wide={isWidened}
        onScroll={pinned ? followScroll : onScroll}
        {...body}
      >
        <IsWidened value={isWidened}>
          {!pinned && header}
          {children}
        </IsWidened>
      </Body>
    </AboveKeyboard>
  );
}

/** No taller than a finger, but for a tab's title on a phone with room to spare. */
export function ScreenHeader({ title, subtitle, onBack, backLabel = 'Назад', action }: HeaderProps) {
  const isWidened = use(IsWidened);
  const largeText = useLargeText();
  const isShort = useShortScreen();
  const compact = isShort || !!onBack;
  const variant = compact ? 'heading' : 'title';
  const hasButtons = !!onBack || !!action;
  // A subtitle hangs below the line of the buttons, so that a title stands at one height on every page.
  const hangs = !!subtitle && hasButtons && !largeText;
  return (
    <View
      style={[
        styles.header,
        !compact && styles.roomy,
        !onBack && hasButtons && (compact ? styles.compactWithButtons : styles.withButtons),
        isWidened && styles.inset,
      ]}
    >
      {onBack && (
        <IconButton icon="arrow-left" label={backLabel} tone="text" onPress={onBack} style={styles.back} />
      )}
      <View style={[styles.titles, !hasButtons && styles.top, hangs && hangFrom(variant, isShort)]}>
        {!!title && (
          <AppText variant={variant} role="heading">
            {title}
          </AppText>
        )}
        {!!subtitle && (
          <AppText variant={compact ? 'meta' : 'small'} tone="muted">
            {subtitle}
          </AppText>
        )}
      </View>
      {!!action && <View style={styles.action}>{action}</View>}
    </View>
  );
}

const hangFrom = (variant: 'heading' | 'title', isShort: boolean) => ({
  paddingTop: (TOUCH_SIZE - textStyles[variant].lineHeight) / 2,
  marginBottom: isShort ? 0 : space.xs,
});

const styles = StyleSheet.create({
  screen: { backgroundColor: surfaces.screen },
  pinned: {
    paddingHorizontal: space.lg,
    paddingTop: space.xxs,
    paddingBottom: space.xs,
    borderBottomWidth: 1,
    borderBottomColor: 'transparent',
  },
  // What has scrolled under the header is cut off at a line, as it is at the footer.
  edge: { borderBottomColor: lines.soft },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: space.xs },
  inset: { paddingHorizontal: NARROW_GAIN },
  roomy: { paddingTop: space.sm, paddingBottom: space.xs },
  // The buttons are taller than the title, which stays where it is on the other tabs.
  withButtons: { paddingTop: space.xxs },
  compactWithButtons: { marginTop: (textStyles.heading.lineHeight - TOUCH_SIZE) / 2 },
  // The icons line up with the content; their touch areas reach into the margins.
  back: { marginLeft: -space.md },
  action: { flexDirection: 'row', alignItems: 'center', minHeight: TOUCH_SIZE, marginRight: -space.md },
  titles: { flex: 1, minHeight: TOUCH_SIZE, justifyContent: 'center' },
  top: { justifyContent: 'flex-start' },
});
