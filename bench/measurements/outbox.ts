import { pause } from '@/lib/clock';
import type { Measurement } from '../createBench';
import type { SlowPhone } from '../slowPhone';

/** A good mobile connection. */
const ROUND_TRIP_MS = 60;
const SENDING = { unit: 'ms', target: { ratio: 1.3 } } as const;

const signInWithLatency =
  (roundTripMs: number) =>
  async ({ app, service }: SlowPhone) => {
    await app.signInAs('solo');
    const answer = () => pause(roundTripMs).then(() => Response.json({ ok: true }));
    service.intercept('PUT /nutrition/shopping-list/week/item', answer, { times: Infinity });
  };

async function timeOutbox({ app, slowly }: SlowPhone) {
  const module = await app.load<typeof import('../inPage/outbox')>('bench/inPage/outbox');
  return slowly(() => module.evaluate(({ queueAndSend }) => queueAndSend()));
}

export const measure: Measurement = async (bench) => [
  ...(await bench.rounds({
    subject: 'none',
    // Fifty requests in a row even out by themselves.
    count: 1,
    prepare: signInWithLatency(ROUND_TRIP_MS),
    async round(phone) {
      const { drain, bare } = await timeOutbox(phone);
      const name = `Outbox: send 50 at ${ROUND_TRIP_MS} ms a request, beside them bare`;
      return [{ name, value: drain, beside: bare, ...SENDING }];
    },
  })),
  ...(await bench.rounds({
    subject: 'none',
    count: 3,
    prepare: signInWithLatency(0),
    async round(phone) {
      const { queue, drain, bare } = await timeOutbox(phone);
      return [
        { name: 'The same without any latency', value: drain, beside: bare, ...SENDING },
        { name: 'Queue with 50 waiting, and read back', unit: 'ms', value: queue, target: { value: 16 } },
      ];
    },
  })),
];
