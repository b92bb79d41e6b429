/*
 * Holds the signed-in member's events in memory and posts them under that member's id. Binding an
 * identity opens a session, each emit adds an event and starts a flush, and a flush goes on as
 * long as its posts get something accepted. Screen, visibility and product are followed even with
 * nobody signed in, so that a later bind can open the session with them.
 */
import { clock } from '../clock';
import type { JsonRecord } from '../read';
import type { MemberIdentity } from '../session/memberIdentity';
import {
  ageMs,
  MAX_EVENTS_PER_POST,
  MAX_QUEUED_EVENTS,
  SENDABLE_AGE_MS,
  visibilityKind,
  type JourneyEmitter,
  type JourneyEvent,
  type JourneyKind,
  type JourneyOutcome,
  type JourneyStep,
} from './journeyEvent';
import type { JourneyScreen, ViewedProduct } from './journeyPaths';

interface MemberBatch {
  installation_id: string;
  expected_user_id: string;
  events: JourneyEvent[];
}

interface MemberJourneyOptions {
  /** Added to every event. */
  metadata: JsonRecord;
  uuid(): string;
  /** Gives the ids that the service has taken. */
  send(batch: MemberBatch, identity: MemberIdentity): Promise<unknown[]>;
}

export type MemberJourney = ReturnType<typeof createMemberJourney>;

/** The signed-in member's events. They never touch the disk and go when the member does. */
export function createMemberJourney({ metadata, uuid, send }: MemberJourneyOptions) {
  const installationId = uuid();
  let identity: MemberIdentity | null = null;
  let sessionId = '';
  let queue: JourneyEvent[] = [];
  let screen: JourneyScreen = 'other';
  let product: ViewedProduct | null = null;
  let lastVisibility: boolean | undefined;
  let sending = false;

  // Until visibility is first reported, the app counts as visible.
  const isVisible = () => lastVisibility ?? true;

  async function flush(): Promise<void> {
    // Kept for the whole post, since `identity` can change while the send is awaited.
    const sender = identity;
    if (sending || !sender) return;
    const events = queue.filter((event) => ageMs(event) < SENDABLE_AGE_MS).slice(0, MAX_EVENTS_PER_POST);
    if (!events.length) {
      // No event is young enough to send, so whatever is left has expired.
      queue = [];
      return;
    }

    sending = true;
    const batch = { installation_id: installationId, expected_user_id: sender.uid, events };
    const accepted = await send(batch, sender).catch((): unknown[] => []);
    // Cleared before the check of the uid; otherwise a change of member during the post would
    // block the new member's flushes for good.
    sending = false;
    if (identity?.uid !== sender.uid) return;

    const isAccepted = (event: JourneyEvent) => accepted.includes(event.event_id);
    queue = queue.filter((event) => !isAccepted(event));
    // Only progress earns another post at once; a service that takes nothing must not be hammered.
    if (events.some(isAccepted)) await flush();
  }

  function emit(
    kind: JourneyKind,
    step: JourneyStep = 'none',
    outcome: JourneyOutcome = 'none',
    extra: JsonRecord = {},
  ) {
    if (!identity) return;
    const event = { event_id: uuid(), session_id: sessionId, occurred_at: clock.nowIso() };
    // `extra` comes last, so a product view can report the screen as supply whatever screen is
    // current.
    queue = [...queue, { ...event, kind, screen, step, outcome, ...metadata, ...extra }].slice(
      -MAX_QUEUED_EVENTS,
    );
    void flush();
  }

  function emitProductView() {
    if (product && isVisible()) emit('product_view', 'none', 'none', { ...product, screen: 'supply' });
  }

  return {
    emit,
    flush,

    bind(next: MemberIdentity | null) {
      // For the same uid only the identity is replaced: later posts use the new one, while queue
      // and session go on. Null after null counts as the same too.
      const isSameMember = next?.uid === identity?.uid;
      identity = next;
      if (isSameMember) return;
      queue = [];
      // A new id also silences the emitters captured before, even when the member has just signed
      // out.
      sessionId = uuid();
      // In the background the session opens without events; the next change to visible then emits
      // the first one.
      if (!isVisible()) return;
      emit('app_foreground');
      emit('screen_view');
      emitProductView();
    },

    /** An emitter that falls silent when the member's session ends, for what is reported after a wait. */
    capture(): JourneyEmitter {
      const captured = sessionId;
      return (...event) => {
        if (sessionId === captured) emit(...event);
      };
    },

    product(next: ViewedProduct | null) {
      // Compared by content, because `productRoute` makes a new object on each call.
      if (JSON.stringify(next) === JSON.stringify(product)) return;
      product = next;
      emitProductView();
    },

    view(next: JourneyScreen) {
      if (next === screen) return;
      screen = next;
      emit('screen_view');
    },

    visibility(visible: boolean) {
      if (visible === lastVisibility) return;
      lastVisibility = visible;
      emit(visibilityKind(visible));
    },
  };
}
