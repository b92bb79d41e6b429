/*
 * Collects app journey events in batches, from anonymous installations and from signed-in members.
 * Both routes pass their events to accept, which writes them into one map held per world and
 * answers with the ids it took. The control route reads that same map back, so events from the two
 * sources appear there side by side, told apart by user_id.
 */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { iso, text } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { worldPart, type World } from '../world/world';

const MAX_BATCH = 20;

const eventFields = {
  event_id: z.guid(),
  session_id: z.guid(),
  occurred_at: iso,
  kind: z.enum(['screen_view', 'app_foreground', 'app_background', 'registration_step', 'product_view']),
  screen: z.enum([
    'auth',
    'membership',
    'checkout',
    'orders',
    'coaching',
    'profile',
    'progress',
    'plan',
    'supply',
    'today',
    'menu',
    'welcome',
    'other',
  ]),
  step: z.enum(['none', 'email_request', 'email_confirm', 'application']),
  outcome: z.enum(['none', 'started', 'succeeded', 'failed']),
};

/** By event id, so that an event sent again counts once. */
const eventsOf = worldPart('journeyEvents', () => new Map<string, object>());

/**
 * An id sent again replaces the stored event, user_id included: sent anonymously first and by a
 * member later, it ends up with the member's id. The answer echoes the batch as it came, so an id
 * listed twice in it is returned twice but stored once.
 */
function accept(world: World, events: { event_id: string }[], userId: string | null) {
  for (const event of events) eventsOf(world).set(event.event_id, { ...event, user_id: userId });
  return { accepted_event_ids: events.map((event) => event.event_id) };
}

const anonymousEvents = openRoute(
  'POST /journey/events',
  {
    // Nothing in these may tell who sent them: no token, and no field beyond the listed ones.
    headers: { authorization: z.never().optional() },
    body: z.strictObject({
      installation_id: text,
      platform: z.literal('android'),
      events: z.array(z.strictObject(eventFields)).max(MAX_BATCH),
    }),
  },
  ({ world, body }) => accept(world, body.events, null),
);

const memberEvents = route(
  'POST /journey/member-events',
  {
    body: z.object({
      installation_id: text,
      expected_user_id: text,
      events: z.array(z.looseObject(eventFields)).max(MAX_BATCH),
    }),
  },
  ({ world, member, body }) => {
    // Checked before accept, so a batch meant for another account is refused whole and nothing of
    // it is stored.
    if (body.expected_user_id !== member.userId) throw refusal(403, 'foreign_user_forbidden');
    return accept(world, body.events, member.userId);
  },
);

export const journeyArea: Area = {
  routes: [anonymousEvents, memberEvents],
  controls: [openRoute('GET /__control/journey-events', {}, ({ world }) => [...eventsOf(world).values()])],
};
