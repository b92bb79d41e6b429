/*
 * Tests the hook that decides whether start-up may run and whether the deletion banner shows. The
 * hook is rendered with a path, as the app would do it, against a test service and an in-memory
 * disk. Tests move it along by changing the path, the account, the app's state or by asking for a
 * retry, and then let a few rounds of timers pass. Held requests and slow reads freeze a run
 * midway, so that the state in between can be seen.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useEffect } from 'react';
import {
  ACCOUNT_DELETION_RECOVERY_RETRY_EVENT,
  PENDING_ACCOUNT_DELETION_KEY as MARKER_KEY,
  persistPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { confirmedMarker, requestingMarker } from '@/lib/accountDeletion/pendingAccountDeletion.fixture';
import { appEvents } from '@/platform/appEvents';
import { setAppActive } from '@/platform/appState.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { useDeletionGate } from './useDeletionGate';

const REQUEST = 'POST /account-deletion-requests';

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await signIn(service, 'solo');
});

/** Does something, then lets a few rounds of reading, answering and drawing pass. */
async function after(step: () => unknown = () => {}) {
  // The step is started but not awaited, so one that depends on a held request cannot block the
  // test. The short rounds that follow let its results reach the hook.
  await act(async () => void step());
  for (let round = 0; round < 4; round++) await act(() => jest.advanceTimersByTimeAsync(10));
}

async function openApp() {
  const onStart = jest.fn();
  const { result, rerender } = renderHook(
    (path: string) => {
      const gate = useDeletionGate(path, 0);
      // Depends on running alone, so it counts how often start-up is let go and not how often the
      // hook renders.
      useEffect(() => void (gate.running && onStart()), [gate.running]);
      return gate;
    },
    { initialProps: '/' },
  );
  await after();
  // The gate is a function because result.current changes with each render; a stored value would
  // go stale.
  return { gate: () => result.current, onStart, goTo: (path: string) => after(() => rerender(path)) };
}

const askForRetry = () => after(() => appEvents.emit(ACCOUNT_DELETION_RECOVERY_RETRY_EVENT));

// A new path under the same account does not start anything again, while a new account does once
// the app becomes active. After a retry, running stays true through a change of account, so the
// count remains at 2.
test('start-up runs afresh for each account, until the first retry', async () => {
  const { gate, onStart, goTo } = await openApp();
  await goTo('/plan');
  expect(onStart).toHaveBeenCalledTimes(1);

  await signIn(service, 'ward');
  await after(() => setAppActive(true));
  expect(onStart).toHaveBeenCalledTimes(2);

  await askForRetry();
  await signIn(service, 'trainer');
  await goTo('/profile');
  expect(onStart).toHaveBeenCalledTimes(2);
  expect(gate().running).toBe(true);
});

// A purge ends the recovery but does not let start-up go. The new path begins another run, which
// clears the purged state, finds no marker and lets start-up through.
test('start-up waits for a stored deletion, and after the purge for the next run of the gate', async () => {
  await persistPendingAccountDeletion(requestingMarker);
  const request = service.hold(REQUEST);
  const { gate, onStart, goTo } = await openApp();
  expect(gate().banner).toMatchObject({ error: null });

  await after(request.release);
  expect(gate()).toEqual({ running: false, purged: true, banner: false });
  expect(onStart).not.toHaveBeenCalled();

  await goTo('/welcome');
  expect(gate()).toEqual({ running: true, purged: false, banner: false });
});

test('the confirmed deletion of another member shows nothing, sends nothing and removes nothing', async () => {
  await signIn(service, 'ward');
  await persistPendingAccountDeletion(confirmedMarker);
  // Lets the sign-in finish its writes, so the snapshot below differs only if the gate changes
  // something.
  await after();
  const before = [...disk.entries];

  const { gate } = await openApp();

  expect(gate()).toEqual({ running: true, purged: false, banner: false });
  expect(service.attempts(REQUEST)).toEqual([]);
  expect([...disk.entries]).toEqual(before);
});

// A failed recovery lets start-up run as well: the banner is shown beside a working app and does
// not block it.
test('a confirmed deletion keeps its banner when its owner’s session is gone', async () => {
  await persistPendingAccountDeletion(confirmedMarker);
  await signOut();
  const { gate } = await openApp();
  expect(gate()).toMatchObject({ running: true, banner: { error: { code: 'status_unavailable' } } });
});

// On the sign-in page the banner would cover the very step it asks for, so it hides there and
// comes back on leaving. Putting it off lasts longer, until a retry is asked for.
test('the banner of a failure stays away from the sign-in, and when put off until the next retry', async () => {
  await persistPendingAccountDeletion(requestingMarker);
  service.fault(REQUEST, { status: 401, code: 'account_deletion_recent_auth_required', times: 2 });
  const { gate, goTo } = await openApp();
  expect(gate()).toMatchObject({ running: true, banner: { error: { canReauthenticate: true } } });

  await goTo('/auth/email');
  expect(gate().banner).toBe(false);
  await goTo('/');
  const { banner } = gate();
  if (!banner) throw new Error('The banner did not come back');

  await after(banner.onDismiss);
  expect(gate().banner).toBe(false);
  await askForRetry();
  expect(gate().banner).toMatchObject({ error: { code: 'recent_auth_required' } });
});

// Reading '{' fails, and a failed read keeps the marker last read. At first that is null, so there
// is nobody to show the error to. After a good read the owner is known, and the same damage brings
// up the banner.
test('a damaged marker holds nothing up, and is shown only to whom it was known to belong', async () => {
  disk.entries.set(MARKER_KEY, '{');
  const { gate } = await openApp();
  expect(gate()).toMatchObject({ running: true, banner: false });

  await persistPendingAccountDeletion(confirmedMarker);
  await askForRetry();
  disk.entries.set(MARKER_KEY, '{');
  await askForRetry();
  expect(gate().banner).toMatchObject({
    error: { code: 'unknown', message: expect.stringContaining('повреждён') },
  });
});

describe('a run that a newer one has overtaken', () => {
  // The second run is stuck reading the marker when the first run's request fails. The first is no
  // longer the latest, so its failure is dropped: no banner appears, and start-up stays held until
  // the second run has read the marker.
  test('neither lets start-up go nor reports its failure', async () => {
    await persistPendingAccountDeletion(requestingMarker);
    const request = service.hold(REQUEST, 'request');
    const { gate, goTo } = await openApp();

    await signIn(service, 'ward');
    let finishReading = () => {};
    const slowRead = new Promise<void>((resolve) => (finishReading = resolve));
    // Delays only disk access that involves the marker; the rest of the app reads and writes as
    // usual.
    disk.before = ({ keys }) => (keys.includes(MARKER_KEY) ? slowRead : undefined);
    await goTo('/profile');
    await after(request.lose);
    expect(gate()).toEqual({ running: false, purged: false, banner: false });

    await after(finishReading);
    expect(gate()).toEqual({ running: true, purged: false, banner: false });
  });

  // The retry joins the recovery already under way. The first run may no longer report the result,
  // but the second receives the same one, so the purge is noticed after a single request.
  test('hands its recovery over instead of having it sent twice', async () => {
    await persistPendingAccountDeletion(requestingMarker);
    await service.control('POST /__control/deletion-statuses', { statuses: ['completed'] });
    const request = service.hold(REQUEST, 'request');
    const { gate } = await openApp();

    await askForRetry();
    await after(request.release);

    expect(gate().purged).toBe(true);
    expect(service.attempts(REQUEST)).toHaveLength(1);
  });
});
