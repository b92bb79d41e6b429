import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { RowLook } from './rowLook';

interface ItemRowProps extends RowLook {
  id: string;
  isFirst: boolean;
  isLast: boolean;
  onMark: (id: string) => void;
  onOpenActions: (id: string) => void;
}

/** One slice of its group's card. */
export const ItemRow = memo(function ItemRow({ id, onMark, onOpenActions, ...row }: ItemRowProps) {
  const largeText = useLargeText();
  const { name, isPurchased, pendingText } = row;
  const amount = (
    <>
      <AppText variant="smallStrong" tone={isPurchased ? 'muted' : 'text'} style={!largeText && styles.right}>
        {row.amountText}
      </AppText>
      {!!row.inventoryText && (
        <AppText variant="meta" tone="success" style={!largeText && styles.right}>
          {row.inventoryText}
        </AppText>
      )}
    </>
  );

  return (
    <View testID="shopping-row" style={[styles.row, row.isFirst && styles.first, row.isLast && styles.last]}>
      <Tappable
        role="checkbox"
        aria-label={name || 'Продукт'}
        aria-checked={isPurchased}
        aria-busy={row.isSaving}
        disabled={!row.canMark}
        onPress={() => onMark(id)}
        style={styles.check}
        pressedStyle={styles.pressed}
      >
        <CheckRing isPurchased={isPurchased} isSaving={row.isSaving} />
      </Tappable>
      <View style={styles.words}>
        <AppText
          variant="bodyStrong"
          tone={isPurchased ? 'muted' : 'text'}
          numberOfLines={1}
          style={isPurchased && styles.struck}
        >
          {name}
        </AppText>
        {largeText && amount}
        <AppText variant="meta" tone="muted" numberOfLines={1}>
          {row.membersText}
        </AppText>
        {(row.isSupply || !!pendingText) && (
          <View style={styles.badges}>
            {row.isSupply && (
              <AppText variant="meta" tone="danger">
                снабжение
              </AppText>
            )}
            {!!pendingText && (
              <AppText variant="meta" tone="accent">
                {pendingText}
              </AppText>
            )}
          </View>
        )}
      </View>
      <View style={[styles.side, largeText && styles.centered]}>
        {!largeText && amount}
        <IconButton
          icon="dots-horizontal"
          label={`Действия: ${name || 'Продукт'}`}
          tone={row.hasActions ? 'accent' : 'muted'}
          disabled={!row.canOpenActions}
          onPress={() => onOpenActions(id)}
          style={[styles.actions, !largeText && styles.underAmount]}
        />
      </View>
      {!row.isLast && <View style={styles.hairline} />}
    </View>
  );
});

function CheckRing({ isPurchased, isSaving }: Pick<RowLook, 'isPurchased' | 'isSaving'>) {
  const side = 26 * Math.min(useTextScale(), 1.35);
  return (
    <View style={[styles.ring, { width: side, height: side }, isPurchased && styles.purchased]}>
      {isSaving ? <Spinner size={14} /> : isPurchased && <Icon name="check" size={16} tone="success" />}
    </View>
  );
}

const CHECK_WIDTH = 56;
const ROW_PADDING = 10;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    paddingRight: space.lg,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.raised,
  },
  first: { borderTopWidth: 1, borderTopLeftRadius: radius.panel, borderTopRightRadius: radius.panel },
  last: { borderBottomWidth: 1, borderBottomLeftRadius: radius.panel, borderBottomRightRadius: radius.panel },
  hairline: {
    position: 'absolute',
    left: CHECK_WIDTH,
    right: space.lg,
    bottom: 0,
    height: 1,
    backgroundColor: lines.soft,
  },
  check: { width: CHECK_WIDTH, alignItems: 'center' },
  pressed: { opacity: 0.6 },
  ring: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    borderWidth: 1.5,
    borderColor: tones.accent,
  },
  purchased: { borderColor: tones.success, backgroundColor: surfaces.success },
  words: { flex: 1, gap: space.xxs, paddingVertical: ROW_PADDING },
  struck: { textDecorationLine: 'line-through' },
  badges: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm },
  side: {
    alignItems: 'flex-end',
    maxWidth: '42%',
    gap: space.xxs,
    marginLeft: space.sm,
    paddingVertical: ROW_PADDING + 1,
  },
  right: { textAlign: 'right' },
  centered: { justifyContent: 'center', marginLeft: 0 },
  actions: { marginRight: -space.md },
  // The dots take one line of the column; their touch area reaches over the amount and into the margins.
  underAmount: { marginTop: -19, marginBottom: -ROW_PADDING - 3, paddingTop: space.xs },
});
