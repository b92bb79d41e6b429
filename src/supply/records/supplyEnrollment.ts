/*
 * Turns the service's loose answer about one participation into an object of fixed shape. The main
 * reader takes the record apart and hands each nested part to a small reader of its own. Those for
 * the pickup point, the address, the quote and the reservation give null when their part isn't a
 * record, so a screen can tell "not there" from "there with blank fields". Sums are read strictly,
 * weights and days leniently.
 */
import { firstText, isFigure, isRecord, readLenientNumber, readRecord, readText } from '@/lib/read';

/** One participation in a programme, from the draft to its last day. Only the service changes it. */
export type SupplyEnrollment = NonNullable<ReturnType<typeof readSupplyEnrollment>>;

/**
 * Takes a missing part too and still returns an object, so `tier.title` and its like can be read
 * without a check.
 */
const readTitled = (value: unknown) => ({ title: readText(readRecord(value).title) });

/** Money is a number or nothing: a sum that came as text must not be charged on a guess. */
const readRoubles = (value: unknown) => (isFigure(value) ? value : null);

/**
 * Null only for something that isn't a record. A record with nothing but two sums, as in the test,
 * still gives the whole object, in which `flavor` is null while `program`, `item` and `tier` are
 * objects.
 */
export function readSupplyEnrollment(enrollment: unknown) {
  if (!isRecord(enrollment)) return null;
  const { program, item, tier, flavor, payment_option, delivery_option, rules } = enrollment;
  return {
    enrollment_id: readText(enrollment.enrollment_id),
    user_id: readText(enrollment.user_id),
    /** "draft", "awaiting_payment", "active", or one that is over. */
    status: readText(enrollment.status),
    program: readTitled(program),
    /** Of the kind "physical" for goods. */
    item: { ...readTitled(item), kind: readText(readRecord(item).kind) },
    tier: readTitled(tier),
    flavor: isRecord(flavor) ? readTitled(flavor) : null,
    payment_option: readTitled(payment_option),
    delivery_option: { ...readTitled(delivery_option), id: readText(readRecord(delivery_option).id) },
    /** "pickup_point", "door", or anything else while nothing is chosen. */
    delivery_mode: readText(enrollment.delivery_mode),
    delivery_pickup_point_snapshot: readPickupPoint(enrollment.delivery_pickup_point_snapshot),
    delivery_address_snapshot: readAddress(enrollment.delivery_address_snapshot),
    delivery_quote_snapshot: readQuote(enrollment.delivery_quote_snapshot),
    reservation_snapshot: readReservation(enrollment.reservation_snapshot),
    total_payable_rub: readRoubles(enrollment.total_payable_rub),
    target_contribution_rub: readRoubles(enrollment.target_contribution_rub),
    rules: {
      title: firstText(readRecord(rules).title, 'Условия участия'),
      version: firstText(readRecord(rules).version, '1.0'),
      url: readText(readRecord(rules).url),
    },
    period_start: readText(enrollment.period_start),
    period_end: readText(enrollment.period_end),
  };
}

/**
 * The phone is `phone_e164` here but `recipient_phone` in an address, so code that shows the
 * recipient has to know which of the two snapshots it holds.
 */
function readPickupPoint(value: unknown) {
  if (!isRecord(value)) return null;
  return {
    carrier_code: readText(value.carrier_code),
    title: readText(value.title),
    provider_point_type: readText(value.provider_point_type),
    address_line: readText(value.address_line),
    recipient_name: readText(value.recipient_name),
    phone_e164: readText(value.phone_e164),
  };
}

/**
 * Read whatever `delivery_mode` says: the mode and the snapshots aren't checked against each other
 * here.
 */
function readAddress(value: unknown) {
  if (!isRecord(value)) return null;
  return {
    title: readText(value.title),
    city: readText(value.city),
    address_line: readText(value.address_line),
    postal_code: readText(value.postal_code),
    recipient_name: readText(value.recipient_name),
    recipient_phone: readText(value.recipient_phone),
  };
}

/**
 * Each end of the estimate is read by itself, so one may be missing while the other is known.
 */
function readQuote(value: unknown) {
  if (!isRecord(value)) return null;
  return {
    carrier_title: readText(value.carrier_title),
    eta_min_days: readLenientNumber(value.eta_min_days),
    eta_max_days: readLenientNumber(value.eta_max_days),
  };
}

function readReservation(value: unknown) {
  if (!isRecord(value)) return null;
  // The equivalents lie one level deeper than the weight. If that inner record is missing, the
  // result still has a `reservation` object, and only the outer one can make the whole null.
  const { protein_eq_g, carb_eq_g, kcal_eq } = readRecord(value.reservation);
  return {
    package_weight_g: readLenientNumber(value.package_weight_g),
    reservation: {
      protein_eq_g: readLenientNumber(protein_eq_g),
      carb_eq_g: readLenientNumber(carb_eq_g),
      kcal_eq: readLenientNumber(kcal_eq),
    },
  };
}
