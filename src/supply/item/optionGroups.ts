/*
 * Folds items into one card for each product, whose buttons each lead to an item and a flavour
 * mode. compactSupplyGroups sorts and groups the items, choicesOf splits each item by mode, and
 * supplyChoiceLabel words the button.
 */
import type { SupplyItem } from '../records/supplyItem';
import { filterSupplyFlavorsByMode, type SupplyFlavorMode } from './flavorMode';

/** One button: an item, and whether with or without flavour. */
export interface SupplyChoice {
  /**
   * Item id and mode, as in "a:plain", or "a:all" without a mode. One item can give two buttons,
   * so its id alone would repeat.
   */
  key: string;
  item: SupplyItem;
  flavorMode: SupplyFlavorMode | null;
  label: string;
  /** On the button's badge; 0 for none. */
  count: number;
}

/** One product with the ways of choosing it. */
export interface CompactSupplyGroup {
  key: string;
  title: string;
  image: string;
  choices: SupplyChoice[];
}

/**
 * Needs a space before the words, so a title made of nothing else stays whole.
 */
const FLAVOR_SUFFIX = /\s+(без вкуса|без вкусовых добавок|со вкусом|вкусовой|вкусовый)$/i;

export const supplyBaseTitle = (title: string) => title.replace(FLAVOR_SUFFIX, '').trim();

export function supplyChoiceLabel(mode: SupplyFlavorMode | null, flavorTitles: string[], count: number) {
  const [onlyTitle, ...others] = new Set(flavorTitles.map((title) => title.trim()).filter(Boolean));
  if (mode === 'plain') return { label: 'Без вкуса', count: 0 };
  // Both tests are needed: two flavours of which one has a blank title leave a single title, but
  // there is still a choice to make.
  if (count === 1 && onlyTitle && others.length === 0) return { label: onlyTitle, count: 0 };
  if (mode || count > 1) return { label: 'Выбрать вкус', count: count > 1 ? count : 0 };
  return { label: 'Выбрать вариант', count: 0 };
}

function choicesOf(item: SupplyItem): SupplyChoice[] {
  const modes = (['plain', 'flavored'] as const).filter(
    (mode) => filterSupplyFlavorsByMode(item.flavors, mode).length > 0,
  );
  // An item that fits neither mode keeps one button, or it would vanish from its card.
  return (modes.length > 0 ? modes : [null]).map((flavorMode) => {
    const titles = filterSupplyFlavorsByMode(item.flavors, flavorMode).map(({ title }) => title);
    return {
      key: `${item.id}:${flavorMode ?? 'all'}`,
      item,
      flavorMode,
      ...supplyChoiceLabel(flavorMode, titles, titles.length || item.flavors_count),
    };
  });
}

/** The same product often comes as several items, such as one with and one without flavour. */
export function compactSupplyGroups(items: readonly SupplyItem[]): CompactSupplyGroup[] {
  const groups = new Map<string, CompactSupplyGroup>();
  // Sorts a copy, as sort works in place. The Map keeps the order of first insertion, so a card's
  // lowest variant_sort sets its place.
  for (const item of [...items].sort((a, b) => a.variant_sort - b.variant_sort)) {
    const title = item.group_title || supplyBaseTitle(item.title);
    const key = item.group_key || `${item.kind}:${title.toLowerCase()}`;
    const group = groups.get(key) ?? { key, title, image: '', choices: [] };
    // The first item in that order with an image gives the card its picture.
    group.image ||= item.preview_image;
    group.choices.push(...choicesOf(item));
    groups.set(key, group);
  }
  return [...groups.values()];
}
