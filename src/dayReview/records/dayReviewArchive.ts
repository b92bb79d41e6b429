import {
  firstText,
  readLenientNumber,
  readList,
  readRecord,
  readRecords,
  readText,
  readTexts,
} from '@/lib/read';
import { readEveningScales } from './storedAnswers';
import { readDayMacros } from './dayEvidence';
import { readingBlocks, readNote, readTonedNote } from './dayReviewNarrative';
import { readReviewFeedback } from './reviewFeedback';
import { amount, listOf, optional, record, yes } from './shape';

/** One saved day. */
export type DayReviewArchiveItem = ReturnType<typeof readArchiveItem>;

const readArchiveItem = record({
  ...readingBlocks,
  ymd: readText,
  day_type: readText,
  macros: readDayMacros,
  movement: record({ steps: amount }),
  training: record({ completed: yes }),
  /** The evening's answers, 1 to 5. */
  answer_metrics: readEveningScales,
  map_accuracy: readText,
  fast_carb_examples: readTexts,
  missing_meal_slots: (value: unknown) => readList(value).map(missingMealSlotText).filter(Boolean),
  archive_highlights: listOf(readTonedNote),
  review_feedback: optional(readReviewFeedback),
});

/** The name of a meal that was not logged: a text, or a record that holds it. */
function missingMealSlotText(slot: unknown): string {
  if (typeof slot === 'string') return slot;
  const { label, meal_slot } = readRecord(slot);
  return firstText(label, meal_slot);
}

const tonedDays = { title: readText, tone: readText, count: readLenientNumber, days: readTexts };

/** The member's portrait, drawn from the saved days. */
export type ArchiveUserProfile = ReturnType<typeof readUserProfile>;

const readUserProfile = record({
  headline: readText,
  archetype: readText,
  title: readText,
  confidence: readText,
  days_observed: readLenientNumber,
  evidence: listOf(record({ label: readText, value: readText, hint: readText })),
  leverage: readText,
  condition_lenses: listOf(
    record({
      ...tonedDays,
      id: readText,
      trigger: readText,
      shift: readText,
      read: readText,
      watch: readText,
    }),
  ),
  counterexamples: listOf(record({ ymd: readText, tone: readText, title: readText, body: readText })),
  challenge: record({ title: readText, body: readText, checks: readTexts }),
  strengths: readTexts,
  risks: readTexts,
  communication: readText,
  privacy_line: readText,
});

/**
 * Entries that the member can open. `id` is never empty: without one of its own, an entry goes by its title or its
 * place, so that it stays open when the archive is loaded again.
 */
const openableList =
  <Entry extends object>(read: (value: unknown) => Entry) =>
  (value: unknown) =>
    readRecords(value).map((entry, index) => ({
      ...read(entry),
      id: firstText(entry.id, entry.title, index),
    }));

const readExperiment = record({
  title: readText,
  basis_title: readText,
  body: readText,
  hypothesis: readText,
  trigger: readText,
  success_metric: readText,
  evening_question: readText,
  checklist: readTexts,
});

/** What the saved days say together. */
export type DayReviewArchiveBrief = ReturnType<typeof readArchiveBrief>;

const readArchiveBrief = record({
  title: readText,
  headline: readText,
  user_profile: optional(readUserProfile),
  clusters: openableList(record({ ...tonedDays, why: readText })),
  pattern_memory: record({
    title: readText,
    headline: readText,
    cards: openableList(
      record({ ...tonedDays, breaks: listOf(readNote), helps: listOf(readNote), next_probe: readText }),
    ),
  }),
  condition_comparisons: listOf(
    record({ ...tonedDays, id: readText, lens: readText, body: readText, read: readText, watch: readText }),
  ),
  depth_note: optional(readNote),
  signals: listOf(readTonedNote),
  weekly_experiment: optional(readExperiment),
  /** Stands in for a missing weekly experiment. */
  next_move: optional(readExperiment),
});

/** The newest day first. */
export interface DayReviewArchive {
  items: DayReviewArchiveItem[];
  brief: DayReviewArchiveBrief | null;
}

export const EMPTY_ARCHIVE: DayReviewArchive = { items: [], brief: null };

/** Without a list of days there is no archive, whatever else the service says. */
export function readDayReviewArchive(value: unknown): DayReviewArchive {
  const { items, brief } = readRecord(value);
  if (!Array.isArray(items)) return EMPTY_ARCHIVE;
  return {
    items: readRecords(items).map(readArchiveItem),
    brief: optional(readArchiveBrief)(brief),
  };
}
