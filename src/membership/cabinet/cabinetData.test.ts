/*
 * Checks, with fake timers and a fake service, that cabinet data left offline by one failed record
 * recover after the service is back, even if the other record was answered late.
 */
import { onServiceBack } from '@/lib/api/serviceBack';
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createCabinetData } from './cabinetData';

test('a record that failed is asked for again, also when the other one was answered late', async () => {
  jest.useFakeTimers();
  const service = startService();
  await signIn(service);
  const data = createCabinetData();
  onServiceBack(() => void (data.get().offline && data.load()));

  service.fault('GET /membership/profile', { status: 500 });
  const status = service.hold('GET /membership/status');
  void data.load();
  // Holding the status for six seconds keeps the two answers well apart.
  await jest.advanceTimersByTimeAsync(6 * SECOND_MS);
  status.release();
  await jest.advanceTimersByTimeAsync(SECOND_MS);
  expect(data.get().offline).toBe(true);

  // Nothing calls load by hand from here on, so the recovery has to come through onServiceBack.
  await jest.advanceTimersByTimeAsync(MINUTE_MS);
  expect(data.get()).toMatchObject({ offline: false, record: { profile: { city: 'Примерск' } } });
});
