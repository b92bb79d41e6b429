import { clock, DAY_MS, SECOND_MS } from '../clock';
import type { JourneyScreen } from './journeyPaths';

export const MAX_QUEUED_EVENTS = 100;
export const MAX_EVENTS_PER_POST = 20;
/** A little short of a day, so that an event is not yet a day old when it arrives. */
export const SENDABLE_AGE_MS = DAY_MS - 100 * SECOND_MS;

export type JourneyKind =
  'screen_view' | 'app_foreground' | 'app_background' | 'registration_step' | 'product_view';
export type JourneyStep = 'none' | 'email_request' | 'email_confirm' | 'application';
export type JourneyOutcome = 'none' | 'started' | 'succeeded' | 'failed';

export interface JourneyEvent {
  event_id: string;
  session_id: string;
  occurred_at: string;
  kind: JourneyKind;
  screen: JourneyScreen;
  step: JourneyStep;
  outcome: JourneyOutcome;
}

/** All that a queue needs to know of an event; the rest is only passed on. */
export type QueuedEvent = Pick<JourneyEvent, 'event_id' | 'occurred_at'>;

export type JourneyEmitter = (kind: JourneyKind, step?: JourneyStep, outcome?: JourneyOutcome) => void;

export interface JourneyQueue {
  emit: JourneyEmitter;
  view(screen: JourneyScreen): void;
  visibility(visible: boolean): void;
  /** Never fails. */
  flush(): Promise<void>;
}

/** Negative for an event dated in the future. */
export const ageMs = (event: QueuedEvent) => clock.now() - Date.parse(event.occurred_at);

export const visibilityKind = (visible: boolean) => (visible ? 'app_foreground' : 'app_background');
