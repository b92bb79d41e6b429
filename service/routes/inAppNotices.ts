import { z } from 'zod';
import { DONE } from '../frame/controls';
import { text, wholeText } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { memberPart, type Member } from '../world/member';

const draftSchema = z.strictObject({
  title: text,
  event_type: text,
  payload: z.object({ ward_id: text.optional() }).optional(),
});
type Draft = z.output<typeof draftSchema>;

/** Newest first. */
const inAppNoticesOf = memberPart(
  'inAppNotices',
  (): (Draft & { notification_id: string; created_at: string })[] => [],
);

export function notifyInApp(member: Member, draft: Draft) {
  const { world } = member;
  inAppNoticesOf(member).unshift({
    ...draft,
    notification_id: world.newId('ntf_'),
    created_at: world.clock.iso(),
  });
}

export const inAppNoticesArea: Area = {
  routes: [
    route(
      'GET /notifications/me',
      { query: { channel: z.literal('in_app'), limit: wholeText(1, 100), offset: wholeText(0, 10_000) } },
      ({ member, query: { limit, offset } }) => {
        const all = inAppNoticesOf(member);
        return { items: all.slice(offset, offset + limit), total: all.length };
      },
    ),
  ],
  controls: [
    openRoute(
      'POST /__control/in-app-notices',
      { body: draftSchema.extend({ email: text }) },
      ({ world, body: { email, ...draft } }) => {
        notifyInApp(memberByEmail(world, email), draft);
        return DONE;
      },
    ),
  ],
};
