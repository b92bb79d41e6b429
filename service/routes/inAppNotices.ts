/*
 * Keeps a list of in-app notices for each member: `notifyInApp` adds to it for other code, and the
 * route reads it page by page.
 */
import { z } from 'zod';
import { wholeText } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { memberPart, type Member } from '../world/member';

interface Draft {
  title: string;
  event_type: string;
  payload?: { ward_id?: string };
}

/** Newest first. */
const inAppNoticesOf = memberPart(
  'inAppNotices',
  (): (Draft & { notification_id: string; created_at: string })[] => [],
);

/**
 * Adds at the front, which keeps the newest-first order that the route relies on, as it does not
 * sort.
 */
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
        // `total` counts the whole list, not the page: with 25 notices, limit 10 and offset 20
        // give 5 items and a total of 25. An offset past the end gives an empty page.
        return { items: all.slice(offset, offset + limit), total: all.length };
      },
    ),
  ],
};
