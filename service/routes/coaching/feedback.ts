import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { accessTo, refuseOtherConsent, refuseStale, trainerAccess } from '../../world/coaching/access';
import { feedbackOf, feedbackOn, REACTIONS } from '../../world/coaching/feedback';
import { consentOf, newRevision } from '../../world/coaching/links';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const readFeedback = route(
  'GET /coaching/workspace/feedback',
  { query: { ward_id: text, day: ymd } },
  ({ member, query }) => {
    const { ward, link } = accessTo(member, query.ward_id);
    const items = feedbackOn(ward, query.day);
    if (!link) return { items, can_edit: false };
    return {
      items: items.filter(({ link_id: id }) => id === link.id),
      can_edit: true,
      context: { link_id: link.id, consent_revision: consentOf(ward).revision },
    };
  },
);

const saveFeedback = route(
  'POST /coaching/workspace/feedback',
  {
    body: z.strictObject({
      request_id: requestId,
      ward_id: text,
      day: ymd,
      link_id: text,
      consent_revision: revision,
      base_revision: revision,
      reaction: z.enum(REACTIONS),
      comment: z.string(),
    }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const access = trainerAccess(member, body.ward_id);
      refuseOtherConsent(access, body);
      const { link_id, reaction, comment, day } = body;
      const others = feedbackOn(access.ward, day).filter((entry) => entry.link_id !== link_id);
      const earlier = feedbackOn(access.ward, day).find((entry) => entry.link_id === link_id);
      refuseStale(body.base_revision, earlier?.revision ?? 0);
      if (comment.length > 2000) throw refusal(422, 'coaching_feedback_invalid');
      const entry = { link_id, reaction, comment, revision: newRevision(member) };
      feedbackOf(access.ward).set(day, [entry, ...others]);
      return { revision: entry.revision };
    }),
);

export const coachingFeedbackArea: Area = { routes: coachingRoutes([readFeedback, saveFeedback]) };
