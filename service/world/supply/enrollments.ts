import { addDays, formatDay, localDayAt, type LocalDay } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { memberPart, type Member } from '../member';
import { HOME_POINTS } from './directory';
import type { CarrierPoint } from './pickupPoints';
import { findItem, findProgramme, PERIOD_DAYS } from './programmes';
import { CARRIERS, checkStock, findDeliveryOption, findTier, PAYMENT_OPTIONS, quoteDelivery } from './tiers';

/** The text itself ships with the app. */
export const RULES = {
  title: 'Положение о целевой программе «Модуль обеспечения участников кооператива»',
  version: 'module-v1',
};

export interface Choice {
  program_id: string;
  item_id: string;
  flavor_id: string;
  tier_id: string;
  delivery_option_id: string;
  payment_option_id: string;
}

export interface Enrollment {
  id: string;
  status: 'draft' | 'awaiting_payment' | 'active' | 'payment_expired' | 'cancelled' | 'closed';
  choice: Choice;
  firstDay: LocalDay;
  /** As they were at the beginning, whatever the catalogue has become. */
  terms: Terms;
  delivery?: ReturnType<typeof deliveryTo>;
}

function chosen({ world }: Member, choice: Choice) {
  const programme = findProgramme(choice.program_id);
  const item = findItem(programme, choice.item_id);
  return { programme, item, tier: findTier(world, programme, item, choice.flavor_id, choice.tier_id) };
}

function termsOf(member: Member, choice: Choice) {
  const { programme, item, tier } = chosen(member, choice);
  const flavor = item.flavors[choice.flavor_id];
  const payment = PAYMENT_OPTIONS.find(({ id }) => id === choice.payment_option_id);
  if (!flavor || !payment) throw refusal(404, 'supply_choice_not_found', 'Такого варианта нет.');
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

function deliveryTo(member: Member, choice: Choice, terms: Terms, point: CarrierPoint) {
  const { carrier_code, title, address_line, provider_point_type } = point;
  if (CARRIERS[carrier_code].option !== choice.delivery_option_id) {
    throw refusal(409, 'delivery_option_type_mismatch');
  }
  const { quote, delivery_fee_rub } = quoteDelivery(member.world, carrier_code, chosen(member, choice).tier);
  return {
    delivery_mode: 'pickup_point',
    delivery_pickup_point_snapshot: { carrier_code, title, address_line, provider_point_type },
    delivery_quote_snapshot: quote,
    total_payable_rub: terms.target_contribution_rub + delivery_fee_rub,
  };
}

/** The trainer has taken part since the first day of the plan. */
const SEEDED_CHOICES: Choice[] = [
  {
    program_id: 'mass_module',
    item_id: 'mass_gainer_standard',
    flavor_id: 'gainer_chocolate',
    tier_id: 'm',
    delivery_option_id: CARRIERS.ozon.option,
    payment_option_id: 'sbp',
  },
  {
    program_id: 'creatine_module',
    item_id: 'creatine_monohydrate',
    flavor_id: 'creatine_plain',
    tier_id: 'm',
    delivery_option_id: CARRIERS.fivepost.option,
    payment_option_id: 'card',
  },
];

/** Oldest first. */
export const enrollmentsOf = memberPart('enrollments', (member): Enrollment[] => {
  if (member.role !== 'trainer') return [];
  return SEEDED_CHOICES.map((choice) => {
    const point = HOME_POINTS.find(
      (each) => CARRIERS[each.carrier_code].option === choice.delivery_option_id,
    );
    const terms = termsOf(member, choice);
    return {
      id: `enr_${member.role}_${choice.program_id}`,
      status: 'active',
      choice,
      firstDay: localDayAt(Date.parse(member.createdAt)),
      terms,
      delivery: point && deliveryTo(member, choice, terms, point),
    };
  });
});

/** Reserves nothing: the app makes a new draft after every failure. */
export function draftEnrollment(member: Member, choice: Choice): Enrollment {
  checkStock(chosen(member, choice).tier);
  const enrollment: Enrollment = {
    id: member.world.newId('enr_'),
    status: 'draft',
    choice,
    firstDay: member.world.clock.today(),
    terms: termsOf(member, choice),
  };
  enrollmentsOf(member).push(enrollment);
  return enrollment;
}

export function findEnrollment(member: Member, id: string): Enrollment {
  const enrollment = enrollmentsOf(member).find((each) => each.id === id);
  if (!enrollment) throw refusal(404, 'supply_enrollment_not_found', 'Участие не найдено.');
  return enrollment;
}

export function deliverTo(member: Member, enrollment: Enrollment, point: CarrierPoint) {
  if (enrollment.status !== 'draft') throw refusal(409, 'supply_enrollment_closed', 'Участие уже оформлено.');
  enrollment.delivery = deliveryTo(member, enrollment.choice, enrollment.terms, point);
}

export const lastDayOf = ({ firstDay }: Enrollment) => addDays(firstDay, PERIOD_DAYS - 1);

export function enrollmentRecord(member: Member, enrollment: Enrollment) {
  const { id, status, firstDay, terms, delivery } = enrollment;
  return {
    enrollment_id: id,
    user_id: member.userId,
    status,
    ...terms,
    ...delivery,
    rules: RULES,
    period_start: formatDay(firstDay),
    period_end: formatDay(lastDayOf(enrollment)),
  };
}
