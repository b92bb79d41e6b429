import { isRecord, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { readProductInfo } from './productFacts';
import { readSupplyItems } from './supplyItem';
import { readProfilePreview, readQuotaBars } from './supplyQuota';

/** As the catalogue lists it. */
export type SupplyCatalogProgram = ReturnType<typeof readCatalogProgram>;
export type SupplyProgram = NonNullable<ReturnType<typeof readSupplyProgram>>;

function readCatalogProgram(value: unknown) {
  const program = readRecord(value);
  return {
    id: readText(program.id),
    title: readText(program.title),
    subtitle: readText(program.subtitle),
    category: readText(program.category),
    period_days: readLenientNumber(program.period_days),
    preview_image: readText(program.preview_image),
    /** The member has a running quota in it. Without one, the bars say nothing. */
    is_active_for_user: program.is_active_for_user === true,
    calculated_volume_text: readText(program.calculated_volume_text),
    quota_bars: readQuotaBars(program.quota_bars),
  };
}

/** Of the catalogue's answer; null when it is none. */
export function readSupplyCatalog(answer: unknown): SupplyCatalogProgram[] | null {
  const { ok, programs } = readRecord(answer);
  return ok === true && Array.isArray(programs) ? readRecords(programs).map(readCatalogProgram) : null;
}

/** Of the answer's `program`; null when it is none, or has no list of items. */
export function readSupplyProgram(program: unknown) {
  if (!isRecord(program) || !Array.isArray(program.items)) return null;
  return {
    ...readCatalogProgram(program),
    items: readSupplyItems(program.items),
    active_item_title: readText(program.active_item_title),
    next_window_text: readText(program.next_window_text),
    profile_preview: readProfilePreview(program.profile_preview),
    info: readProductInfo(program.info),
  };
}
