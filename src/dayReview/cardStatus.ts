import { hasCompleteDayReviewAnswers } from '@/lib/dayReview/dayReviewAnswers';
import type { DayReviewCard } from './records/dayReviewCard';

export type ReviewStatus = 'locked' | 'ready' | 'submitted' | 'stale';

const FRESHNESS_REASONS = new Map([
  ['nutrition_changed', 'изменилось отмеченное питание'],
  ['movement_changed', 'изменились шаги или цель движения'],
  ['training_changed', 'изменился статус тренировки'],
  ['derived_signals_changed', 'изменился общий сценарий дня'],
  ['evidence_basis_changed', 'изменилась база фактов'],
]);

/** What follows from today's card. Without one the evening counts as locked. */
export function cardStatusOf(card: DayReviewCard | null) {
  const review = card?.existing_review ?? null;
  const savedAnswers = review?.answers ?? null;
  const freshness = card?.review_freshness;
  const unlocked = card?.unlocked === true;
  const submitted = hasCompleteDayReviewAnswers(savedAnswers);
  /** The day has changed since it was read. An outdated reading is not shown, nor are its facts. */
  const stale = submitted && freshness?.needs_refresh === true;
  const evidence = (!stale && review?.evidence) || card?.evidence || null;
  const feedback = savedAnswers?.review_feedback ?? null;
  const targetSteps = evidence?.movement.target_steps ?? 0;

  return {
    status: statusOf(unlocked, submitted, stale),
    unlocked,
    submitted,
    stale,
    savedAnswers,
    evidence,
    narrative: stale ? null : (review?.narrative ?? card?.preview_narrative ?? null),
    feedback,
    /** The latest choice of any kind, or empty. */
    feedbackValue: feedback?.last_value || feedback?.value || '',
    suggestedTargetSteps: targetSteps > 0 ? targetSteps : null,
    refreshAvailable: !!freshness?.current_evidence_fingerprint && freshness.refresh_available,
    freshnessReason: (freshness?.reason_codes ?? [])
      .flatMap((code) => FRESHNESS_REASONS.get(code) ?? [])
      .join(', '),
    /** Whether the member is asked what shaped the day, before the service says it. */
    asksOwnVersion: card?.experience.variant === 'self_hypothesis',
  };
}

/** A saved evening counts as such also on a card that is locked. */
function statusOf(unlocked: boolean, submitted: boolean, stale: boolean): ReviewStatus {
  if (stale) return 'stale';
  if (submitted) return 'submitted';
  return unlocked ? 'ready' : 'locked';
}
