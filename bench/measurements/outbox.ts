import { pause } from '@/lib/clock';
import type { Bench, Measurement } from '../createBench';

/** A good mobile connection. */
const ROUND_TRIP_MS = 60;

function timeOutbox(bench: Bench, roundTripMs: number) {
  return bench.repeat('none', async ({ app, service }) => {
    await app.signInAs('solo');
    const answer = () => pause(roundTripMs).then(() => Response.json({ ok: true }));
    service.intercept('PUT /nutrition/shopping-list/week/item', answer, { times: Infinity });
    const module = await app.load<typeof import('../inPage/outbox')>('bench/inPage/outbox');
    return module.evaluate(({ queueAndSend }) => queueAndSend());
  });
}

export const measure: Measurement = async (bench) => {
  const mobile = await timeOutbox(bench, ROUND_TRIP_MS);
  const loopback = await timeOutbox(bench, 0);
  const sending = { unit: 'ms', target: { ratio: 1.3 } } as const;
  return [
    {
      name: 'Outbox: queue with 50 waiting, and read back',
      unit: 'ms',
      value: loopback.queue,
      target: { value: 16 },
    },
    {
      name: `Send 50 at ${ROUND_TRIP_MS} ms a request, beside them bare`,
      value: mobile.drain,
      beside: mobile.bare,
      ...sending,
    },
    { name: 'The same without any latency', value: loopback.drain, beside: loopback.bare, ...sending },
  ];
};
