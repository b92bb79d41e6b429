import { requestAnswer } from '@/lib/api/requestJson';
import { bearerOf, observeMemberIdentity, type MemberIdentity } from '@/lib/session/memberIdentity';
import { appState } from '@/platform/appState';
import { crypto } from '@/platform/crypto';
import { keyValueStore } from '@/platform/keyValueStore';
import { links } from '@/platform/links';
import { createSourceTransport, type PendingSource, type SourceOutcome } from './sourceTransport';

const PENDING_KEY = 'velmo.partner.pending.v1';
const TIMEOUT_MS = 5000;
const FLUSH_EVERY_MS = 15_000;
const FINAL_REFUSALS: unknown[] = ['account_source_already_bound', 'placement_unavailable'];

async function sendSource(
  { code, request_id }: PendingSource,
  member: MemberIdentity,
): Promise<SourceOutcome> {
  const { ok, status, payload } = await requestAnswer('/attribution/source', {
    body: { code, request_id, channel: 'android' },
    headers: bearerOf(member),
    timeoutMs: TIMEOUT_MS,
  });
  if (ok) return 'done';
  return status === 409 && FINAL_REFUSALS.includes(payload.detail) ? 'terminal' : 'retry';
}

const transport = createSourceTransport({
  read: () => keyValueStore.get(PENDING_KEY),
  write: (text) => (text === null ? keyValueStore.remove(PENDING_KEY) : keyValueStore.set(PENDING_KEY, text)),
  uuid: crypto.randomUuid,
  send: sendSource,
});

/** Takes partner codes from the links that reach the app and reports them for the member who signs in. */
export function startSourceAttribution(): () => void {
  const capture = (link: string | null) => void (link && transport.capture(link));
  const flushInForeground = () => void (appState.isActive() && transport.flush());

  const stops = [
    observeMemberIdentity((identity) => void transport.bind(identity)),
    links.listen(capture),
    appState.subscribe(flushInForeground),
  ];
  const timer = setInterval(flushInForeground, FLUSH_EVERY_MS);
  links.getInitial().then(capture, () => {});

  return () => {
    stops.forEach((stop) => stop());
    clearInterval(timer);
    void transport.bind(null);
  };
}
