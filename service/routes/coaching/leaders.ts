import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { wholeText } from '../../frame/fields';
import { openRoute, route, type Area } from '../../frame/route';
import { leadersOf, leadersTable, PERIOD_STATES } from '../../world/coaching/leaders';
import { standingOf } from '../../world/coaching/links';
import { coachingRoutes } from './coachingRoutes';

const readLeaders = route(
  'GET /coaching/leaders',
  { query: { period: wholeText(0, 1000).optional() } },
  ({ member, query }) => {
    if (standingOf(member).isBlocked) throw refusal(403, 'coaching_access_denied');
    const table = leadersTable(member, query.period);
    if (!table) throw refusal(404, 'coaching_period_not_found');
    return table;
  },
);

const changeState = openRoute(
  'POST /__control/coaching/leaders',
  { body: z.strictObject({ state: z.enum(PERIOD_STATES) }) },
  ({ world, body }) => Object.assign(leadersOf(world), body),
);

export const coachingLeadersArea: Area = {
  routes: coachingRoutes([readLeaders]),
  controls: [changeState],
};
