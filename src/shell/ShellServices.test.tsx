import { Stack } from 'expo-router';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { useSyncExternalStore } from 'react';
import { createStore } from '@/lib/createStore';
import { notificationCentre } from '@/platform/notifications.memory';
import { AppText } from '@/ui/AppText';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { ShellServices } from './ShellServices';

const POLICY = 'GET /app/version-policy';

const running = createStore(false);
let service: TestService;

const wait = () => act(() => jest.advanceTimersByTimeAsync(1000));

function Layout() {
  return (
    <>
      <Stack />
      <ShellServices running={useSyncExternalStore(running.subscribe, running.get)} />
    </>
  );
}

function start() {
  const Blank = () => null;
  const Shipments = () => <AppText>Отправления</AppText>;
  renderRouter({ _layout: Layout, index: Blank, '(tabs)/more/delivery': Shipments });
}

async function passHeadStart() {
  await wait();
  await wait();
}

async function setRunning(value: boolean) {
  act(() => running.set(value));
  await wait();
}

beforeEach(async () => {
  jest.useFakeTimers();
  running.set(false);
  service = startService();
  await signIn(service);
});

test('the tap that started the app is followed after the first screen’s head start, even while start-up waits', async () => {
  const payload = { user_id: 'usr_solo', shipment_id: 's1' };
  const data = {
    event_type: 'shipment_delivered',
    source: 'velmo_backend',
    target_type: 'shipment',
    payload,
  };
  notificationCentre.lastTap = { id: 'tap', data };
  const requestsBefore = service.requests().length;
  start();
  expect(service.requests()).toHaveLength(requestsBefore);

  await passHeadStart();
  expect(screen.getByText('Отправления')).toBeOnTheScreen();
  expect(await service.control('GET /__control/journey-events')).toContainEqual(
    expect.objectContaining({ user_id: 'usr_solo', kind: 'screen_view', screen: 'checkout' }),
  );
  expect(service.requests('GET /membership/notifications')).toHaveLength(1);
  expect([...service.requests(POLICY), ...service.requests('POST /push')]).toEqual([]);
});

test('a blocking update holds while start-up is stopped, and until a new check says otherwise', async () => {
  await service.control('POST /__control/version-policy', { mode: 'force' });
  start();
  await passHeadStart();
  await setRunning(true);
  await setRunning(false);

  await service.control('POST /__control/version-policy', { mode: 'none' });
  const answer = service.hold(POLICY);
  await setRunning(true);
  expect(screen.getByText('Требуется обновление')).toBeOnTheScreen();

  answer.release();
  await wait();
  expect(screen.queryByText('Требуется обновление')).toBeNull();
});
