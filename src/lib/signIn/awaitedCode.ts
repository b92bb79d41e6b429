/**
 * Android often kills the app while the member reads their mail, so the address that a code went to is kept on the
 * disk. The code itself never is. Nothing here fails: at worst the member asks for another code.
 */
import { clock, MINUTE_MS } from '../clock';
import { parseJson, readRecord, readText } from '../read';
import { keyValueStore } from '@/platform/keyValueStore';

const KEY = 'velmo.auth.awaitedCode.v1';
const UNANSWERED_KEY = 'velmo.auth.unansweredCode.v1';
/** The service does not say how long a code lives. If this is too long, it refuses the code in clear words. */
const CODE_LIFE_MS = 15 * MINUTE_MS;

interface AwaitedCode {
  email: string;
  verificationId: string;
}

export async function rememberAwaitedCode(awaited: AwaitedCode): Promise<void> {
  await keyValueStore.set(KEY, JSON.stringify({ ...awaited, sentAtMs: clock.now() })).catch(() => {});
}

/** A confirmation with this guest's id got no answer, and may have made an account of it all the same. */
export async function rememberUnansweredCode(userId: string): Promise<void> {
  await keyValueStore.set(UNANSWERED_KEY, userId).catch(() => {});
}

export async function isOfUnansweredCode(userId: string): Promise<boolean> {
  return (await keyValueStore.get(UNANSWERED_KEY).catch(() => null)) === userId;
}

export async function forgetAwaitedCode(): Promise<void> {
  await keyValueStore.removeMany([KEY, UNANSWERED_KEY]).catch(() => {});
}

export async function readAwaitedCode(): Promise<AwaitedCode | null> {
  const text = await keyValueStore.get(KEY).catch(() => null);
  if (!text) return null;
  const { email, verificationId, sentAtMs } = readRecord(parseJson(text));
  if (readText(email) && Math.abs(clock.now() - Number(sentAtMs)) <= CODE_LIFE_MS) {
    return { email: readText(email), verificationId: readText(verificationId) };
  }
  await keyValueStore.remove(KEY).catch(() => {});
  return null;
}
