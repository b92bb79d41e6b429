/*
 * Finds the session or member behind an Authorization header and refuses with 401 where there is
 * none.
 */
import type { Member } from '../world/member';
import type { Session, World } from '../world/world';
import { refusal } from './answer';

export function sessionBehind(world: World, authorization: string | undefined): Session {
  if (!authorization) throw refusal(401, 'user_auth_required');
  const session = world.sessions.get(authorization.replace(/^bearer /i, ''));
  // The lookup also finds a token sent without its prefix, so the prefix is tested separately.
  if (!session || !/^bearer /i.test(authorization)) throw refusal(401, 'invalid_token');
  if (session.refusedWith) throw refusal(401, session.refusedWith);
  return session;
}

export function memberBehind(world: World, authorization: string | undefined): Member {
  return sessionBehind(world, authorization).member;
}
