/*
 * Keeps each member's enrollments in the supply programmes, from seeded ones to new drafts, and
 * turns them into records for the app. A choice of ids is resolved against the catalogue; termsOf
 * copies titles and the contribution into the enrollment once, while delivery is priced again on
 * demand. draftEnrollment comes first, then deliverTo sets a pickup point, and only then can
 * renewedDelivery give a price. Statuses are set when an enrollment is made and not changed here.
 */
import { addDays, formatDay, localDayAt, type LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { memberPart, type Member } from '../member';
import { HOME_POINTS } from './directory';
import type { CarrierPoint } from './pickupPoints';
import { findItem, findProgramme, PERIOD_DAYS } from './programmes';
import {
  CARRIERS,
  checkStock,
  findDeliveryOption,
  findTier,
  PAYMENT_OPTIONS,
  quoteDelivery,
  type CarrierCode,
} from './tiers';

/** The text itself ships with the app. */
export const RULES = {
  title: 'Положение о целевой программе «Модуль обеспечения участников кооператива»',
  version: 'module-v1',
};

interface Choice {
  program_id: string;
  item_id: string;
  flavor_id: string;
  tier_id: string;
  delivery_option_id: string;
  payment_option_id: string;
}

export interface Recipient {
  name: string;
  phone: string;
}

export interface Enrollment {
  id: string;
  /**
   * Only a draft accepts a new pickup point or a new order in the cart.
   */
  status: 'draft' | 'awaiting_payment' | 'active' | 'payment_expired' | 'cancelled' | 'closed';
  choice: Choice;
  firstDay: LocalDay;
  /** As they were at the beginning, whatever the catalogue has become. */
  terms: Terms;
  /**
   * Missing until a point is chosen. The price in it is for one package, as it was when the point
   * was set.
   */
  delivery?: ReturnType<typeof deliveryTo>;
  /**
   * Filled in when the cart makes an order from a quote.
   */
  recipient?: Recipient;
}

/**
 * Looks the ids up anew at each call. termsOf keeps what it finds, while quoteNow comes back for
 * the tier's present weight.
 */
function chosen({ world }: Member, choice: Choice) {
  const programme = findProgramme(choice.program_id);
  const item = findItem(programme, choice.item_id);
  return { programme, item, tier: findTier(world, programme, item, choice.flavor_id, choice.tier_id) };
}

function termsOf(member: Member, choice: Choice) {
  const { programme, item, tier } = chosen(member, choice);
  const flavor = item.flavors[choice.flavor_id];
  const payment = PAYMENT_OPTIONS.find(({ id }) => id === choice.payment_option_id);
  // An unknown flavour or payment option is refused here, before any terms exist.
  if (!flavor || !payment) throw refusal(404, 'supply_choice_not_found', 'Такого варианта нет.');
  // The weight is lifted out of the preview so that the snapshot holds it beside the reservation
  // instead of inside it.
  const { package_weight_g, ...reservation } = tier.reservation_preview;
  return {
    program: { title: programme.title },
    item: { title: item.title, kind: 'physical' },
    tier: { title: tier.title },
    flavor: { title: flavor },
    payment_option: { title: payment.title },
    delivery_option: findDeliveryOption(tier, choice.delivery_option_id),
    target_contribution_rub: tier.target_contribution_rub,
    reservation_snapshot: { package_weight_g, reservation },
  };
}

type Terms = ReturnType<typeof termsOf>;

/**
 * The point's carrier has to be the one behind the chosen delivery option: a 5Post point is
 * refused for an enrollment that chose Ozon delivery. Nothing is stored here; the caller assigns
 * the result.
 */
function deliveryTo(member: Member, choice: Choice, terms: Terms, point: CarrierPoint) {
  const { carrier_code, title, address_line, provider_point_type } = point;
  if (CARRIERS[carrier_code].option !== choice.delivery_option_id) {
    throw refusal(409, 'delivery_option_type_mismatch');
  }
  // Only these four fields of the point are kept; its provider id, code and coordinates are not.
  return {
    point: { carrier_code, title, address_line, provider_point_type },
    ...quoteNow(member, choice, terms, carrier_code),
  };
}

/**
 * Mixes two times on purpose: the contribution comes from the terms fixed at the beginning, the
 * weight and fee from the present. Three packages cost three contributions plus a single fee,
 * quoted for one parcel of triple weight.
 */
function quoteNow(member: Member, choice: Choice, terms: Terms, carrier: CarrierCode, quantity = 1) {
  const { tier } = chosen(member, choice);
  // A copy, so the tier itself keeps the weight of one package. Only the weight is multiplied; the
  // other fields stay those of a single one.
  const parcel = { ...tier, box_total_weight_g: tier.box_total_weight_g * quantity };
  const { quote, delivery_fee_rub } = quoteDelivery(member.world, carrier, parcel);
  return {
    quote,
    feeRub: delivery_fee_rub,
    totalRub: terms.target_contribution_rub * quantity + delivery_fee_rub,
  };
}

/** The delivery at today's price. */
export function renewedDelivery(member: Member, { choice, terms, delivery }: Enrollment, quantity = 1) {
  if (!delivery) throw refusal(409, 'supply_delivery_not_chosen', 'Сначала выберите пункт выдачи.');
  // Returns a new object with the same point and fresh price fields, which must come last to
  // replace the old ones. The enrollment is not changed, so a caller that wants to keep the result
  // has to store it.
  return { ...delivery, ...quoteNow(member, choice, terms, delivery.point.carrier_code, quantity) };
}

interface SeededEnrollment extends Choice {
  id: string;
  status: Enrollment['status'];
}

const OZON = { delivery_option_id: CARRIERS.ozon.option, payment_option_id: 'sbp' };
const FIVEPOST = { delivery_option_id: CARRIERS.fivepost.option, payment_option_id: 'card' };

const WHEY = { program_id: 'protein_module', item_id: 'whey_flavored_protein', tier_id: 'm' };

/** The trainer has taken part since the first day of the plan; one member is about to pay. */
const SEEDED: Partial<Record<Member['role'], SeededEnrollment[]>> = {
  trainer: [
    {
      id: 'enr_trainer_mass_module',
      status: 'active',
      ...{ program_id: 'mass_module', item_id: 'mass_gainer_standard', tier_id: 'm' },
      flavor_id: 'gainer_chocolate',
      ...OZON,
    },
    {
      id: 'enr_trainer_creatine_module',
      status: 'active',
      ...{ program_id: 'creatine_module', item_id: 'creatine_monohydrate', tier_id: 'm' },
      flavor_id: 'creatine_plain',
      ...FIVEPOST,
    },
    { id: 'enr_trainer_closed', status: 'closed', ...WHEY, flavor_id: 'whey_chocolate', ...FIVEPOST },
    { id: 'enr_trainer_cancelled', status: 'cancelled', ...WHEY, flavor_id: 'whey_vanilla', ...OZON },
    { id: 'enr_trainer_expired', status: 'payment_expired', ...WHEY, flavor_id: 'whey_vanilla', ...OZON },
    { id: 'enr_trainer_awaiting', status: 'awaiting_payment', ...WHEY, flavor_id: 'whey_vanilla', ...OZON },
  ],
  solo: [
    { id: 'enr_solo_ozon', status: 'draft', ...WHEY, flavor_id: 'whey_vanilla', ...OZON },
    { id: 'enr_solo_fivepost', status: 'draft', ...WHEY, flavor_id: 'whey_chocolate', ...FIVEPOST },
  ],
};

/** Oldest first. */
export const enrollmentsOf = memberPart('enrollments', (member): Enrollment[] =>
  (SEEDED[member.role] ?? []).map(({ id, status, ...choice }) => {
    // Finds the home point by the delivery option. There is one per carrier, so the seeded choices
    // fit the check in deliveryTo.
    const point = HOME_POINTS.find(
      (each) => CARRIERS[each.carrier_code].option === choice.delivery_option_id,
    );
    const terms = termsOf(member, choice);
    // Drafts begin on the world's first day, all others on the day the member was created.
    return {
      ...{ id, status, choice, terms },
      firstDay: status === 'draft' ? member.world.firstDay : localDayAt(Date.parse(member.createdAt)),
      delivery: point && deliveryTo(member, choice, terms, point),
    };
  }),
);

/** Reserves nothing: the app makes a new draft after every failure. */
export function draftEnrollment(member: Member, choice: Choice): Enrollment {
  // Comes before the id and the list entry, so a throw here leaves no draft behind.
  checkStock(chosen(member, choice).tier);
  const enrollment: Enrollment = {
    id: member.world.newId('enr_'),
    status: 'draft',
    choice,
    firstDay: member.world.clock.today(),
    terms: termsOf(member, choice),
  };
  // Added at the end, which keeps the list oldest first.
  enrollmentsOf(member).push(enrollment);
  return enrollment;
}

/**
 * Searches this member's list only, so another member's id gives the same 404 as an unknown one.
 * The result is the stored object itself, which the cart relies on when it compares enrollments by
 * identity.
 */
export function findEnrollment(member: Member, id: string): Enrollment {
  const enrollment = enrollmentsOf(member).find((each) => each.id === id);
  if (!enrollment) throw refusal(404, 'supply_enrollment_not_found', 'Участие не найдено.');
  return enrollment;
}

export function deliverTo(member: Member, enrollment: Enrollment, point: CarrierPoint) {
  if (enrollment.status !== 'draft') throw refusal(409, 'supply_enrollment_closed', 'Участие уже оформлено.');
  // Assigned only after deliveryTo has succeeded, so a refused point leaves the earlier delivery
  // in place.
  enrollment.delivery = deliveryTo(member, enrollment.choice, enrollment.terms, point);
}

/**
 * The first day counts as part of the period, hence the minus one: 30 days from 1 June would end
 * on 30 June.
 */
export const lastDayOf = ({ firstDay }: Enrollment) => addDays(firstDay, PERIOD_DAYS - 1);

/** As both of the app's screens put a point's type into words. */
const SHOWN_TYPES: Record<string, string> = { PICKUP_POINT: 'ISSUE_POINT' };

/**
 * Without a delivery the whole delivery block is left out, since spreading undefined adds nothing.
 * A type that SHOWN_TYPES does not list is passed on unchanged. Name and phone stay undefined
 * until an order has set the recipient.
 */
export function enrollmentRecord(member: Member, enrollment: Enrollment) {
  const { id, status, firstDay, terms, delivery, recipient } = enrollment;
  return {
    enrollment_id: id,
    user_id: member.userId,
    status,
    ...terms,
    ...(delivery && {
      delivery_mode: 'pickup_point',
      delivery_pickup_point_snapshot: {
        ...delivery.point,
        provider_point_type:
          SHOWN_TYPES[delivery.point.provider_point_type ?? ''] ?? delivery.point.provider_point_type,
        recipient_name: recipient?.name,
        phone_e164: recipient?.phone,
      },
      delivery_quote_snapshot: delivery.quote,
      total_payable_rub: delivery.totalRub,
    }),
    rules: RULES,
    period_start: formatDay(firstDay),
    period_end: formatDay(lastDayOf(enrollment)),
  };
}
