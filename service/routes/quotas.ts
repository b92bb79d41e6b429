/*
 * Serves a member's quotas twice from the same source: as a route and in the area's description.
 */
import { text } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { quotasOf } from '../world/quotas';

const listQuotas = route('GET /connections/quotas', { query: { user_id: text } }, ({ member }) =>
  quotasOf(member),
);

export const quotasArea: Area = {
  routes: [listQuotas],
  describe: (member) => ({ quotas: quotasOf(member) }),
};
