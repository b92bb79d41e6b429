import { clock, DAY_MS } from '@/lib/clock';
import { parseJson, readRecord } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import type { MemberIdentity } from '@/lib/session/memberIdentity';

const PARTNER_CODE = /^[a-z0-9][a-z0-9_-]{0,61}$/;
const REQUEST_ID = /^[0-9a-f-]{36}$/;
const MAX_AGE_MS = 7 * DAY_MS;

export interface PendingSource {
  code: string;
  /** The same in every send, so that the service can tell a repeat. */
  request_id: string;
  created: number;
  /** The first member who was signed in with it; it is sent for nobody else. */
  owner?: string;
}

/** "terminal" is a refusal that no repeat can change. */
export type SourceOutcome = 'done' | 'terminal' | 'retry';

interface SourceTransportOptions {
  read(): Promise<string | null>;
  /** Null removes the record. */
  write(text: string | null): Promise<void>;
  uuid(): string;
  send(source: PendingSource, identity: MemberIdentity): Promise<SourceOutcome>;
  now?(): number;
}

const isPartnerCode = (value: unknown): value is string =>
  typeof value === 'string' && PARTNER_CODE.test(value);

export function sourceCode(link: string): string | null {
  try {
    const [code, ...others] = new URL(link).searchParams.getAll('vmsrc');
    return isPartnerCode(code) && !others.length ? code : null;
  } catch {
    return null;
  }
}

/** Keeps the first partner code that reaches the phone until the service has settled it. Nothing here fails. */
export function createSourceTransport({ read, write, uuid, send, now = clock.now }: SourceTransportOptions) {
  const tasks = createSerialQueue();
  // Compared by identity: every bind makes a new one, also for the same member.
  let binding: MemberIdentity | null = null;

  // A failed task leaves the record as it was last stored, for the next flush.
  const enqueue = (task: () => Promise<void>) => tasks.run(task).catch(() => {});

  async function readPending(): Promise<PendingSource | null> {
    const { code, request_id, created, owner } = readRecord(parseJson(await read().catch(() => null)));
    if (!isPartnerCode(code) || typeof request_id !== 'string' || !REQUEST_ID.test(request_id)) return null;
    if (typeof created !== 'number' || !Number.isFinite(created) || now() - created > MAX_AGE_MS) return null;
    return { code, request_id, created, owner: owner ? String(owner) : undefined };
  }

  async function sendPending() {
    const noted = binding;
    if (!noted) return;
    const pending = await readPending();
    if (!pending || binding !== noted || (pending.owner && pending.owner !== noted.uid)) return;

    const owned = { ...pending, owner: noted.uid };
    await write(JSON.stringify(owned));
    if (binding !== noted) return;

    const outcome = await send(owned, noted);
    if (binding === noted && outcome !== 'retry') await write(null);
  }

  return {
    capture: (link: string) =>
      enqueue(async () => {
        const code = sourceCode(link);
        if (!code) return;
        if (!(await readPending())) await write(JSON.stringify({ code, request_id: uuid(), created: now() }));
        await sendPending();
      }),

    bind(identity: MemberIdentity | null) {
      binding = identity && { ...identity };
      return enqueue(sendPending);
    },

    flush: () => enqueue(sendPending),
  };
}
