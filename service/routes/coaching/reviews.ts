import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text, wholeText } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { refuseStale } from '../../world/coaching/access';
import { linkInForce, newRevision } from '../../world/coaching/links';
import { hasRudeWords } from '../../world/coaching/publicText';
import { averageStars, reviewsOf, shownReviews, type TrainerReview } from '../../world/coaching/reviews';
import type { Member } from '../../world/member';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const PAGE = 20;

const linkWith = (member: Member, trainerId: string) => {
  const link = linkInForce(member);
  return link?.trainer.userId === trainerId ? link : undefined;
};

const ownReview = (member: Member, trainerId: string) =>
  reviewsOf(member.world).find((each) => each.trainerId === trainerId && each.authorId === member.userId);

const listReviews = route(
  'GET /coaching/trainer-reviews',
  { query: { trainer_id: text, offset: wholeText(0, 10_000) } },
  ({ member, world, query: { trainer_id: trainerId, offset } }) => {
    const shown = shownReviews(world, trainerId);
    return {
      items: shown.slice(offset, offset + PAGE).map((review) => ({
        display_name: review.display_name,
        stars: review.stars,
        comment: review.comment,
        created_at: review.createdAt,
        ward_id: (member.userId === trainerId && review.authorId) || undefined,
      })),
      count: shown.length,
      average: averageStars(shown),
      next_offset: offset + PAGE < shown.length ? offset + PAGE : null,
    };
  },
);

const readOwn = route(
  'GET /coaching/trainer-reviews/mine',
  { query: { trainer_id: text } },
  ({ member, query }) => {
    const link = linkWith(member, query.trainer_id);
    const review = ownReview(member, query.trainer_id);
    return {
      can_publish: Boolean(link),
      link_id: link?.id,
      review: review
        ? {
            revision: review.revision,
            stars: review.stars,
            display_name: review.display_name,
            comment: review.comment,
            withdrawn: review.withdrawn,
            link_id: review.link_id,
          }
        : null,
    };
  },
);

const publish = route(
  'POST /coaching/trainer-reviews',
  {
    body: z.strictObject({
      request_id: requestId,
      trainer_id: text,
      link_id: text,
      base_revision: revision,
      stars: z.int(),
      display_name: z.string(),
      comment: z.string(),
      withdrawn: z.boolean(),
    }),
  },
  ({ member, world, body }) =>
    applyOnce(member, body, () => {
      const { request_id: _, trainer_id: trainerId, base_revision: base, ...content } = body;
      const earlier = ownReview(member, trainerId);
      const link = linkWith(member, trainerId);
      // Without the trainer an earlier review can still be hidden, but not published or changed.
      const known = content.withdrawn ? [link?.id, earlier?.link_id] : [link?.id];
      if (!known.includes(content.link_id)) throw refusal(409, 'coaching_not_linked');
      refuseStale(base, earlier?.revision ?? 0);
      const { stars, display_name: name, comment } = content;
      if (stars < 1 || stars > 5 || !name.trim() || name.length > 60 || comment.length > 2000) {
        throw refusal(422, 'coaching_review_invalid');
      }
      if (hasRudeWords(name, comment)) throw refusal(422, 'coaching_public_text_profanity');
      const review: TrainerReview = {
        ...content,
        trainerId,
        authorId: member.userId,
        revision: newRevision(member),
        createdAt: earlier?.createdAt ?? world.clock.iso(),
      };
      const all = reviewsOf(world);
      all.splice(earlier ? all.indexOf(earlier) : all.length, 1, review);
      return { revision: review.revision, replayed: false };
    }),
);

export const coachingReviewsArea: Area = { routes: coachingRoutes([listReviews, readOwn, publish]) };
