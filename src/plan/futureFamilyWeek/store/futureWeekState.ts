/*
 * Describes what is known about one coming week and how that changes. Each function returns a new
 * state and leaves the given one alone. Refreshing and failing both carry the held snapshot along,
 * so a week once loaded stays available while it is asked for again and when that fails.
 */
import { firstText, readRecord } from '@/lib/read';
import type { FutureFamilyWeekPublicSnapshot } from './futureWeekSnapshot';

const MAX_ERROR_CHARS = 240;

type StatusWithSnapshot = 'ready_cached' | 'refreshing_cached' | 'promoted_display_pending_current';

export type FutureFamilyWeekState = Readonly<{
  status: 'empty' | 'error_empty' | 'refreshing_empty' | StatusWithSnapshot;
  /** False only while nothing has been done in the scope. */
  hydrated: boolean;
  snapshot: FutureFamilyWeekPublicSnapshot | null;
  /** Neither error is ever shown to the member. */
  refreshError: string;
  persistenceError: string;
}>;

export const EMPTY_STATE: FutureFamilyWeekState = {
  status: 'empty',
  hydrated: true,
  snapshot: null,
  refreshError: '',
  persistenceError: '',
};

export const INITIAL_STATE: FutureFamilyWeekState = { ...EMPTY_STATE, hydrated: false };

/**
 * Starts from EMPTY_STATE, so both errors of the earlier state are gone.
 */
export function readyState(snapshot: FutureFamilyWeekPublicSnapshot): FutureFamilyWeekState {
  return { ...EMPTY_STATE, status: 'ready_cached', snapshot };
}

export function promotedState(state: FutureFamilyWeekState): FutureFamilyWeekState {
  return { ...state, status: 'promoted_display_pending_current', refreshError: '' };
}

/**
 * Clears the last refresh error but keeps `persistenceError`, which a new request says nothing
 * about.
 */
export function refreshingState(state: FutureFamilyWeekState): FutureFamilyWeekState {
  const status = state.snapshot ? 'refreshing_cached' : 'refreshing_empty';
  return { ...state, status, hydrated: true, refreshError: '' };
}

export function failedState(state: FutureFamilyWeekState, error: unknown): FutureFamilyWeekState {
  const { code, message, name } = readRecord(error);
  // Code comes before message, and the thrown value itself comes late, for errors that are plain
  // text. The fixed last entry covers errors that give no text.
  const text = firstText(code, message, name, error, 'future_family_refresh_failed');
  // With a snapshot in hand a failure leads back to 'ready_cached'; only `refreshError` then tells
  // that it happened.
  const status = state.snapshot ? 'ready_cached' : 'error_empty';
  return { ...state, status, hydrated: true, refreshError: text.slice(0, MAX_ERROR_CHARS) };
}
