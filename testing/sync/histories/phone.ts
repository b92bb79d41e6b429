import { pause } from '@/lib/clock';
import { createSerialQueue } from '@/lib/serialQueue';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { ConnectionLost } from '@service/frame/faults';
import type { Mishap, StorageFault } from './steps';

const ONE_WAY_MS = 25;
const SLOWEST_STORAGE_MS = 4;

const never = () => new Promise<never>(() => {});

/** Park and Miller's generator: a history must run the same way every time, or it could not be shortened. */
function chanceFrom(seed: number) {
  let state = seed + 1;
  return () => (state = (state * 48271) % 2147483647) / 2147483647;
}

const isOfOutbox = ({ method, url }: Request) => method !== 'GET' || url.includes('reconciliation_week_key');

const OUTAGES = [503, 429, 502, 504];

const gatewayPage = (status: number) => new Response('<html>Gateway</html>', { status });

async function misbehave(mishap: Mishap, carryOut: () => Promise<Response>): Promise<Response> {
  if (typeof mishap === 'number') return Response.json({ detail: { code: 'injected' } }, { status: mishap });
  if (mishap === 'loseRequest') throw new ConnectionLost('request');
  // Some gateways refuse with a status that is final when the service gives it.
  if (mishap === 'gateway') return gatewayPage(403);
  await carryOut();
  if (mishap === 'lateGateway') return gatewayPage(504);
  if (mishap === 'silence') return never();
  throw new ConnectionLost('answer');
}

export type Phone = ReturnType<typeof createPhone>;

/** Gives the stores and the network of the test's phone their delays, and the faults that a history orders. */
export function createPhone(seed: number) {
  let diskTurns = createSerialQueue();
  const phone = {
    chance: chanceFrom(seed),
    clockOffMs: 0,
    /** The app has been killed, and waits to be started again. */
    isDead: false,
    writesUntilKill: Infinity,
    storageFault: null as StorageFault | null,
    hasDiskFailed: false,
    /** Of the requests by which changes are sent. */
    mishaps: [] as Mishap[],
    /** So many of the other requests meet a gateway. */
    readsToFail: 0,
    /** Sees every request as it leaves the app, whatever becomes of it. */
    onRequest: (_request: Request, _body: string) => {},

    revive() {
      phone.isDead = false;
      diskTurns = createSerialQueue();
    },

    heal() {
      phone.clockOffMs = 0;
      phone.writesUntilKill = Infinity;
      phone.storageFault = null;
      phone.mishaps = [];
      phone.readsToFail = 0;
      network.online = true;
    },
  };

  async function reachStorage({ kind, keys = [] }: { kind: string; keys?: readonly string[] }) {
    await pause(Math.floor(phone.chance() * SLOWEST_STORAGE_MS));
    const access = kind === 'set' || kind === 'remove' ? 'write' : 'read';
    if (access === 'write' && phone.writesUntilKill-- === 0) phone.isDead = true;
    if (phone.isDead) return never();
    const fault = phone.storageFault;
    const isAimedAt = fault?.access === access && (!fault.ofOutbox || keys.join().includes('outbox'));
    if (!isAimedAt || fault.skip-- !== 0) return;
    phone.hasDiskFailed = true;
    throw new Error('disk I/O error');
  }
  // Only the key-value store promises to carry out its calls in the order made.
  disk.before = (access) => diskTurns.run(() => reachStorage(access));
  vault.before = reachStorage;

  const serve = network.server;
  network.server = async (request) => {
    const body = await request.text();
    phone.onRequest(request, body);
    const isRead = !isOfOutbox(request);
    const mishap = isRead ? undefined : phone.mishaps.shift();
    const { url, method, headers } = request;
    const carryOut = () => serve(new Request(url, { method, headers, body: body || undefined }));

    await pause(ONE_WAY_MS);
    if (isRead && phone.readsToFail > 0) return gatewayPage(OUTAGES[phone.readsToFail-- % OUTAGES.length]!);
    const response = await (mishap ? misbehave(mishap, carryOut) : carryOut());
    await pause(ONE_WAY_MS);
    if (!network.online) throw new ConnectionLost('answer');
    return response;
  };
  return phone;
}
