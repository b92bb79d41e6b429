/*
 * Keeps a member's parcels and moves them through their stages. A parcel begins as paid, built
 * from its enrollment; moveTo then changes status, dates, tracking and comment together, and
 * announce sends the push that belongs to the stage. New orders and later moves go through both
 * steps, whereas the seeded parcels use moveTo alone and so send nothing. The objects are changed
 * in place, so a caller's shipment and the one in the member's list have to be the same object.
 */
import { DAY_MS } from '@/lib/clock';
import { formatGrouped } from '@/lib/numbers';
import { memberPart, type Member } from '../member';
import { membershipOf } from '../membership/membership';
import { sendPush } from '../pushes';
import { enrollmentsOf, type Enrollment } from '../supply/enrollments';
import { pictureOf } from '../supply/pictures';

/** What a parcel goes through, in this order unless it goes wrong. */
export const STAGES = {
  paid: { status: 'paid', event: 'order_accepted' },
  assembling: { status: 'assembling', event: 'shipment_assembling' },
  assembled: { status: 'assembled', event: 'shipment_assembled' },
  dispatched: { status: 'in_transit', event: 'shipment_dispatched' },
  arrived: { status: 'ready_for_pickup', event: null },
  delivered: { status: 'delivered', event: 'shipment_delivered' },
  cancelled: { status: 'cancelled', event: 'shipment_cancelled' },
  returned: { status: 'returned', event: 'shipment_returned' },
} as const;

/**
 * Stages are finer than what is shown: the status that goes with dispatched, for one, is
 * in_transit.
 */
export type Stage = keyof typeof STAGES;

const CARRIER_TITLES = {
  ozon: 'Ozon',
  fivepost: '5Post',
  cdek: 'СДЭК',
  pochta: 'Почта России',
  boxberry: 'Boxberry',
};

type Carrier = keyof typeof CARRIER_TITLES;

const POINT_TYPES: Record<string, string> = {
  POSTAMAT: 'Постамат',
  TOBACCO: 'Касса',
  ISSUE_POINT: 'Пункт выдачи',
  PICKUP_POINT: 'Пункт выдачи',
};

type Point = Record<'title' | 'provider_point_type' | 'address_line', string>;

/** Where parcels go with the carriers that an order can't choose. */
const OTHER_POINTS: Partial<Record<Carrier, Point>> = {
  cdek: {
    title: 'СДЭК на Садовой',
    provider_point_type: 'ISSUE_POINT',
    address_line: 'Примерск, Садовая улица, 8',
  },
  pochta: { title: 'Отделение связи 3', provider_point_type: '', address_line: 'Примерск, улица Мира, 21' },
  boxberry: {
    title: 'Boxberry на Мира',
    provider_point_type: 'ISSUE_POINT',
    address_line: 'Примерск, улица Мира, 4',
  },
};

const AWAITS_DISPATCH = 'Ожидает передачи в доставку.';

/**
 * Makes the parcel in its first stage. Fields that are filled later start as undefined with a
 * wider type, so that moveTo can assign them.
 */
function parcel(member: Member, enrollment: Enrollment, carrier: Carrier, paidAt: string) {
  const { terms, delivery, recipient, choice } = enrollment;
  const { contact } = membershipOf(member);
  const title = CARRIER_TITLES[carrier];
  // A fixed point for the carrier wins over the one chosen in the order. For ozon and fivepost
  // there is no fixed one, and without a delivery the pickup fields stay undefined.
  const point = OTHER_POINTS[carrier] ?? delivery?.point;
  return {
    shipment_id: member.world.newId('shp_'),
    enrollment_id: enrollment.id,
    status: STAGES.paid.status as string,
    created_at: paidAt,
    paid_at: paidAt,
    dispatched_at: undefined as string | undefined,
    delivered_at: undefined as string | undefined,
    carrier_code: carrier,
    carrier: title,
    carrier_title: title,
    tracking_number: undefined as string | undefined,
    tracking_url: undefined as string | undefined,
    delivery_eta_text: delivery && `${delivery.quote.eta_min_days}–${delivery.quote.eta_max_days} дн.`,
    pickup_title: point?.title,
    pickup_point_type: POINT_TYPES[point?.provider_point_type ?? ''],
    pickup_address: point?.address_line,
    item_title: terms.item.title,
    program_title: terms.program.title,
    tier_title: terms.tier.title,
    flavor_title: terms.flavor.title,
    participation_volume_text: `${formatGrouped(terms.reservation_snapshot.package_weight_g)} г`,
    target_contribution_rub: terms.target_contribution_rub,
    preview_image: pictureOf(choice.flavor_id),
    payment_title: choice.payment_option_id,
    recipient_full_name: recipient?.name ?? contact.full_name,
    recipient_phone: recipient?.phone ?? contact.phone,
    comment: AWAITS_DISPATCH as string | undefined,
  };
}

/**
 * Taken from what parcel returns, so a field added there becomes part of the type.
 */
type Shipment = ReturnType<typeof parcel>;

/** Whose parcels have gone every way that a parcel can go: each carrier once, a stage for each group. */
const SEEDED: [
  enrollmentId: string,
  carrier: Carrier,
  stage: Stage,
  paidDaysAgo: number,
  stageDaysAgo: number,
][] = [
  ['enr_trainer_closed', 'cdek', 'returned', 16, 9],
  ['enr_trainer_closed', 'pochta', 'cancelled', 16, 15],
  ['enr_trainer_mass_module', 'ozon', 'delivered', 16, 12],
  ['enr_trainer_creatine_module', 'fivepost', 'dispatched', 16, 2],
  ['enr_trainer_mass_module', 'boxberry', 'paid', 1, 1],
];

export const shipmentsOf = memberPart('shipments', (member): Shipment[] => {
  if (member.role !== 'trainer') return [];
  const { world } = member;
  // Counted back from 06:00 UTC on the world's first day, so the seeded dates don't depend on the
  // running clock.
  const daysAgo = (days: number) =>
    new Date(Date.parse(`${world.firstDay}T06:00:00Z`) - days * DAY_MS).toISOString();
  return SEEDED.flatMap(([enrollmentId, carrier, stage, paid, since]) => {
    const enrollment = enrollmentsOf(member).find(({ id }) => id === enrollmentId);
    // A seeded row whose enrollment the member doesn't have gives no parcel.
    if (!enrollment) return [];
    const shipment = parcel(member, enrollment, carrier, daysAgo(paid));
    // These stages come after a dispatch, so that step is played first, three days earlier. The
    // ozon parcel is paid 16 days ago, dispatched 15 and delivered 12. Without it, moveTo would
    // take the delivery date as the dispatch date.
    if (stage === 'delivered' || stage === 'returned') moveTo(shipment, 'dispatched', daysAgo(since + 3));
    return moveTo(shipment, stage, daysAgo(since));
  });
});

/** Dates and status move together. */
function moveTo(shipment: Shipment, stage: Stage, at: string): Shipment {
  shipment.status = STAGES[stage].status;
  const hasLeft = ['dispatched', 'arrived', 'delivered', 'returned'].includes(stage);
  // Done once, at the first stage that means the parcel is on its way; later stages keep the
  // dispatch date and the tracking number.
  if (hasLeft && !shipment.dispatched_at) {
    // The number comes from the id, so the same id gives the same number. The last ten characters
    // are read as hexadecimal, cut to ten decimal digits and padded: a tail of 00000000ff is 255
    // and becomes 0000000255.
    const digits = Number.parseInt(shipment.shipment_id.slice(-10), 16) % 1e10;
    shipment.dispatched_at = at;
    shipment.tracking_number = String(digits).padStart(10, '0');
    // The comment said that the parcel was waiting for dispatch, which no longer holds.
    shipment.comment = undefined;
    // The app builds no link of its own for this carrier.
    if (shipment.carrier_code === 'fivepost') {
      shipment.tracking_url = `https://tracking.velmolab.example/5post/${shipment.tracking_number}`;
    }
  }
  if (stage === 'delivered') shipment.delivered_at = at;
  // The dates stay as they were: a cancellation shows in the status and the comment.
  if (stage === 'cancelled') shipment.comment = 'Заказ отменён, взнос возвращён.';
  return shipment;
}

function announce(member: Member, { shipment_id }: Shipment, stage: Stage) {
  const { event } = STAGES[stage];
  // The arrived stage has no event, so the parcel changes without a push.
  if (event) sendPush(member, event, { shipment_id });
}

/**
 * The parcel is moved before the push goes out, so it already has its new status by then. Which
 * stage may follow which is left to the caller.
 */
export function advance(member: Member, shipment: Shipment, stage: Stage) {
  moveTo(shipment, stage, member.world.clock.iso());
  announce(member, shipment, stage);
}

export function shipOrder(member: Member, enrollment: Enrollment) {
  // An order without a delivery goes by ozon.
  const carrier = enrollment.delivery?.point.carrier_code ?? 'ozon';
  const shipment = parcel(member, enrollment, carrier, member.world.clock.iso());
  // Appended, so new parcels come after the seeded ones, and listed before the push that carries
  // its id.
  shipmentsOf(member).push(shipment);
  announce(member, shipment, 'paid');
}
