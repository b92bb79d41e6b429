/*
 * Builds the four package levels of an item and answers what a purchase at one of them needs:
 * stock, delivery options and price. tiersOf starts from the usual terms and lays over them the
 * departures kept in the world, first the item's and then the flavour's. findTier picks one of the
 * results, which checkStock, findDeliveryOption and quoteDelivery then take as input. Those checks
 * throw a refusal instead of returning a failure, so a caller that gets past them can go on.
 * Departures and base fees are state of each world, so changing them in one leaves another as it
 * was.
 */
import { refusal } from '../../frame/answer';
import { worldPart, type World } from '../world';
import { quotaIn, type Item, type Programme, type TierId } from './programmes';

/**
 * The two optional flags override the quantity; checkStock holds their order of precedence.
 */
interface Stock {
  qty_available: number;
  is_available?: boolean;
  allow_order_when_zero?: boolean;
}

export const CARRIERS = {
  fivepost: { option: 'fivepost_pickup', title: '5Post', etaDays: [3, 6] },
  ozon: { option: 'ozon_pickup', title: 'Ozon', etaDays: [2, 4] },
} as const;

export type CarrierCode = keyof typeof CARRIERS;

/**
 * The id is widened to string so that ids from a request can be compared with it.
 */
export const DELIVERY_OPTIONS = Object.values(CARRIERS).map(({ option, title }) => ({
  id: option as string,
  title: `${title}, пункт выдачи`,
  is_active: true,
}));

export const PAYMENT_OPTIONS = [
  { id: 'sbp', title: 'СБП', subtitle: 'Через приложение банка' },
  { id: 'card', title: 'Банковская карта', subtitle: 'Мир, Visa или Mastercard' },
];

/** What may differ between flavours and change with time. */
interface Terms {
  /** Null: the warehouse does not know the position. */
  stock: Stock | null;
  target_contribution_rub: number;
  /** Empty: the item's. */
  delivery_options: typeof DELIVERY_OPTIONS;
}

/**
 * tiersOf keeps this order. XL has nothing in stock yet can be ordered, because its flag lets a
 * zero quantity through.
 */
const LEVELS: { id: TierId; title: string; stock: Stock }[] = [
  { id: 's', title: 'S', stock: { qty_available: 40 } },
  { id: 'm', title: 'M', stock: { qty_available: 24 } },
  { id: 'l', title: 'L', stock: { qty_available: 12 } },
  { id: 'xl', title: 'XL', stock: { qty_available: 0, allow_order_when_zero: true } },
];

/**
 * Added to the goods before both weight limits are applied, so each limit concerns the packed box.
 */
const WRAPPING_GRAMS = 200;
const HEAVIEST_OZON_PARCEL_GRAMS = 3000;
const WITHOUT_OZON = DELIVERY_OPTIONS.filter(({ id }) => id !== CARRIERS.ozon.option);

/**
 * Without a flavour the middle part stays empty, as in casein_protein//l, which keeps an item's
 * own terms apart from those of its flavours.
 */
const placeOf = (itemId: string, tierId: string, flavorId = '') => [itemId, flavorId, tierId].join('/');

/** What departs from the usual terms, of an item's tier or of one flavour's. */
const departuresOf = worldPart(
  'supplyTerms',
  () =>
    new Map<string, Partial<Terms>>([
      [placeOf('whey_flavored_protein', 's', 'whey_strawberry'), { stock: { qty_available: 0 } }],
      [placeOf('casein_protein', 'l'), { stock: { qty_available: 0 } }],
    ]),
);

/**
 * Merges into what the place already has, so earlier changes to other fields survive. The merge is
 * shallow: a new stock replaces the old one whole, flags included.
 */
export function changeTerms(
  world: World,
  at: { item_id: string; tier_id: string; flavor_id?: string },
  terms: Partial<Terms>,
) {
  const place = placeOf(at.item_id, at.tier_id, at.flavor_id);
  departuresOf(world).set(place, { ...departuresOf(world).get(place), ...terms });
}

/**
 * The item's package for each level gives its weight and contribution. Calling it without a
 * flavour yields the item's own terms.
 */
export function tiersOf(world: World, programme: Programme, item: Item, flavorId?: string) {
  const departures = departuresOf(world);
  return LEVELS.map(({ id, title, stock: usualStock }) => {
    const [grams, rub] = item.packages[id];
    const parcelGrams = grams + WRAPPING_GRAMS;
    // Later spreads win, so a flavour's departure beats the item's, which beats the usual terms. A
    // package of 2800 g makes a box of exactly 3000 g and keeps Ozon; one gram more loses it. An
    // empty list of options stands for the full set.
    const { stock, ...terms }: Terms = {
      stock: usualStock,
      target_contribution_rub: rub,
      delivery_options: parcelGrams > HEAVIEST_OZON_PARCEL_GRAMS ? WITHOUT_OZON : [],
      ...departures.get(placeOf(item.id, id)),
      ...departures.get(placeOf(item.id, id, flavorId)),
    };
    return {
      id,
      title,
      package_weight_g: grams,
      box_total_weight_g: parcelGrams,
      ...terms,
      stock: stock ?? undefined,
      reservation_preview: { ...quotaIn(programme, item, grams), package_weight_g: grams },
      quota_open_text: 'После оплаты будет учтено в счёт',
    };
  });
}

type Tier = ReturnType<typeof tiersOf>[number];

/**
 * True as soon as one level has an entry for this flavour, whatever the entry contains; departures
 * of the item as a whole do not count.
 */
export const hasOwnTerms = (world: World, item: Item, flavorId: string) =>
  LEVELS.some(({ id }) => departuresOf(world).has(placeOf(item.id, id, flavorId)));

/**
 * A null flavour becomes undefined, so that placeOf falls back to the item's own key.
 */
export function findTier(
  world: World,
  programme: Programme,
  item: Item,
  flavorId: string | null,
  id: string,
): Tier {
  const tier = tiersOf(world, programme, item, flavorId ?? undefined).find((each) => each.id === id);
  if (!tier) throw refusal(404, 'supply_tier_not_found', 'Такого уровня нет.');
  return tier;
}

/**
 * Null stock has become undefined in tiersOf, and is refused with a different code from stock that
 * has run out.
 */
export function checkStock({ stock }: Tier) {
  if (!stock) throw refusal(409, 'supply_stock_not_configured');
  const { qty_available, is_available, allow_order_when_zero } = stock;
  // allow_order_when_zero passes outright; otherwise is_available decides if it is set, and the
  // quantity only if it is not. A quantity of 0 with is_available true therefore passes.
  if (!allow_order_when_zero && !(is_available ?? qty_available > 0)) {
    throw refusal(409, 'supply_stock_not_enough');
  }
}

export function findDeliveryOption(tier: Tier, id: string) {
  // Empty means unrestricted here, not that nothing can be delivered.
  const options = tier.delivery_options.length > 0 ? tier.delivery_options : DELIVERY_OPTIONS;
  const option = options.find((each) => each.id === id && each.is_active);
  if (!option) throw refusal(409, 'delivery_option_type_mismatch');
  return option;
}

/** Of a light parcel, in roubles. */
export const baseFeesOf = worldPart('deliveryFees', (): Record<CarrierCode, number> => ({
  fivepost: 250,
  ozon: 190,
}));

/**
 * Up to this box weight the base fee is the whole price.
 */
const LIGHT_PARCEL_GRAMS = 2500;
const RUB_PER_FURTHER_KG = 40;

/** The one price of a delivery: the item screen's preview and the enrollment both come from here. */
export function quoteDelivery(world: World, carrier: CarrierCode, tier: Tier) {
  // Called for its refusal alone: a carrier that the tier excludes must not get a price.
  findDeliveryOption(tier, CARRIERS[carrier].option);
  // Each started kilogram counts in full: a 2600 g box is 100 g over, which rounds up to 1, so
  // Ozon costs 190 + 40 = 230. The lower bound keeps a light box from earning a discount.
  const furtherKg = Math.max(0, Math.ceil((tier.box_total_weight_g - LIGHT_PARCEL_GRAMS) / 1000));
  const delivery_fee_rub = baseFeesOf(world)[carrier] + furtherKg * RUB_PER_FURTHER_KG;
  const { title, etaDays } = CARRIERS[carrier];
  return {
    quote: { carrier_title: title, eta_min_days: etaDays[0], eta_max_days: etaDays[1] },
    delivery_fee_rub,
    total_payable_rub: tier.target_contribution_rub + delivery_fee_rub,
  };
}
