import { readLenientNumber, readText, readTexts } from '@/lib/read';
import { listOf, number, optional, record, yes } from './shape';

const noteFields = { title: readText, body: readText };
const tonedNoteFields = { ...noteFields, tone: readText };

export const readNote = record(noteFields);
export const readTonedNote = record(tonedNoteFields);

/** How far a reading of the day can be trusted. */
const readDataConfidence = record({
  level: readText,
  label: readText,
  guidance: readText,
  confirmed_meals_count: readLenientNumber,
  logging_quality_1_5: readLenientNumber,
  missing_meals_count: readLenientNumber,
});

/** What today's reading and the days of the archive have in common. */
export const readingBlocks = {
  headline: readText,
  reason: readText,
  advice: readText,
  data_confidence: optional(readDataConfidence),
  /** The facts of the day in their order. */
  chaos_chain: readTexts,
  personal_features: readTexts,
  similar_days: listOf(
    record({
      ymd: readText,
      day_type: readText,
      /** In percent. */
      similarity_score: number,
      similarity_reason: readText,
    }),
  ),
  behavior_signature: record({ title: readText, driver: readText, risk: readText, leverage: readText }),
  story_arc: optional(
    record({ title: readText, setup: readText, turn: readText, resolution: readText, hidden_cost: readText }),
  ),
  causal_map: optional(
    record({
      title: readText,
      headline: readText,
      steps: listOf(record({ ...tonedNoteFields, id: readText, label: readText, evidence: readText })),
      pivot: readNote,
      next: readNote,
    }),
  ),
  deep_reading: optional(
    record({
      title: readText,
      headline: readText,
      confidence_label: readText,
      /** A word or a share of 1. Without any confidence there is nothing to say, so 0 is empty. */
      confidence: (value: unknown) => readText(value || ''),
      evidence_trail: listOf(record({ ...noteFields, kind: readText })),
      nuance: listOf(readTonedNote),
      layers: listOf(readTonedNote),
    }),
  ),
};

/** What the member's ratings have taught the service about talking to them. */
const readVoiceProfile = record({
  title: readText,
  headline: readText,
  total_feedback: readLenientNumber,
  next_prompt: readText,
  traits: listOf(record({ ...tonedNoteFields, id: readText, label: readText })),
  calibration_directive: record({
    active: yes,
    tone: readText,
    reason_label: readText,
    title: readText,
    next_question: readText,
    claim_rule: readText,
    summary: readText,
  }),
});

/** The service's reading of a day. Texts that it left out are empty. */
export type DayReviewNarrative = ReturnType<typeof readDayReviewNarrative>;

export const readDayReviewNarrative = record({
  ...readingBlocks,
  reveal_frame: record({ body: readText }),
  why_cards: listOf(readNote),
  precision_line: readText,
  /** The member's own version of the day beside the service's. */
  self_hypothesis_frame: optional(
    record({ relation: readText, user_label: readText, card_label: readText, body: readText }),
  ),
  remember_days: listOf(record({ ...noteFields, ymd: readText })),
  tactical_notes: readTexts,
  voice_profile: optional(readVoiceProfile),
});
