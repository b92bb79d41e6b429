/** What the breakdowns of a meal and of a day are both drawn from. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText, type TextVariant } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { useTextScale } from '@/ui/textScale';
import { radius, space, surfaces, type Tone } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

type Children = { children: ReactNode };

/** Two things at the ends of a line; the second goes under the first when they don't fit. */
export function Spread({ children }: Children) {
  // Wrapping does the work: the second child moves down only when both don't fit in the width, and
  // `space-between` then leaves it at the start of its own line.
  return <View style={styles.spread}>{children}</View>;
}

/**
 * The level for screen readers follows the look: the default variant is a heading of level 2, and
 * any other is one of level 3, as for a panel inside a card.
 */
export function Heading({
  title,
  hint,
  variant = 'subheading',
}: {
  title: string;
  hint: string;
  variant?: TextVariant;
}) {
  return (
    <Spread>
      <AppText variant={variant} role="heading" aria-level={variant === 'subheading' ? 2 : 3}>
        {title}
      </AppText>
      <AppText variant="meta" tone="muted">
        {hint}
      </AppText>
    </Spread>
  );
}

/** A text behind a dot in its nutrient's colour. */
export function Dotted({
  color,
  variant = 'smallStrong',
  children,
}: Children & { color: string; variant?: TextVariant }) {
  // The dot grows with the text size, so it keeps its proportion to the words beside it.
  const side = 8 * useTextScale();
  // A radius as large as the side makes the square a circle. The text may shrink, so a long title
  // wraps and doesn't push past the edge.
  return (
    <View style={styles.marked}>
      <View style={{ width: side, height: side, borderRadius: side, backgroundColor: color }} />
      <AppText variant={variant} style={styles.shrinking}>
        {children}
      </AppText>
    </View>
  );
}

/**
 * Is as wide as its content, up to the full width, because it aligns itself to the start and is
 * not stretched by its parent.
 */
export function Pill({ children }: Children) {
  return <View style={styles.pill}>{children}</View>;
}

/**
 * The tone colours only the icon; the text keeps its soft tone whatever the badge says.
 */
export function Badge({ icon, tone, text }: { icon: IconName; tone: Tone; text: string }) {
  return (
    <Pill>
      <Icon name={icon} tone={tone} size={16} />
      <AppText variant="small" tone="soft" style={styles.shrinking}>
        {text}
      </AppText>
    </Pill>
  );
}

/** Two to a row, or one with large text. */
export function Tiles({ children }: { children: ReactNode[] }) {
  const largeText = useLargeText();
  // Keyed by position, which holds as long as the tiles keep their order; a tile with state of its
  // own would lose track of it when moved. `wholeRow` comes after `tile` in the list so that its
  // basis wins.
  return (
    <View style={styles.tiles}>
      {children.map((tile, position) => (
        <View key={position} style={[styles.tile, largeText && styles.wholeRow]}>
          {tile}
        </View>
      ))}
    </View>
  );
}

/**
 * A tile starts at 40% and grows: two and their gap fit in a row, while three would need 120%. A
 * last tile without a neighbour grows over the whole row.
 */
const styles = StyleSheet.create({
  spread: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.md,
  },
  marked: { flexDirection: 'row', alignItems: 'center', gap: space.sm, maxWidth: '100%' },
  shrinking: { flexShrink: 1 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: space.sm,
    maxWidth: '100%',
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  tile: { flexGrow: 1, flexBasis: '40%' },
  wholeRow: { flexBasis: '100%' },
});
