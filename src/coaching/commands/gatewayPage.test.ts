import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { disk } from '@/platform/keyValueStore.memory';
import { deliverMeasurement } from '../progress/measurementDelivery';

const SAVE = 'POST /coaching/workspace/measurements';
const values = {
  weight_kg: 61,
  waist_cm: null,
  neck_cm: null,
  hip_cm: null,
  chest_cm: null,
  biceps_cm: null,
};

test.each([
  ['<html>Wi-Fi</html>', 1],
  ['', 0],
  [{ error: 'x' }, 0],
])('after a 403 with %j the measurement waits %i times', async (body, left) => {
  const service = startService();
  const { user_id: owner } = await signIn(service, 'ward');
  service.fault(SAVE, { status: 403, body } as never);
  const command = {
    request_id: '0b6f2c1e-6f0c-4f3a-9a64-3f9a0c0e7a12',
    measurement_day: '2026-03-11',
    base_revision: 0,
    values,
  };
  await expect(deliverMeasurement.deliver(owner, command as never)).rejects.toMatchObject({ status: 403 });
  await new Promise(setImmediate);
  expect([...disk.entries.keys()].filter((key) => key.includes('measurement.pending'))).toHaveLength(left);
});
