/*
 * Binds a member to the first attribution source they send and shows its code in the description
 * of the world. A later request passes only with the same request_id.
 */
import { z } from 'zod';
import { textRefusal } from '../frame/answer';
import { route, type Area } from '../frame/route';
import { memberPart } from '../world/member';

const sourceSchema = z.object({
  code: z.string().regex(/^[a-z0-9][a-z0-9_-]{0,61}$/),
  request_id: z.guid(),
  channel: z.literal('android'),
});

const attributionOf = memberPart('attribution', (): { source?: z.output<typeof sourceSchema> } => ({}));

export const attributionArea: Area = {
  routes: [
    route('POST /attribution/source', { body: sourceSchema }, ({ member, body }) => {
      // Stores the body only if nothing is bound yet. A repeat therefore compares equal, and
      // another request_id gets 409 while the first source stays.
      const source = (attributionOf(member).source ??= body);
      if (source.request_id !== body.request_id) throw textRefusal(409, 'account_source_already_bound');
      return { ok: true };
    }),
  ],
  describe: (member) => ({ partner_code: attributionOf(member).source?.code ?? null }),
};
