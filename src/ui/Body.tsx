import type { ReactNode, Ref } from 'react';
import { ScrollView, type ScrollViewProps, StyleSheet, View } from 'react-native';
import { PullToRefresh, type Refresh } from './PullToRefresh';
import { lines, space } from './theme';
import { NARROW_GAIN } from './useNarrowScreen';

export interface BodyProps {
  children?: ReactNode;
  /** The place of the main action: it stays in sight under the content and above the keyboard. */
  footer?: ReactNode;
  /** Off for content that scrolls by itself, such as a `List`; it then gets no margins either. */
  scroll?: boolean;
}

interface OwnProps {
  bottomInset: number;
  /** Less room between the blocks. */
  dense?: boolean;
  /** Half the usual margins. */
  wide?: boolean;
  refresh?: Refresh;
  scrollRef?: Ref<ScrollView>;
  onScroll?: ScrollViewProps['onScroll'];
  onContentSizeChange?: () => void;
}

/** The content and the footer of a screen, a sheet or a side panel. */
export function Body({
  children,
  footer,
  scroll = true,
  bottomInset,
  dense,
  wide,
  refresh,
  scrollRef,
  onScroll,
  onContentSizeChange,
}: BodyProps & OwnProps) {
  return (
    <View style={[styles.flexible, { paddingBottom: bottomInset }]}>
      {scroll ? (
        <ScrollView
          ref={scrollRef}
          onScroll={onScroll}
          onContentSizeChange={onContentSizeChange}
          scrollEventThrottle={16}
          // Lets a keyboard scroll content that has nothing to press.
          tabIndex={0}
          keyboardShouldPersistTaps="handled"
          refreshControl={refresh && <PullToRefresh {...refresh} />}
          contentContainerStyle={[styles.content, dense && styles.dense, wide && styles.wide]}
        >
          {children}
        </ScrollView>
      ) : (
        <View style={styles.flexible}>{children}</View>
      )}
      {!!footer && <View style={[styles.footer, wide && styles.wide]}>{footer}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  flexible: { flexGrow: 1, flexShrink: 1 },
  content: {
    flexGrow: 1,
    gap: space.md,
    paddingHorizontal: space.lg,
    paddingTop: space.sm,
    paddingBottom: space.xl,
  },
  dense: { gap: space.sm, paddingTop: space.xs },
  wide: { paddingHorizontal: space.lg - NARROW_GAIN },
  footer: {
    gap: space.sm,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
});
