/*
 * Reads the items of a programme and the flavours in them, passing each flavour's facts and tiers
 * to the readers that other records share. The flavour reader also serves the item's own screen,
 * so a change to it shows in both places.
 */
import { readLenientNumber, readRecords, readText } from '@/lib/read';
import { readProductFacts } from './productFacts';
import { readParticipationTiers } from './supplyTier';

export type SupplyFlavor = ReturnType<typeof readSupplyFlavors>[number];
/** As a programme lists it; its screen gets a `SupplyItemDetail`. */
export type SupplyItem = ReturnType<typeof readSupplyItems>[number];

/**
 * A fact that the flavour lacks stays undefined rather than 0, which lets the next source answer
 * for it.
 */
export const readSupplyFlavors = (value: unknown) =>
  readRecords(value).map((flavor) => ({
    ...readProductFacts(flavor),
    id: readText(flavor.id),
    title: readText(flavor.title),
    preview_image: readText(flavor.preview_image),
    /** Empty where the item's apply. */
    participation_tiers: readParticipationTiers(flavor.participation_tiers),
  }));

/**
 * The sort order and the count fall back to 0, so neither is ever null.
 */
export const readSupplyItems = (value: unknown) =>
  readRecords(value).map((item) => ({
    id: readText(item.id),
    kind: readText(item.kind),
    title: readText(item.title),
    group_key: readText(item.group_key),
    group_title: readText(item.group_title),
    variant_sort: readLenientNumber(item.variant_sort) ?? 0,
    flavors: readSupplyFlavors(item.flavors),
    /** Stands in for a missing list. */
    flavors_count: readLenientNumber(item.flavors_count) ?? 0,
    preview_image: readText(item.preview_image),
  }));
