import type { DayReviewNarrative } from '../records/dayReviewNarrative';

interface Reviewed {
  narrative: DayReviewNarrative | null;
  submitted: boolean;
  stale: boolean;
}

/** What the overview says of a reading; null while there is none that fits the day. */
export function eveningSummary({ narrative, submitted, stale }: Reviewed) {
  if (!narrative || !submitted || stale) return null;
  const { headline, reveal_frame, advice, data_confidence, precision_line } = narrative;
  return {
    headline: headline || reveal_frame.body || 'Разбор дня готов',
    advice,
    confidence: data_confidence?.label || precision_line,
  };
}

/** A mark ends the sentence only before a capital letter: "в 7 ч. утра" goes on. */
export function eveningFirstSentence(text: string): string {
  const sentences = text.trim();
  const end = sentences.search(/[.!?]\s+[A-ZА-ЯЁ]/);
  return end < 0 ? sentences : sentences.slice(0, end + 1);
}

const USUAL_HOUR = 19;

export function eveningOpenTime(hour: number | null): string {
  const isHour = hour !== null && Number.isInteger(hour) && hour >= 0 && hour <= 23;
  return `${isHour ? hour : USUAL_HOUR}:00`;
}
