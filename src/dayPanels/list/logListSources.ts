/*
 * Writes one debug record about a loaded list: its origin, its size and those products that have a
 * replaced source. Its caller decides whether such logs are on.
 */
import { log } from '@/lib/log';
import { type JsonRecord, readRecords } from '@/lib/read';
import type { FamilyShoppingWeek } from '@/lib/shopping/shoppingWeek';

/**
 * Caps only the listed sources: a product with 8 reports a sources_count of 8 and shows 5.
 */
const SHOWN_SOURCES = 5;
const SOURCE_FIELDS = [
  'food_id',
  'grams',
  'can_replace_by_viewer',
  'replace_denied_reason',
  'replacement_reason',
  'replaced_from_food_id',
  'replacement_scope',
];

const pick = (record: JsonRecord, fields: string[]) =>
  Object.fromEntries(fields.map((field) => [field, record[field]]));

/**
 * Any one of the three traces is enough, so a source counts even if it names no replaced food.
 */
const isReplaced = ({ replacement_scope, replacement_reason, replaced_from_food_id }: JsonRecord) =>
  replacement_scope === 'my_family_restriction' ||
  replacement_reason === 'family_member_restriction' ||
  Boolean(replaced_from_food_id);

/** For a list that shows a food nobody expects: where its replaced products come from. */
export function logListSources(list: FamilyShoppingWeek | null, viewMode: string) {
  const items = readRecords(list?.items);
  log.debug('SHOPPING_LOAD_SOURCE_DEBUG', {
    view_mode: viewMode,
    ...pick(list ?? {}, ['source', 'mode', 'viewer_user_id']),
    items_count: items.length,
    replaced: items.flatMap((item) => {
      const sources = readRecords(item.sources);
      // An empty array makes flatMap drop the product, so the log holds replaced ones only.
      if (!sources.some(isReplaced)) return [];
      return {
        ...pick(item, ['food_id', 'name', 'category', 'can_replace_by_viewer', 'replace_denied_reason']),
        sources_count: sources.length,
        sources: sources.slice(0, SHOWN_SOURCES).map((source) => pick(source, SOURCE_FIELDS)),
      };
    }),
  });
}
