/*
 * Reads the answer behind an item's own screen, which needs the programme, the item, the profile
 * preview and the rules together. It first refuses an answer that lacks any of them or an id, then
 * builds the result from the shared readers, so whoever gets an object can rely on both ids.
 */
import { isPresent, readLenientNumber, readRecord, readText } from '@/lib/read';
import { readProductFacts, readProductInfo } from './productFacts';
import { readSupplyFlavors } from './supplyItem';
import { readProfilePreview, readQuotaBars } from './supplyQuota';
import { readDeliveryOptions, readParticipationTiers, readPaymentOptions } from './supplyTier';

export type SupplyItemDetail = NonNullable<ReturnType<typeof readSupplyItemDetail>>;

/** Null when the answer lacks one of its parts. */
export function readSupplyItemDetail(answer: unknown) {
  // `rest` keeps the fields that may be missing without costing the whole answer: the active flag,
  // the quota bars and the volume text.
  const { ok, program, item, profile_preview, rules, ...rest } = readRecord(answer);
  // `ok` has to be `true` itself; a 1 or a "true" gives null.
  if (ok !== true || ![program, item, profile_preview, rules].every(isPresent)) return null;
  const { id, title, period_days, info } = readRecord(program);
  const product = readRecord(item);
  // An order names both.
  if (!readText(id) || !readText(product.id)) return null;
  // Programme and item each keep their own `info`, so the nearer one can be chosen later.
  return {
    program: {
      id: readText(id),
      title: readText(title),
      period_days: readLenientNumber(period_days),
      info: readProductInfo(info),
    },
    item: {
      ...readProductFacts(product),
      id: readText(product.id),
      title: readText(product.title),
      subtitle: readText(product.subtitle),
      flavors: readSupplyFlavors(product.flavors),
      participation_tiers: readParticipationTiers(product.participation_tiers),
      payment_options: readPaymentOptions(product.payment_options),
      delivery_options: readDeliveryOptions(product.delivery_options),
    },
    is_active_for_user: rest.is_active_for_user === true,
    quota_bars: readQuotaBars(rest.quota_bars),
    calculated_volume_text: readText(rest.calculated_volume_text),
    profile_preview: readProfilePreview(profile_preview),
    rules: { title: readText(readRecord(rules).title), version: readText(readRecord(rules).version) },
  };
}
