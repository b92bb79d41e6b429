/*
 * Draws one product of the shopping list: the check, the words and the button for its actions. The
 * row gets only an id and picks its look from the shared list; taps go back to that list with the
 * same id. Saving has two stages, a short one in which the controls keep their appearance, and a
 * slow one that brings a spinner. Words lays itself out differently for large text.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, space, surfaces, tones, TOUCH_SIZE } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useLasting } from '@/ui/useLasting';
import type { RowLook } from './rowLook';
import type { ShownList } from './shownList';
import { usePicked } from '../usePicked';

/**
 * A group with a single row has both isFirst and isLast set, and so gets all four rounded corners.
 */
interface ItemRowProps {
  shown: ShownList;
  id: string;
  isFirst: boolean;
  isLast: boolean;
  showsStock: boolean;
}

/** One slice of its group's card. */
export const ItemRow = memo(function ItemRow({ shown, id, isFirst, isLast, showsStock }: ItemRowProps) {
  const row = usePicked(shown.rows, () => shown.lookOf(id));
  const isSlow = useLasting(!!row?.isSaving);
  // The id may have no look to show. This return has to stay below the hooks, which React needs in
  // the same order on every render.
  if (!row) return null;
  // A tick is stored in a blink. Taps are ignored meanwhile, but switching the row off and on would draw it all twice.
  const isBlink = row.isSaving && !isSlow;
  // Stands in for an empty name in the labels that a screen reader speaks for the check and the
  // button.
  const name = row.name || 'Продукт';

  // During the short stage the check stays enabled even if canMark is false, and the button goes
  // by hasActions instead of canOpenActions. Once saving is slow, canMark and canOpenActions
  // decide again.
  return (
    <View testID="shopping-row" style={[styles.row, isFirst && styles.first, isLast && styles.last]}>
      <Tappable
        role="checkbox"
        aria-label={name}
        aria-checked={row.isPurchased}
        aria-busy={row.isSaving}
        disabled={!row.canMark && !isBlink}
        onPress={() => shown.mark(id)}
        style={styles.check}
      >
        <CheckRing isPurchased={row.isPurchased} isSlow={isSlow} />
      </Tappable>
      <Words {...row} showsStock={showsStock} />
      <Dots
        shown={shown}
        id={id}
        name={name}
        hasActions={row.hasActions}
        disabled={isBlink ? !row.hasActions : !row.canOpenActions}
      />
      {!isLast && <View style={styles.hairline} />}
    </View>
  );
});

type DotsProps = Pick<ItemRowProps, 'shown' | 'id'> & {
  name: string;
  hasActions: boolean;
  disabled: boolean;
};

/**
 * Apart from the list, its props are plain strings and booleans. A tick that leaves them equal
 * doesn't draw the button again, which is why the row keeps disabled steady during a short save.
 */
const Dots = memo(function Dots({ shown, id, name, hasActions, disabled }: DotsProps) {
  return (
    <IconButton
      icon="dots-vertical"
      label={`Действия: ${name}`}
      tone={hasActions ? 'accent' : 'muted'}
      disabled={disabled}
      onPress={() => shown.openActions(id)}
      style={styles.actions}
    />
  );
});

/** As high with a tick as without: what is left in stock shares a line, or has its line kept for it. */
function Words({ showsStock, ...row }: RowLook & { showsStock: boolean }) {
  // With large text the amount moves from the name's line to the start of the second, which may
  // wrap, and the stock gets a line of its own.
  const largeText = useLargeText();
  // Follows the text scale: 16 at scale 1, 24 at 1.5. It serves as a minimum height, so the line
  // is there before any stock text is.
  const stockHeight = 16 * useTextScale();
  const tone = row.isPurchased ? 'muted' : 'text';
  const amount = (
    <AppText variant="smallStrong" tone={tone} style={!largeText && styles.amount}>
      {row.amountText}
    </AppText>
  );
  const stock = showsStock && !!row.inventoryText && (
    <AppText variant="meta" tone="success">
      {row.inventoryText}
    </AppText>
  );

  // Marked accessible, the block is read out as one element and not text by text. The last line
  // appears only for supplied products or a pending change, so such rows are higher.
  return (
    <View accessible style={styles.words}>
      <View style={styles.line}>
        <AppText variant="bodyStrong" tone={tone} style={[styles.fill, row.isPurchased && styles.struck]}>
          {row.name}
        </AppText>
        {!largeText && amount}
      </View>
      <View style={[styles.line, largeText && styles.wrapping]}>
        {largeText && amount}
        <AppText variant="meta" tone="muted" numberOfLines={1} style={!largeText && styles.fill}>
          {row.membersText}
        </AppText>
        {!largeText && stock}
      </View>
      {largeText && showsStock && <View style={{ minHeight: stockHeight }}>{stock}</View>}
      {(row.isSupply || !!row.pendingText) && (
        <View style={[styles.line, styles.wrapping]}>
          {row.isSupply && (
            <AppText variant="meta" tone="danger">
              снабжение
            </AppText>
          )}
          {!!row.pendingText && (
            <AppText variant="meta" tone="accent">
              {row.pendingText}
            </AppText>
          )}
        </View>
      )}
    </View>
  );
}

function CheckRing({ isPurchased, isSlow }: { isPurchased: boolean; isSlow: boolean }) {
  // Grows with the text only up to a point: 24 at scale 1, 32.4 at 1.35, and still 32.4 at 2.
  const side = 24 * Math.min(useTextScale(), 1.35);
  // The spinner takes the place of the tick only when saving is slow; before that the ring already
  // shows the new state.
  return (
    <View style={[styles.ring, { width: side, height: side }, isPurchased && styles.purchased]}>
      {isSlow ? <Spinner size={14} /> : isPurchased && <Icon name="check" size={16} tone="success" />}
    </View>
  );
}

/**
 * Rows in the middle have side borders only, so that stacked slices look like one card. The
 * hairline is positioned absolutely and adds no height; it starts at TOUCH_SIZE from the left.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.raised,
  },
  first: { borderTopWidth: 1, borderTopLeftRadius: radius.panel, borderTopRightRadius: radius.panel },
  last: { borderBottomWidth: 1, borderBottomLeftRadius: radius.panel, borderBottomRightRadius: radius.panel },
  hairline: {
    position: 'absolute',
    left: TOUCH_SIZE,
    right: space.lg,
    bottom: 0,
    height: 1,
    backgroundColor: lines.soft,
  },
  check: { alignItems: 'center' },
  ring: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    borderWidth: 1.5,
    borderColor: tones.accent,
  },
  purchased: { borderColor: tones.success, backgroundColor: surfaces.success },
  words: { flex: 1, paddingVertical: 9 },
  line: { flexDirection: 'row', alignItems: 'baseline', columnGap: space.sm },
  wrapping: { flexWrap: 'wrap' },
  fill: { flex: 1 },
  amount: { maxWidth: '50%', textAlign: 'right' },
  struck: { textDecorationLine: 'line-through' },
  actions: { alignSelf: 'center' },
});
