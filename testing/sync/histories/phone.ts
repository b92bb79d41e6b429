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

async function misbehave(mishap: Mishap, carryOut: () => Promise<Response>): Promise<Response> {
  if (typeof mishap === 'number') return Response.json({ detail: { code: 'injected' } }, { status: mishap });
  if (mishap === 'loseRequest') throw new ConnectionLost('request');
  await carryOut();
  if (mishap === 'silence') return never();
  throw new ConnectionLost('answer');
}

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
    mishaps: [] as Mishap[],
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
    const mishap = isOfOutbox(request) ? phone.mishaps.shift() : undefined;
    const { url, method, headers } = request;
    const carryOut = () => serve(new Request(url, { method, headers, body: body || undefined }));

    await pause(ONE_WAY_MS);
    const response = await (mishap ? misbehave(mishap, carryOut) : carryOut());
    await pause(ONE_WAY_MS);
    if (!network.online) throw new ConnectionLost('answer');
    return response;
  };
  return phone;
}
