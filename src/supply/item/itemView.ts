/*
 * Derives what the item's screen shows from one SupplyItemState, without changing it or keeping
 * state of its own. choiceIn resolves the stored ids against the loaded item, and the parcel, the
 * tariff requests, the totals and the enrollment state are built on its result. selectionFor goes
 * the other way and turns wanted ids into ids that the item really offers, ready to be stored. The
 * flavour narrows the tiers, and the tier decides the payment and delivery options, so a choice
 * has to be settled in that order.
 */
import { formatGrouped } from '@/lib/numbers';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import type { SupplyItemDetail } from '../records/supplyItemDetail';
import type { SupplyParticipationTier } from '../records/supplyTier';
import {
  resolveSupplyEnrollmentButtonLabel,
  resolveSupplyEnrollmentGates,
  type SupplyAuthState,
} from './enrollmentGates';
import { filterSupplyFlavorsByMode, normalizeSupplyFlavorMode } from './flavorMode';
import type { SupplyParcel } from './itemClient';
import { chosenPoint, type PickupChoice } from './pickupPoints';
import type { PickupTariffs, PickupTariffState, TariffRequests } from './pickupTariffs';
import { findActiveSupplyDeliveryOption } from './productDetails';
import type { Carrier, SupplyItemReturnParams } from './returnParams';
import { getAvailableTiersForSelection, isTierOrderAllowedByStock } from './tierStock';

/**
 * Choices are kept as ids, not as records, so after a reload they may name something the item no
 * longer offers. choiceIn then finds null for them until selectionFor has been applied.
 */
export interface SupplyItemState extends PickupChoice {
  /** The address, without what it says of a member who has left. */
  params: SupplyItemReturnParams;
  content:
    { kind: 'loading' } | { kind: 'failed'; text: string } | { kind: 'ready'; detail: SupplyItemDetail };
  profile: ProfileV2 | null;
  authState: SupplyAuthState;
  /** Unknown when the service could not be asked and never has been: then nobody is called a guest. */
  membership: 'checking' | 'guest' | 'member' | 'unknown';
  /** Ids, empty for none. */
  selectedFlavorId: string;
  selectedTierId: string;
  selectedPaymentId: string;
  programRulesAccepted: boolean;
  /**
   * Must belong to the present choice: the totals add these fees to the tier chosen now and don't
   * check that the two go together.
   */
  tariffs: PickupTariffs;
  submitting: boolean;
  /** A press has found conditions unmet. */
  showGateErrors: boolean;
}

type Selection = Pick<SupplyItemState, 'selectedFlavorId' | 'selectedTierId' | 'selectedPaymentId'>;

const byId = <Option extends { id: string }>(options: readonly Option[], id: string): Option | null =>
  options.find((option) => option.id === id) ?? null;

/**
 * For the id "b" among "a" and "c" this gives "a"; null comes only from an empty list.
 */
const byIdOrFirst = <Option extends { id: string }>(options: readonly Option[], id: string) =>
  byId(options, id) ?? options[0] ?? null;

/** A tier's own options stand in place of the item's. */
const ownOrItems = <Option>(own: Option[] = [], items: Option[] = []) => (own.length > 0 ? own : items);

/**
 * A stored flavour that the address's mode filters out resolves to null in choiceIn, even if the
 * item has it.
 */
const offeredFlavors = (item: SupplyItemDetail['item'], params: SupplyItemReturnParams) =>
  filterSupplyFlavorsByMode(item.flavors, normalizeSupplyFlavorMode(params.flavorMode));

/** The wanted flavour, tier and payment where the item has them, else the first of each. */
export function selectionFor(state: SupplyItemState, wanted: Selection): Selection {
  // Until the item is loaded there is nothing to check against, so the wanted ids pass through
  // untouched and are not lost.
  if (state.content.kind !== 'ready') return wanted;
  const { item } = state.content.detail;
  const flavor = byIdOrFirst(offeredFlavors(item, state.params), wanted.selectedFlavorId);
  // Uses the flavour just settled on, not the wanted one; otherwise the tier could be one that the
  // flavour isn't offered in.
  const tier = byIdOrFirst(getAvailableTiersForSelection(item, flavor), wanted.selectedTierId);
  const payments = ownOrItems(tier?.payment_options, item.payment_options);
  return {
    selectedFlavorId: flavor?.id ?? '',
    selectedTierId: tier?.id ?? '',
    selectedPaymentId: byIdOrFirst(payments, wanted.selectedPaymentId)?.id ?? '',
  };
}

/** What the item offers, and what of it is chosen. */
export function choiceIn(state: SupplyItemState) {
  const detail = state.content.kind === 'ready' ? state.content.detail : null;
  const item = detail?.item;
  const flavors = item ? offeredFlavors(item, state.params) : [];
  // No falling back to the first here: an outdated id has to show as nothing chosen, or something
  // the member never picked could be ordered.
  const flavor = byId(flavors, state.selectedFlavorId);
  const tiers = item ? getAvailableTiersForSelection(item, flavor) : [];
  const tier = byId(tiers, state.selectedTierId);
  const payments = ownOrItems(tier?.payment_options, item?.payment_options);
  const deliveries = ownOrItems(tier?.delivery_options, item?.delivery_options);
  // The code "ozon" looks for the option "ozon_pickup". Option and point are found independently,
  // so a point may be chosen while the option is null, and callers have to check both.
  const carrier = (code: Carrier) => ({
    /** Null where the carrier doesn't take this tier. */
    option: findActiveSupplyDeliveryOption(deliveries, `${code}_pickup`),
    point: chosenPoint(state, code),
  });
  return {
    detail,
    flavors,
    flavor,
    tiers,
    tier,
    payments,
    payment: byId(payments, state.selectedPaymentId),
    carriers: { fivepost: carrier('fivepost'), ozon: carrier('ozon') },
  };
}

/** One and the same for the tariffs and the draft: what was priced is what is ordered. */
export function parcelIn(state: SupplyItemState): SupplyParcel | null {
  const { detail, tier } = choiceIn(state);
  // Without a tier there is nothing to price or order. A missing flavour doesn't stop the parcel;
  // it goes out as null.
  if (!detail || !tier?.id) return null;
  return {
    program_id: detail.program.id,
    item_id: detail.item.id,
    tier_id: tier.id,
    flavor_id: state.selectedFlavorId || null,
  };
}

/**
 * A carrier is asked only with a parcel, an active option and a chosen point. Ozon is asked by the
 * provider's point id alone, so a point without one gives null, whereas 5Post is still asked by
 * our own point id.
 */
export function tariffRequestsIn(state: SupplyItemState): TariffRequests {
  const parcel = parcelIn(state);
  const { fivepost, ozon } = choiceIn(state).carriers;
  return {
    fivepost: parcel &&
      fivepost.option &&
      fivepost.point && {
        ...parcel,
        pickup_point_id: fivepost.point.pickup_point_id,
        provider_point_id: fivepost.point.provider_point_id || null,
        pickup_point_city: fivepost.point.city || null,
      },
    ozon:
      parcel && ozon.option && ozon.point?.provider_point_id
        ? { ...parcel, map_point_id: ozon.point.provider_point_id }
        : null,
  };
}

/** The contribution and the fee. Null while either is unknown. */
function sumRubOf(tier: SupplyParticipationTier | null, tariff: PickupTariffState): number | null {
  // A contribution of 0 is known and counts: with a fee of 300 the sum is 300.
  const contribution = tier?.target_contribution_rub ?? null;
  return contribution === null || tariff.kind !== 'quoted' ? null : contribution + tariff.feeRub;
}

/**
 * The carrier's own total goes first. With a contribution of 5000 and a fee of 300, a quoted total
 * of 5250 gives 5250, and a quote without a total gives 5300.
 */
const totalRubOf = (tier: SupplyParticipationTier | null, tariff: PickupTariffState) =>
  (tariff.kind === 'quoted' ? tariff.totalRub : null) ?? sumRubOf(tier, tariff);

const formatRub = (rub: number) => formatGrouped(rub, 3);

/** Stands under "Итоговый целевой взнос" on the carrier's card. */
export function participationTotalTextForCarrier(state: SupplyItemState, carrier: Carrier): string {
  const { tier, carriers } = choiceIn(state);
  const { option, point } = carriers[carrier];
  const tariff = state.tariffs[carrier];
  // The checks follow the order in which the member can act, so the text names the first thing
  // missing. An idle tariff has no figure either and ends in the same waiting text as a loading
  // one.
  if (!tier) return 'выберите уровень';
  if (!option) return 'недоступно';
  if (!point) return 'после выбора ПВЗ';
  if (tariff.kind === 'failed') return 'итог недоступен';
  // A total of 0 is none here.
  const totalRub = totalRubOf(tier, tariff) || sumRubOf(tier, tariff);
  return totalRub === null ? 'считаем итог...' : `${formatRub(totalRub)}\u00a0₽`;
}

/** The way to the enrollment: what is missing, and what the button says. */
export function enrollmentIn(state: SupplyItemState) {
  const { detail, flavors, tier, payment, carriers } = choiceIn(state);
  // Only the carrier that will deliver counts here; a failed tariff of the other one doesn't hold
  // up the enrollment.
  const { option, point } = carriers[state.carrier];
  const tariff = state.tariffs[state.carrier];
  const totalRub = totalRubOf(tier, tariff);
  const lockedForGuest = state.membership === 'guest';
  // An open membership check matters only to someone signed in; otherwise the button goes by
  // authState itself.
  const isChecking = state.authState === 'authenticated' && state.membership === 'checking';
  // Shared by the gates, the button and the caller, so that the three can't disagree about the
  // same condition.
  const standing = {
    tierSelected: !!tier,
    stockConfigured: !!tier?.stock.is_configured,
    stockAvailable: !!tier && isTierOrderAllowedByStock(tier),
    deliveryAvailable: !!option,
    pickupPointSelected: !!option && !!point,
    tariffLoading: tariff.kind === 'loading',
    tariffError: tariff.kind === 'failed',
    participationTotalResolved: totalRub !== null,
  };
  // flavorRequired looks at all the item's flavours, flavorAvailable at those the mode leaves. An
  // item with three flavours, none of them in the mode, therefore requires one but has none
  // available.
  return {
    lockedForGuest,
    ...standing,
    gates: resolveSupplyEnrollmentGates({
      ...standing,
      dataReady: !!detail,
      flavorRequired: !!detail?.item.flavors.length,
      flavorAvailable: flavors.length > 0,
      flavorSelected: state.selectedFlavorId !== '',
      paymentSelected: !!payment,
      programRulesAccepted: state.programRulesAccepted,
    }),
    buttonLabel: resolveSupplyEnrollmentButtonLabel({
      ...standing,
      submitting: state.submitting,
      authState: isChecking ? 'checking' : state.authState,
      lockedForGuest,
      totalRubText: totalRub === null ? '' : formatRub(totalRub),
    }),
  };
}
