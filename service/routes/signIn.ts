import { randomInt } from 'node:crypto';
import { z } from 'zod';
import { MINUTE_MS } from '@/lib/clock';
import { refusal, textRefusal } from '../frame/answer';
import { DONE } from '../frame/controls';
import { text } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { addMember, emailOf, memberByEmail, openSession, refuseTokens } from '../world/accounts';
import { guestProfilesOf, isFreeGuestId } from '../world/guests';
import { worldPart, type World } from '../world/world';

const CODE_LIFE_MS = 10 * MINUTE_MS;

interface SentCode {
  verificationId: string;
  email: string;
  code: string;
  sentAtMs: number;
  used: boolean;
}

/** Newest first. */
const sentCodesOf = worldPart('sentCodes', (): SentCode[] => []);

export function lastCodeSentTo(world: World, email: string): string {
  const sent = sentCodesOf(world).find((each) => each.email === email);
  if (!sent) throw refusal(404, 'no_code_sent');
  return sent.code;
}

const login = z.object({ email: text.lowercase(), purpose: z.literal('login') });

const requestCode = openRoute(
  'POST /auth/email/request-code',
  { body: login },
  ({ world, body: { email } }) => {
    if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw textRefusal(400, 'Проверьте адрес почты.');
    const code = String(randomInt(100_000, 1_000_000));
    const verificationId = world.newId('ver_');
    sentCodesOf(world).unshift({ verificationId, email, code, sentAtMs: world.clock.now(), used: false });
    world.sendCode(email, code);
    return { ok: true, verification_id: verificationId };
  },
);

/** A newcomer keeps the device's guest id, and with it what they typed as a guest. */
function register(world: World, email: string, deviceUserId: string | null | undefined) {
  if (!deviceUserId || !isFreeGuestId(world, deviceUserId)) return addMember(world, email);
  // The device holds the fuller copy, and sends it once it hears that no profile exists.
  guestProfilesOf(world).delete(deviceUserId);
  return addMember(world, email, { userId: deviceUserId });
}

const confirmCode = openRoute(
  'POST /auth/email/confirm-code',
  { body: login.extend({ code: text, verification_id: text.nullish(), user_id: text.nullish() }) },
  ({ world, body }) => {
    const sent = sentCodesOf(world).find(
      ({ email, verificationId, used, sentAtMs }) =>
        email === body.email &&
        verificationId === (body.verification_id ?? verificationId) &&
        !used &&
        world.clock.now() - sentAtMs <= CODE_LIFE_MS,
    );
    if (!sent) throw textRefusal(400, 'Код устарел. Запросите новый.');
    if (sent.code !== body.code) throw textRefusal(400, 'Неверный код.');
    sent.used = true;
    return openSession(world.members.get(body.email) ?? register(world, body.email, body.user_id));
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
