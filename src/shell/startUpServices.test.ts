/*
 * Runs the start-up services under fake timers against an in-memory network, and counts the push
 * registrations that reach the service. Each test leaves its stop function in `stop`, and the hook
 * after each test calls it so that timers and subscriptions do not outlive their test.
 */
import { reportConnectionBack, setAppActive } from '@/platform/appState.memory';
import { network } from '@/platform/http.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { runStartUpServices } from './startUpServices';

const REGISTER = 'POST /push/register-token';

let service: TestService;
let stop: () => void;

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await signIn(service);
});

afterEach(() => stop());

test('a push registration that keeps failing is tried at 0, 3, 10 and 30 seconds', async () => {
  service.fault(REGISTER, { status: 500, times: 10 });
  stop = runStartUpServices(() => {});

  const attempts = [];
  // The waits add up to 2999, 3000, 9999, 10 000, 29 999, 30 000 and 630 000 ms. Each retry is
  // thus checked one millisecond before it is due and again when it is due, and the long last wait
  // shows that no fifth attempt follows.
  for (const waitMs of [2999, 1, 6999, 1, 19_999, 1, 600_000]) {
    await jest.advanceTimersByTimeAsync(waitMs);
    attempts.push(service.requests(REGISTER).length);
  }
  expect(attempts).toEqual([1, 2, 2, 3, 3, 4, 4]);
});

test.each([
  ['the network comes back', reportConnectionBack],
  ['the member returns to the app', () => setAppActive(true)],
])('after a start in a cellar the phone is registered when %s', async (_, happen) => {
  network.online = false;
  stop = runStartUpServices(() => {});
  // All four timed attempts fall within this minute, so the registration expected below can only
  // come from the event.
  await jest.advanceTimersByTimeAsync(60_000);

  network.online = true;
  happen();
  await jest.advanceTimersByTimeAsync(10);
  expect(service.requests(REGISTER)).toMatchObject([{ status: 200 }]);
});

test('once stopped, the services take no late policy and make no further attempt', async () => {
  service.fault(REGISTER, { status: 500, times: 10 });
  service.fault('GET /app/version-policy', { delayMs: 2000 });
  const onPolicy = jest.fn();
  stop = runStartUpServices(onPolicy);
  await jest.advanceTimersByTimeAsync(1000);

  stop();
  setAppActive(true);
  reportConnectionBack();
  await jest.advanceTimersByTimeAsync(60_000);
  expect(onPolicy).not.toHaveBeenCalled();
  // The one request is the attempt at 0 ms, made before the stop.
  expect(service.requests(REGISTER)).toHaveLength(1);
});
