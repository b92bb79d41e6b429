/*
 * Reads a trainer's public reviews page by page, reads the signed-in member's own review of that
 * trainer, and saves it. Every request names its owner, reads included, so none goes out for
 * somebody else after a change of account. What the two kinds of review share is read by one
 * helper, and each method adds its own fields. The revision of the own review serves as the base
 * of the next save.
 */
import { isRecord, type JsonRecord, readRecords, readText, readWholeNumber } from '@/lib/read';
import { type CoachingSend, soundReply, withQuery } from './coachingSend';
import { readRevision } from './records/figures';
import { type CoachingSaveReceipt, readSaveReceipt } from './records/receipts';

export interface TrainerReview {
  display_name: string;
  /** 1 to 5. */
  stars: number;
  comment: string;
  created_at: string;
  ward_id: string;
}

export interface TrainerReviewPage {
  items: TrainerReview[];
  /** Of all published reviews. */
  count: number;
  /** Null without reviews. */
  average: number | null;
  /**
   * To be passed to `list` as its `offset`; null when the reply names no further one.
   */
  next_offset: number | null;
}

export interface OwnTrainerReview {
  /**
   * Separate from `review`: either may be there without the other.
   */
  can_publish: boolean;
  /** The present one, empty when there is none. */
  link_id: string;
  review: {
    revision: number;
    stars: number;
    display_name: string;
    comment: string;
    withdrawn: boolean;
    link_id: string;
  } | null;
}

export interface TrainerReviewCommand {
  request_id: string;
  trainer_id: string;
  link_id: string;
  /** 0 for a first review. */
  base_revision: number;
  stars: number;
  display_name: string;
  comment: string;
  /** Hides the review. */
  withdrawn: boolean;
}

/** What wards say of a trainer in public. The owner is whoever is signed in. */
export function createTrainerReviewClient(send: CoachingSend) {
  return {
    async list(owner: string, trainerId: string, offset = 0): Promise<TrainerReviewPage> {
      const path = withQuery('trainer-reviews', { trainer_id: trainerId, offset });
      const reply = soundReply(await send(path, undefined, owner), isPage, 'Не удалось прочитать рейтинг.');
      // The average keeps its null by a branch of its own, since `Number(null)` is 0 and would
      // show a trainer without reviews as rated zero. The fallback of `count` is for the types
      // only, as `isPage` has checked it.
      return {
        items: readRecords(reply.items).map((review) => ({
          ...readOpinion(review),
          created_at: readText(review.created_at),
          ward_id: readText(review.ward_id),
        })),
        count: readWholeNumber(reply.count) ?? 0,
        average: reply.average === null ? null : Number(reply.average),
        next_offset: readWholeNumber(reply.next_offset),
      };
    },

    async mine(owner: string, trainerId: string): Promise<OwnTrainerReview> {
      // `in` asks for the key and lets null through: null means that there is no review yet, while
      // a missing key makes the reply unsound.
      const { can_publish, link_id, review } = soundReply(
        await send(withQuery('trainer-reviews/mine', { trainer_id: trainerId }), undefined, owner),
        (reply) => typeof reply.can_publish === 'boolean' && 'review' in reply,
        'Не удалось прочитать отзыв.',
      );
      return {
        can_publish: can_publish === true,
        link_id: readText(link_id),
        review: isRecord(review)
          ? {
              ...readOpinion(review),
              revision: readRevision(review.revision),
              withdrawn: review.withdrawn === true,
              link_id: readText(review.link_id),
            }
          : null,
      };
    },

    async save(owner: string, command: TrainerReviewCommand): Promise<CoachingSaveReceipt> {
      // Used for both checks, so either failure reads the same to the member.
      const otherwise = 'Проверьте результат публикации.';
      const reply = await send('trainer-reviews', command, owner);
      // A saved review has revision 1 at least, as 0 stands for none. A missing revision fails
      // too: `Number(undefined)` is NaN, and NaN >= 1 is false.
      return readSaveReceipt(
        soundReply(reply, ({ revision }) => Number(revision) >= 1, otherwise),
        otherwise,
      );
    },
  };
}

/**
 * Unreadable stars become 0, which lies outside the scale of 1 to 5 and so can't be mistaken for a
 * rating.
 */
const readOpinion = (review: JsonRecord) => ({
  display_name: readText(review.display_name),
  stars: readWholeNumber(review.stars) ?? 0,
  comment: readText(review.comment),
});

/**
 * An average of 0 is refused; a trainer without reviews needs null. So `{ items: [], count: 0,
 * average: null }` passes, and the same with `average: 0` doesn't. Single reviews aren't looked at
 * here: `readOpinion` gives their flawed fields a fallback.
 */
const isPage = ({ items, count, average }: JsonRecord): boolean =>
  Array.isArray(items) &&
  Number.isSafeInteger(count) &&
  Number(count) >= 0 &&
  (average === null || (typeof average === 'number' && average >= 1 && average <= 5));
