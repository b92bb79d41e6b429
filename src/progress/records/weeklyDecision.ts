/*
 * Reads the service's judgement of a week: why it was set up as it was, and how the body responds.
 * `readWeeklyDecision` splits the answer into these two halves and gives each to its own reader,
 * so one can be missing without harm to the other. The index reader also serves the plan, which
 * carries an index of its own. A half that is no record is null; within a half, missing texts are
 * empty, missing lists are empty and missing numbers are null.
 */
import { isRecord, readLenientNumber, readRecord, readRecords, readText, readTexts } from '@/lib/read';

/** Why the service set a week up as it did. Lists of sentences, each perhaps empty. */
export interface ProgressStrategyExplanation {
  title: string;
  summary: string;
  training_detail_lines: string[];
  food_detail_lines: string[];
  /**
   * Read separately from the two `_detail_lines` lists above; neither fills in for the other.
   */
  details: { training: string[]; food: string[] };
  facts: string[];
  decision_lines: string[];
  preview_lines: string[];
  next_actions: string[];
}

export interface ResponseFactor {
  id: string;
  label: string;
  tone: string;
  /**
   * Null is a factor without a score, which is not the same as a score of 0.
   */
  score: number | null;
  score_label: string;
  summary: string;
}

/** How well the body responds to the plan, as the service sees it. */
export interface BodyResponseIndex {
  /**
   * May have a fraction; rounding is left to whoever shows it.
   */
  percent: number | null;
  confidence_percent: number | null;
  progress_verdict: { title: string; body: string };
  strategy_names: { week_title: string; nutrition_title: string; training_title: string };
  summary: string;
  next_action: string;
  /**
   * Null when the service says nothing of quality. When it does, the level may still be empty and
   * the score null.
   */
  data_quality: { overall_level: string; overall_score: number | null } | null;
  /** Only those that have a label. */
  factor_cards: ResponseFactor[];
}

/** The service's word on the current week. */
export interface WeeklyDecision {
  progress_strategy_explanation: ProgressStrategyExplanation | null;
  body_response_index: BodyResponseIndex | null;
}

/**
 * Never null itself, whatever comes in: a value that is no record gives a decision with both
 * halves null.
 */
export function readWeeklyDecision(value: unknown): WeeklyDecision {
  const decision = readRecord(value);
  return {
    progress_strategy_explanation: readStrategyExplanation(decision.progress_strategy_explanation),
    body_response_index: readBodyResponseIndex(decision.body_response_index),
  };
}

export function readStrategyExplanation(value: unknown): ProgressStrategyExplanation | null {
  if (!isRecord(value)) return null;
  // Without `details` both of its lists are empty, so they can be walked through unchecked.
  const details = readRecord(value.details);
  return {
    title: readText(value.title),
    summary: readText(value.summary),
    training_detail_lines: readTexts(value.training_detail_lines),
    food_detail_lines: readTexts(value.food_detail_lines),
    details: { training: readTexts(details.training), food: readTexts(details.food) },
    facts: readTexts(value.facts),
    decision_lines: readTexts(value.decision_lines),
    preview_lines: readTexts(value.preview_lines),
    next_actions: readTexts(value.next_actions),
  };
}

/**
 * Null only when there is no record at all. An index with a percent of 0 is a real answer, so test
 * for null and not for a falsy percent.
 */
export function readBodyResponseIndex(value: unknown): BodyResponseIndex | null {
  if (!isRecord(value)) return null;
  // Verdict and names fall back to empty records and so are always there with empty texts, unlike
  // the quality, which keeps its null.
  const verdict = readRecord(value.progress_verdict);
  const names = readRecord(value.strategy_names);
  const quality = value.data_quality;
  // The cards are filtered after reading, by the label as read. Of two cards where the second has
  // only an id, the first stays and the second goes. The order of the rest is kept, which matters
  // to callers that show only the first few.
  return {
    percent: readLenientNumber(value.percent),
    confidence_percent: readLenientNumber(value.confidence_percent),
    progress_verdict: { title: readText(verdict.title), body: readText(verdict.body) },
    strategy_names: {
      week_title: readText(names.week_title),
      nutrition_title: readText(names.nutrition_title),
      training_title: readText(names.training_title),
    },
    summary: readText(value.summary),
    next_action: readText(value.next_action),
    data_quality: isRecord(quality)
      ? {
          overall_level: readText(quality.overall_level),
          overall_score: readLenientNumber(quality.overall_score),
        }
      : null,
    factor_cards: readRecords(value.factor_cards)
      .map((card) => ({
        id: readText(card.id),
        label: readText(card.label),
        tone: readText(card.tone),
        score: readLenientNumber(card.score),
        score_label: readText(card.score_label),
        summary: readText(card.summary),
      }))
      .filter((card) => card.label),
  };
}
