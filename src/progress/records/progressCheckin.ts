/*
 * Turns one raw check-in into a record with all its fields, where an unanswered number is null and
 * a missing text is empty. Body measurements and feelings are read by name lists, so the types and
 * the readers grow together.
 */
import { firstText, type JsonRecord, readLenientNumber, readRecord, readText } from '@/lib/read';
import { type BodyFields, readBodyFields } from './bodyFields';

const FEELINGS = ['sleep_1_5', 'adherence_1_5', 'hunger_1_5', 'mood_1_5', 'energy_1_5'] as const;

type Feeling = (typeof FEELINGS)[number];

/** An evening ("daily") or a weekly report ("weekly"). */
export interface ProgressCheckin extends BodyFields, Record<Feeling, number | null> {
  date: string;
  /** The moment it was saved, or empty. */
  ts: string;
  /**
   * In lower case, so that `Daily` and `daily` compare as equal.
   */
  kind: string;
  source: string;
  plan_cycle_id: string;
  steps: number | null;
  notes: string;
}

/** The last evenings at a glance. */
export interface CheckinTrends {
  /**
   * Null where no evening gave a figure.
   */
  avg: Record<Feeling | 'steps', number | null>;
  last: ProgressCheckin | null;
}

export function readProgressCheckin(value: JsonRecord): ProgressCheckin {
  // `type` stands in when `kind` has no text.
  return {
    date: readText(value.date),
    ts: readText(value.ts),
    kind: firstText(value.kind, value.type).toLowerCase(),
    source: readText(value.source).toLowerCase(),
    plan_cycle_id: readText(value.plan_cycle_id),
    ...readBodyFields(value),
    ...readFeelings(value),
    notes: readText(value.notes),
  };
}

function readFeelings(value: unknown): CheckinTrends['avg'] {
  const record = readRecord(value);
  // `fromEntries` forgets the key names. The cast holds because every feeling and `steps` gets an
  // entry, if only null.
  return Object.fromEntries(
    [...FEELINGS, 'steps'].map((name) => [name, readLenientNumber(record[name])]),
  ) as CheckinTrends['avg'];
}
