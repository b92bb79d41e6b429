/*
 * Draws one product of the week with its amount, and adds a checkbox and an actions button when
 * the shopping list has a row for it. The block of words is built once and placed in either shape,
 * so both read the same. Nothing is kept here: the tick and the note come from the list's row, and
 * presses leave through onMark and onReplace.
 */
import { StyleSheet, View } from 'react-native';
import { readRecord } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones, TOUCH_SIZE } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { WeeklyProductRow } from './buildWeeklyProductList';
import type { ShoppingProductRow } from './weeklyProductsForView';

interface ProductRowProps {
  row: WeeklyProductRow;
  /** The list's own row of this food. Without it there is nothing to mark. */
  bought: ShoppingProductRow | undefined;
  /**
   * Only announced to screen readers; a press during saving still reaches onMark.
   */
  isSaving: boolean;
  /**
   * Gets the list's row, not the menu's, since the mark belongs to the former.
   */
  onMark: (row: ShoppingProductRow) => void;
  /** Null where the member can't change the product. */
  onReplace: (() => void) | null;
}

export function ProductRow({ row, bought, isSaving, onMark, onReplace }: ProductRowProps) {
  const largeText = useLargeText();
  const isBought = !!bought?.is_purchased;
  const note = markNote(bought);
  // With large text the amount goes under the name. The name then loses `flex: 1`, which in a
  // column would act on its height instead of its width.
  const words = (
    <View style={styles.words}>
      <View style={[styles.line, largeText && styles.stacked]}>
        <AppText
          variant="bodyStrong"
          tone={isBought ? 'muted' : 'text'}
          style={[!largeText && styles.fill, isBought && styles.struck]}
        >
          {row.name}
        </AppText>
        <AppText variant="smallStrong" tone={isBought ? 'muted' : 'soft'}>
          {row.amountText}
        </AppText>
      </View>
      {note && (
        <AppText variant="meta" tone={note.tone}>
          {note.text}
        </AppText>
      )}
    </View>
  );
  if (!bought) return <View style={[styles.row, styles.unmarked]}>{words}</View>;

  // The label is the name alone, so the checkbox can be found by it; amount and note go into the
  // hint. A product that can't be changed keeps its dots, disabled, so that rows stay equally
  // wide.
  return (
    <View style={styles.row}>
      <Tappable
        role="checkbox"
        aria-label={row.name}
        accessibilityHint={[row.amountText, note?.text].filter(Boolean).join(', ')}
        aria-checked={isBought}
        aria-busy={isSaving}
        onPress={() => onMark(bought)}
        style={styles.check}
        pressedStyle={styles.pressed}
      >
        <View style={[styles.ring, isBought && styles.ticked]}>
          {isBought && <Icon name="check" size={16} tone="success" />}
        </View>
        {words}
      </Tappable>
      <IconButton
        icon="dots-vertical"
        label={`Действия: ${row.name}`}
        tone={onReplace ? 'accent' : 'muted'}
        disabled={!onReplace}
        onPress={onReplace}
        style={styles.actions}
      />
    </View>
  );
}

/**
 * A problem is looked at before pending, so a mark that has failed but is still queued reads as
 * not saved. Without a list row, or with nothing in the outbox, there is no note.
 */
function markNote(bought: ShoppingProductRow | undefined) {
  const { pending, problem } = readRecord(bought?.raw.mutation_outbox);
  if (problem) return { text: 'отметка не сохранилась', tone: 'danger' } as const;
  return pending ? ({ text: 'отметка отправляется', tone: 'accent' } as const) : null;
}

/**
 * Also part of the left padding of a row without a checkbox, so a change here moves both together.
 */
const RING_SIZE = 24;
/**
 * What the button takes up inside the row. Its right margin works out as minus space.md, so its
 * touch area reaches that far past the content. Unmarked rows pad by the same width, which makes
 * their words wrap at the same point.
 */
const ACTIONS_WIDTH = TOUCH_SIZE - space.md;

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: TOUCH_SIZE,
    borderTopWidth: 1,
    borderColor: lines.soft,
  },
  // The words are where they will be once the row can be marked.
  unmarked: { paddingVertical: space.sm, paddingLeft: RING_SIZE + space.md, paddingRight: ACTIONS_WIDTH },
  check: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.sm },
  // The dots, not their touch area, end where the card's content does.
  actions: { marginRight: ACTIONS_WIDTH - TOUCH_SIZE },
  pressed: { opacity: 1, transform: [], backgroundColor: surfaces.selected },
  ring: {
    width: RING_SIZE,
    height: RING_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    borderWidth: 1.5,
    borderColor: tones.accent,
  },
  ticked: { borderColor: tones.success, backgroundColor: surfaces.success },
  words: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'baseline', columnGap: space.sm },
  stacked: { flexDirection: 'column' },
  fill: { flex: 1 },
  struck: { textDecorationLine: 'line-through' },
});
