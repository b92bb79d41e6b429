/*
 * Builds the routes by which tests steer and inspect a running service. createService tries them
 * ahead of the areas' controls and keeps them apart from the app's routes, so control requests
 * meet no faults and are not recorded as attempts. Handlers read the service and its world at each
 * request and therefore see the state after a reset.
 */
import { z } from 'zod';
import type { Service } from '../createService';
import { memberByEmail } from '../world/accounts';
import { faultSchema } from './faults';
import { iso, text } from './fields';
import { appliedWrites } from './once';
import { openRoute, type Area, type Route } from './route';

export const CONTROL_PREFIX = '/__control/';
export const DONE = { ok: true };

/** The controls of the service as a whole; areas bring their own. */
export function serviceControls(service: Service, areas: Area[]): Route[] {
  return [
    openRoute(
      'POST /__control/reset',
      { body: z.strictObject({ now: iso.optional(), seed: text.optional() }) },
      ({ body }) => {
        service.reset(body);
        return DONE;
      },
    ),
    openRoute('POST /__control/clock', { body: z.strictObject({ now: iso }) }, ({ world, body }) => {
      world.clock.set(body.now);
      return DONE;
    }),
    openRoute('POST /__control/faults', { body: faultSchema }, ({ body }) => {
      service.faults.add(body);
      return DONE;
    }),
    openRoute('DELETE /__control/faults', {}, () => {
      service.faults.clear();
      return DONE;
    }),
    openRoute('GET /__control/requests', { query: { path: text.optional() } }, ({ query }) =>
      service.attempts.filter(({ path, lost }) => lost !== 'request' && path.startsWith(query.path ?? '')),
    ),
    openRoute('GET /__control/applications', {}, ({ world }) => {
      const counts: Record<string, number> = {};
      // Counts how often each request id was applied: an id that occurs twice gives 2, and one
      // never applied is absent.
      for (const { requestId } of appliedWrites(world)) counts[requestId] = (counts[requestId] ?? 0) + 1;
      return counts;
    }),
    openRoute('GET /__control/violations', {}, () => service.violations),
    openRoute('GET /__control/world', { query: { email: text } }, ({ world, query }) => {
      const member = memberByEmail(world, query.email);
      const basics = { user_id: member.userId, account_id: member.accountId, today: world.clock.today() };
      const revisions = { personal_revision: member.personalRevision };
      // Areas without a description add nothing, and a later area overwrites an equal key, even
      // one of the basics.
      return Object.assign({ ...basics, revisions }, ...areas.map((area) => area.describe?.(member)));
    }),
  ];
}
