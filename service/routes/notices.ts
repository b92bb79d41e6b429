/*
 * Delivers notices to members and records how they react. A control route publishes a notice to
 * one member by email; the member then lists notices and sends receipts for them. A receipt may
 * confirm the notice, depending on its confirmation mode, and a confirmed notice drops out of the
 * normal list but stays in the history. All of it works on one list per member.
 */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { text, wholeText } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { memberPart } from '../world/member';

const receiptEvent = z.enum(['read', 'dismissed', 'acknowledged']);
type ReceiptEvent = z.output<typeof receiptEvent>;

/**
 * The modes include every receipt event by spreading the enum's options. A new event thus becomes
 * a mode too, and SETTLED_BY will not compile until it has an entry for it.
 */
const draftSchema = z.strictObject({
  email: text,
  title: text,
  message: text,
  action_label: text.optional(),
  action_url: text.optional(),
  is_active: z.boolean().default(true),
  confirmation_mode: z.enum(['none', 'read_or_dismissed', ...receiptEvent.options]).default('none'),
});

interface Notice extends Omit<z.output<typeof draftSchema>, 'email'> {
  notification_id: string;
  created_at: string;
  confirmed: boolean;
  receipt_events: Partial<Record<ReceiptEvent, true>>;
}

/**
 * Which receipts confirm a notice of each mode. With none the list is empty, so no receipt ever
 * confirms such a notice.
 */
const SETTLED_BY: Record<Notice['confirmation_mode'], ReceiptEvent[]> = {
  none: [],
  read: ['read'],
  dismissed: ['dismissed'],
  acknowledged: ['acknowledged'],
  read_or_dismissed: ['read', 'dismissed'],
};

/** Newest first. */
const noticesOf = memberPart('notices', (): Notice[] => []);

/**
 * Filters before it slices, so offset counts visible notices: offset 10 with limit 5 gives the
 * 11th to the 15th. Confirming a notice between two reads moves the later ones up by one.
 */
const listNotices = route(
  'GET /membership/notifications',
  {
    query: {
      user_id: text,
      limit: wholeText(1, 100),
      offset: wholeText(0, 10_000).default(0),
      history: z.literal('true').optional(),
    },
  },
  ({ member, query: { limit, offset, history } }) => ({
    items: noticesOf(member)
      .filter((notice) => history || (notice.is_active && !notice.confirmed))
      .slice(offset, offset + limit),
  }),
);

const takeReceipt = route(
  'POST /membership/notifications/:id/receipt',
  { params: { id: z.string().startsWith('ntf_').max(200) }, body: z.object({ event: receiptEvent }) },
  ({ member, params, body: { event } }) => {
    const notice = noticesOf(member).find((each) => each.notification_id === params.id);
    if (!notice) throw refusal(404, 'notification_not_found');
    // Recorded even when the event does not settle the notice; sending it again changes nothing.
    notice.receipt_events[event] = true;
    // Once true it stays true. A read_or_dismissed notice is confirmed by read, and a later
    // acknowledged does not undo that.
    notice.confirmed ||= SETTLED_BY[notice.confirmation_mode].includes(event);
    return { ok: true };
  },
);

/**
 * The email only finds the member; it is split off so that the stored notice does not carry it.
 */
const publishNotice = openRoute('POST /__control/notices', { body: draftSchema }, ({ world, body }) => {
  const { email, ...draft } = body;
  const notice: Notice = {
    ...draft,
    notification_id: world.newId('ntf_'),
    created_at: world.clock.iso(),
    confirmed: false,
    receipt_events: {},
  };
  noticesOf(memberByEmail(world, email)).unshift(notice);
  return notice;
});

export const noticesArea: Area = {
  routes: [listNotices, takeReceipt],
  controls: [publishNotice],
  describe: (member) => ({ notices: noticesOf(member) }),
};
