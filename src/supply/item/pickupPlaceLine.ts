import type { SavedPickupPoint } from './returnParams';

const TYPES = new Map<string | null, string>([
  ['POSTAMAT', 'Постамат'],
  ['ISSUE_POINT', 'ПВЗ'],
  ['TOBACCO', 'Касса'],
]);

/** A carrier's title is "5Post • 1207 - Магазин у дома": the member knows the place by its last part. */
const displayTitle = (title: string) =>
  title
    .replace(/^\s*5post\s*•\s*/i, '')
    .replace(/^[\da-zа-яё]+\s*[-–—]\s*/i, '')
    .trim();

/** "Магазин у дома · ПВЗ · ул. Речная, д. 3". */
export function pickupPlaceLine(point: SavedPickupPoint | null): string {
  if (!point) return 'ПВЗ не выбран';
  const parts = [displayTitle(point.title), TYPES.get(point.provider_point_type), point.address_line];
  return parts.filter(Boolean).join(' · ');
}
