/*
 * Collects journey events in a queue that is restored from storage once, saved as events join or
 * are accepted, and posted in batches. An emitted event waits for the restore, joins the end of
 * the queue and then starts a flush. The installation id is stored beside the queue and so
 * outlives a restart, while the session id lasts as long as this object.
 */
import { clock, DAY_MS } from '../clock';
import { isRecord, parseJson, readRecord } from '../read';
import { createSerialQueue } from '../serialQueue';
import {
  ageMs,
  MAX_EVENTS_PER_POST,
  MAX_QUEUED_EVENTS,
  SENDABLE_AGE_MS,
  visibilityKind,
  type JourneyEmitter,
  type JourneyEvent,
  type JourneyQueue,
  type QueuedEvent,
} from './journeyEvent';
import type { JourneyScreen } from './journeyPaths';

interface AnonymousBatch {
  installation_id: string;
  platform: string;
  events: QueuedEvent[];
}

interface JourneyTransport {
  uuid(): string;
  read(): Promise<string | null>;
  write(text: string): Promise<void>;
  /** Gives the ids that the service has taken. */
  send(batch: AnonymousBatch): Promise<unknown[]>;
}

const isQueuedEvent = (value: unknown): value is QueuedEvent =>
  isRecord(value) && typeof value.event_id === 'string' && typeof value.occurred_at === 'string';

/** Everybody's events, kept on the disk and tied to nothing but a random id of their own. */
export function createJourney({ uuid, read, write, send }: JourneyTransport, platform: string): JourneyQueue {
  const sessionId = uuid();
  const writes = createSerialQueue();
  // Provisional: a stored id takes its place during the restore, before anything is saved or sent.
  let id = uuid();
  let queue: QueuedEvent[] = [];
  let screen: JourneyScreen = 'other';
  let lastVisibility: boolean | undefined;
  let sending = false;
  let restoring: Promise<void> | undefined;

  async function restore() {
    const stored = readRecord(parseJson(await read().catch(() => null)));
    if (typeof stored.id !== 'string' || !Array.isArray(stored.queue)) return;
    id = stored.id;
    queue = stored.queue
      .filter(isQueuedEvent)
      .filter((event) => ageMs(event) < DAY_MS)
      .slice(-MAX_QUEUED_EVENTS);
  }

  // All callers share one promise, so the stored queue is read once and cannot overwrite events
  // added since.
  const restored = () => (restoring ??= restore());

  // The text is made at once, not when the write gets its turn, so each write holds the queue as
  // of its own call. If writing fails, the queue lives on in memory.
  function keep(events: QueuedEvent[]) {
    queue = events.slice(-MAX_QUEUED_EVENTS);
    const text = JSON.stringify({ id, queue });
    writes.run(() => write(text)).catch(() => {});
  }

  async function flush() {
    await restored();
    // The absolute value also drops events dated far ahead, as after the clock was set back. The
    // restore lets those through, because their age is negative.
    queue = queue.filter((event) => Math.abs(ageMs(event)) < SENDABLE_AGE_MS);
    // Nothing is awaited between this check and setting the flag, so two flushes cannot post the
    // same events side by side.
    if (sending || !queue.length) return;
    sending = true;
    try {
      const accepted = await send({
        installation_id: id,
        platform,
        events: queue.slice(0, MAX_EVENTS_PER_POST),
      });
      // Filters the present queue and not the posted slice, since events may have joined during
      // the send.
      keep(queue.filter((event) => !accepted.includes(event.event_id)));
    } catch {
      // The events stay for the next flush.
    } finally {
      sending = false;
    }
  }

  const emit: JourneyEmitter = (kind, step = 'none', outcome = 'none') => {
    // Built before the wait for the restore, so that it keeps the time and screen of the call.
    const event: JourneyEvent = {
      event_id: uuid(),
      session_id: sessionId,
      occurred_at: clock.nowIso(),
      kind,
      screen,
      step,
      outcome,
    };
    void restored().then(() => {
      keep([...queue, event]);
      return flush();
    });
  };

  return {
    emit,
    flush,
    view(next) {
      if (next === screen) return;
      screen = next;
      emit('screen_view');
    },
    visibility(visible) {
      if (visible === lastVisibility) return;
      lastVisibility = visible;
      emit(visibilityKind(visible));
    },
  };
}
