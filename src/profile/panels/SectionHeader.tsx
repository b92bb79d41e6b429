/*
 * Draws the titles that stand over the blocks of a panel: a plain heading, the same heading as a
 * press target, and a row that folds its block. The pressable heading wraps the plain one, so both
 * share one markup. None of them keeps state of its own. The fold row gets `open` from its owner
 * and only reports the value it wants next.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/**
 * An empty `text` is dropped like a missing one. The `!!` keeps the empty string itself out of the
 * View, where React Native expects no bare strings.
 */
export function SectionHeader({ title, text }: { title: string; text?: string }) {
  return (
    <View>
      <AppText variant="subheading" role="heading" aria-level={2}>
        {title}
      </AppText>
      {!!text && <Hint>{text}</Hint>}
    </View>
  );
}

/**
 * `words` is everything but `onPress`, so the title and text reach SectionHeader alike with or
 * without a handler.
 */
export function StepHeader({ onPress, ...words }: { title: string; text: string; onPress?: () => void }) {
  if (!onPress) return <SectionHeader {...words} />;
  // Only a larger target for the finger; a screen reader has the header of the block under it.
  return (
    <Pressable accessible={false} tabIndex={-1} onPress={onPress}>
      <SectionHeader {...words} />
    </Pressable>
  );
}

export function Hint({ children }: { children: string }) {
  return (
    <AppText variant="small" tone="muted">
      {children}
    </AppText>
  );
}

interface FoldHeaderProps {
  title: string;
  text?: string;
  badge?: ReactNode;
  open: boolean;
  /**
   * Gets the wanted state, not the current one: a press while `open` is true passes false. The row
   * changes only when the owner hands the new `open` back.
   */
  onToggle: (open: boolean) => void;
}

/** Stands over a block that it folds and unfolds. */
export function FoldHeader({ title, text, badge, open, onToggle }: FoldHeaderProps) {
  const largeText = useLargeText();
  return (
    <Tappable
      aria-expanded={open}
      onPress={() => onToggle(!open)}
      style={[styles.header, largeText && styles.stacked]}
    >
      <View style={styles.words}>
        <AppText variant="bodyStrong">{title}</AppText>
        {!!text && <Hint>{text}</Hint>}
      </View>
      <View style={largeText ? styles.stateLine : styles.state}>
        {badge}
        <View style={styles.toggle}>
          <AppText variant="smallStrong" tone="accent">
            {open ? 'Скрыть' : 'Открыть'}
          </AppText>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} tone="accent" />
        </View>
      </View>
    </Tappable>
  );
}

/**
 * `stacked` comes after `header` in the style list, so large text changes direction and alignment
 * but keeps the gap.
 */
const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  stacked: { flexDirection: 'column', alignItems: 'stretch' },
  words: { flexGrow: 1, flexShrink: 1 },
  state: { alignItems: 'flex-end', gap: space.xs },
  stateLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space.md },
  toggle: { flexDirection: 'row', alignItems: 'center' },
});
