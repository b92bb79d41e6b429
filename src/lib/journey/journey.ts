/** The app's one tracker: every event goes to the anonymous queue and, for a member, to theirs too. */
import { appInfo } from '@/platform/appInfo';
import { crypto } from '@/platform/crypto';
import { keyValueStore } from '@/platform/keyValueStore';
import { requestJson } from '../api/requestJson';
import { readList } from '../read';
import type { AuthHeaders } from '../session/authSession';
import { bearerOf, observeMemberIdentity } from '../session/memberIdentity';
import { createJourney } from './anonymousJourney';
import type { JourneyEmitter, JourneyQueue } from './journeyEvent';
import { productRoute } from './journeyPaths';
import { createMemberJourney, type MemberJourney } from './memberJourney';

const JOURNEY_KEY = 'velmo.journey.v1';
const PLATFORM = 'android';
const TIMEOUT_MS = 5000;

export const collectionEnabled = true;
const memberEnabled = true;

/**
 * Passes each call on to both queues. Each makes its own event ids and follows the screen for
 * itself, so one action has a different id in either queue. Without `withMember` the member's
 * queue is never called, not even by `capture`.
 */
export function combine(anonymous: JourneyQueue, member: MemberJourney, withMember: boolean) {
  const queues: JourneyQueue[] = withMember ? [anonymous, member] : [anonymous];
  const both: JourneyQueue = {
    emit: (...event) => queues.forEach((queue) => queue.emit(...event)),
    view: (screen) => queues.forEach((queue) => queue.view(screen)),
    visibility: (visible) => queues.forEach((queue) => queue.visibility(visible)),
    flush: async () => void (await Promise.all(queues.map((queue) => queue.flush()))),
  };

  /** An emitter whose events reach the member's queue only while the present session lasts. */
  function capture(): JourneyEmitter {
    // The member's session is fixed here, when `capture` is called, and not when the emitter is
    // used. The anonymous part has no such limit and goes on after a sign-out.
    const emitters = withMember ? [anonymous.emit, member.capture()] : [anonymous.emit];
    return (...event) => emitters.forEach((emit) => emit(...event));
  }

  return { ...both, capture };
}

/**
 * Both queues treat a rejection as nothing accepted, so after a timeout or a refusal the events
 * stay for a later post.
 */
async function postEvents(path: string, batch: object, failure: string, headers: AuthHeaders = {}) {
  const reply = await requestJson(path, {
    body: batch,
    headers,
    timeoutMs: TIMEOUT_MS,
    // Without this list a queue could not tell which events to let go.
    accept: ({ accepted_event_ids }) => Array.isArray(accepted_event_ids),
    refusal: () => failure,
  });
  return readList(reply.accepted_event_ids);
}

function appMetadata() {
  const { version, buildNumber } = appInfo.build();
  return { platform: PLATFORM, app_version: version, build_number: buildNumber };
}

const anonymousJourney = createJourney(
  {
    uuid: crypto.randomUuid,
    read: () => keyValueStore.get(JOURNEY_KEY),
    write: (text) => keyValueStore.set(JOURNEY_KEY, text),
    send: (batch) => postEvents('/journey/events', batch, 'telemetry_unavailable'),
  },
  PLATFORM,
);

export const memberJourney = createMemberJourney({
  metadata: appMetadata(),
  uuid: crypto.randomUuid,
  // The token comes from the identity handed over with the batch and not from whoever is signed in
  // by then, so it fits the batch's `expected_user_id`.
  send: (batch, member) =>
    postEvents('/journey/member-events', batch, 'journey_unavailable', bearerOf(member)),
});

export const journey = combine(anonymousJourney, memberJourney, memberEnabled);

let followsSession = false;

/** From the first call on, the member's queue belongs to whoever is signed in. */
export function bindJourneyToSession() {
  // `journeyFetch` calls this for each step it records; the flag keeps those calls from adding one
  // observer after another.
  if (followsSession) return;
  followsSession = true;
  observeMemberIdentity(memberJourney.bind);
}

/**
 * Reaches the member's queue only. A path that is no product page gives null, which ends the
 * visit, so the same product counts again when it is reopened.
 */
export function observeProductRoute(path: string) {
  memberJourney.product(productRoute(path));
}
