/*
 * Signs people in by a code sent to their email, and moves a member to a new address the same way.
 * Requesting stores the code with its address and its mover; confirming looks for a matching
 * entry, uses it up, and then moves, signs in or registers. Both steps work out the mover anew
 * from the token, so a code confirms only the purpose and member it was requested for.
 */
import { randomInt } from 'node:crypto';
import { z } from 'zod';
import { MINUTE_MS } from '@/lib/clock';
import { refusal, textRefusal } from '../frame/answer';
import { memberBehind } from '../frame/authorization';
import { DONE } from '../frame/controls';
import { text } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { addMember, emailOf, memberByEmail, openSession, refuseTokens } from '../world/accounts';
import { guestProfilesOf, isFreeGuestId } from '../world/guests';
import type { Member } from '../world/member';
import { changeContact } from '../world/membership/membership';
import { worldPart, type World } from '../world/world';

/**
 * Ten minutes are 600,000 ms; a code exactly that old still passes.
 */
const CODE_LIFE_MS = 10 * MINUTE_MS;

interface SentCode {
  verificationId: string;
  email: string;
  /** Who wants to move to this address; null for a sign-in. */
  mover: Member | null;
  code: string;
  sentAtMs: number;
  used: boolean;
}

/** Newest first. */
const sentCodesOf = worldPart('sentCodes', (): SentCode[] => []);

/**
 * Gives the latest code for the address, even one already used or expired.
 */
export function lastCodeSentTo(world: World, email: string): string {
  const sent = sentCodesOf(world).find((each) => each.email === email);
  if (!sent) throw refusal(404, 'no_code_sent');
  return sent.code;
}

const addressed = z.object({ email: text.lowercase(), purpose: z.enum(['login', 'change_email']) });
const headers = { authorization: z.string().optional() };

/** A change of address needs a token, and an address that is nobody else's. */
function moverOf(world: World, { email, purpose }: z.output<typeof addressed>, authorization?: string) {
  if (purpose === 'login') return null;
  const mover = memberBehind(world, authorization);
  // An address nobody has falls back to the mover and passes, as does the mover's own; only
  // another member's address is refused.
  if ((world.members.get(email) ?? mover) !== mover)
    throw textRefusal(409, 'Этот email уже привязан к другому аккаунту.');
  return mover;
}

/**
 * The old entry has to go while member.email still holds the old address. Done after the
 * assignment, the delete would remove the new entry and leave the old one behind.
 */
function move(member: Member, email: string): Member {
  member.world.members.delete(member.email);
  member.world.members.set(email, member);
  member.email = email;
  changeContact(member, { email });
  return member;
}

const requestCode = openRoute(
  'POST /auth/email/request-code',
  { headers, body: addressed },
  ({ world, headers: { authorization }, body }) => {
    const { email } = body;
    const mover = moverOf(world, body, authorization);
    if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw textRefusal(400, 'Проверьте адрес почты.');
    // The upper bound is exclusive, so codes run from 100000 to 999999: six digits with no leading
    // zero.
    const code = String(randomInt(100_000, 1_000_000));
    const verificationId = world.newId('ver_');
    sentCodesOf(world).unshift({
      verificationId,
      email,
      mover,
      code,
      sentAtMs: world.clock.now(),
      used: false,
    });
    world.sendCode(email, code);
    return { ok: true, verification_id: verificationId };
  },
);

/** A newcomer keeps the device's guest id, and with it what they typed as a guest. */
function register(world: World, email: string, deviceUserId: string | null | undefined) {
  // Without a device id, or with one that is no longer free, the newcomer gets an account with no
  // id passed in.
  if (!deviceUserId || !isFreeGuestId(world, deviceUserId)) return addMember(world, email);
  // The device holds the fuller copy, and sends it once it hears that no profile exists.
  guestProfilesOf(world).delete(deviceUserId);
  return addMember(world, email, { userId: deviceUserId });
}

const confirmCode = openRoute(
  'POST /auth/email/confirm-code',
  {
    headers,
    body: addressed.extend({ code: text, verification_id: text.nullish(), user_id: text.nullish() }),
  },
  ({ world, headers: { authorization }, body }) => {
    const asker = moverOf(world, body, authorization);
    // Entries are newest first, so the latest match wins. When no verification id is sent, that
    // condition compares the entry's id with itself and holds. For a sign-in both mover and asker
    // are null, so a code for changing the address does not match.
    const sent = sentCodesOf(world).find(
      ({ email, mover, verificationId, used, sentAtMs }) =>
        email === body.email &&
        mover === asker &&
        verificationId === (body.verification_id ?? verificationId) &&
        !used &&
        world.clock.now() - sentAtMs <= CODE_LIFE_MS,
    );
    if (!sent) throw textRefusal(400, 'Код устарел. Запросите новый.');
    if (sent.code !== body.code) throw textRefusal(400, 'Неверный код.');
    // Marked before the account is touched, so the same code cannot be confirmed again.
    sent.used = true;
    // A move always yields a member; a sign-in may find none, and only then is an account
    // registered and account_created true.
    const known = asker ? move(asker, body.email) : world.members.get(body.email);
    return { ...openSession(known ?? register(world, body.email, body.user_id)), account_created: !known };
  },
);

export const signInArea: Area = {
  routes: [
    requestCode,
    confirmCode,
    route('GET /auth/email/session', {}, ({ member }) => ({ user_id: member.userId })),
  ],
  controls: [
    openRoute('GET /__control/code', { query: { email: text } }, ({ world, query }) => ({
      code: lastCodeSentTo(world, emailOf(query.email)),
    })),
    openRoute(
      'POST /__control/refuse-tokens',
      { body: z.strictObject({ email: text, code: text }) },
      ({ world, body }) => {
        refuseTokens(memberByEmail(world, body.email), body.code);
        return DONE;
      },
    ),
  ],
};
