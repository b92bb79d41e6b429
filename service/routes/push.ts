/*
 * Takes in the push tokens of Android phones and reports them with a member's pushes. The token
 * map belongs to the whole world, not to one member: the POST route writes to it, and the
 * description filters it down to the entries whose owner is the member asked about.
 */
import { z } from 'zod';
import { text } from '../frame/fields';
import { route, type Area } from '../frame/route';
import type { Member } from '../world/member';
import { pushesOf } from '../world/pushes';
import { worldPart } from '../world/world';

/** A token belongs to whoever registered it last, so a former member's notices stop coming to that phone. */
const pushOwnersOf = worldPart('pushOwners', () => new Map<string, Member>());

/**
 * The key itself must be sent; only its value may be null.
 */
const fact = z.string().nullable();

const registrationSchema = z.object({
  provider: text,
  token: text,
  platform: z.literal('android'),
  device_id: z.string().startsWith('appdev_'),
  device_name: text,
  app_id: z.literal('com.velmolab.app'),
  app_version: text,
  metadata: z.object({
    source: z.literal('mobile_boot'),
    device_brand: fact,
    device_model_name: fact,
    os_name: fact,
    os_version: fact,
  }),
});

export const pushArea: Area = {
  routes: [
    route('POST /push/register-token', { body: registrationSchema }, ({ world, member, body }) => {
      // Of the whole registration only the token and its member are kept.
      pushOwnersOf(world).set(body.token, member);
      return { ok: true };
    }),
  ],
  describe: (member) => ({
    push_tokens: [...pushOwnersOf(member.world)]
      .filter(([, owner]) => owner === member)
      .map(([token]) => token),
    pushes: pushesOf(member),
  }),
};
