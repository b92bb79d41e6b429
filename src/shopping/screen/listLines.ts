import { firstText, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { searchText } from '@/lib/searchText';
import type { ShoppingItem, ShoppingWeek } from '@/lib/shopping/shoppingWeek';
import { shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import type { ListViewState } from '../listView';

/** The groups laid out flat, so that a long one is drawn only as far as it is in sight. */
type ListLine =
  | { kind: 'title'; id: string; title: string }
  | { kind: 'item'; id: string; item: ShoppingItem; isFirst: boolean; isLast: boolean };

function groupsOf(list: ShoppingWeek | null) {
  const groups = readRecords(list?.groups);
  return (groups.length > 0 ? groups : [{ items: list?.items }]).map((group) => ({
    title: firstText(group.title, 'Продукты'),
    items: readRecords(group.items),
  }));
}

export function listLines(
  list: ShoppingWeek | null,
  { filter, search, justTicked }: Omit<ListViewState, 'isHintOpen'>,
): ListLine[] {
  const wanted = searchText(search);
  const holdsWanted = (text: string) => searchText(text).includes(wanted);

  return groupsOf(list).flatMap(({ title, items }, groupIndex): ListLine[] => {
    const shown = items
      // Nothing vouches that keys are unique, so the place in the unfiltered list is part of the id.
      .map((item, position) => ({ item, id: `${groupIndex}:${position}:${shoppingItemKey(item)}` }))
      .filter(
        ({ item }) => filter === 'all' || !item.is_purchased || justTicked.includes(shoppingItemKey(item)),
      )
      .filter(({ item }) => [readText(item.name), firstText(item.category_title, title)].some(holdsWanted));
    if (shown.length === 0) return [];
    return [
      { kind: 'title', id: String(groupIndex), title },
      ...shown.map((row, index): ListLine => ({
        kind: 'item',
        ...row,
        isFirst: index === 0,
        isLast: index === shown.length - 1,
      })),
    ];
  });
}

/** Of the whole list, whatever the filter and the search leave of it. */
export function purchaseCounts(list: ShoppingWeek | null) {
  const items = groupsOf(list).flatMap((group) => group.items);
  const summary = readRecord(list?.purchased_summary);
  const purchased =
    readLenientNumber(summary.purchased_count ?? items.filter((item) => item.is_purchased).length) ?? 0;
  const total = readLenientNumber(summary.items_count ?? items.length) ?? 0;
  return { purchased, total, remaining: Math.max(0, total - purchased) };
}
