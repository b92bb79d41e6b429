/*
 * Drives the member pages against a test service, to check what stays on screen when the member,
 * the app's state or the route changes. A test signs in, renders a page, waits until the page has
 * asked or shown its data, and then makes its change. Requests are held back or made to fail by
 * their method and path.
 */
import { router, Stack } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, fireEvent, renderRouter, screen, waitFor } from 'expo-router/testing-library';
import { RefreshControl } from 'react-native';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { alerts } from '@/platform/alerts';
import { setAppActive } from '@/platform/appState.memory';
import { BenefitsScreen } from './benefits/BenefitsScreen';
import { DeliveryScreen } from './delivery/DeliveryScreen';
import { MoreScreen } from './MoreScreen';

// In each row, theirs matches a text from the trainer's answer and own matches what the ward's
// page shows.
test.each([
  ['parcels', 'GET /connections/shipments', DeliveryScreen, /Boxberry/, /Отправлений пока нет/],
  ['bonuses', 'GET /referrals', BenefitsScreen, /450 бонусов/, /Начислений пока нет/],
  ['share fund', 'GET /coaching/share', MoreScreen, /доступно/, /Загрузка состояния|Счёт ещё не открыт/],
] as const)(
  'a late answer about %s never reaches the next member',
  async (_name, line, Page, theirs, own) => {
    const service = startService();
    await signIn(service, 'trainer');
    const late = service.hold(line);
    renderRouter({ index: Page });
    // Without this wait the member could change before the request is out, and nothing would be
    // late.
    await late.arrived;

    await act(() => signIn(service, 'ward'));
    await act(async () => late.release());
    // Waiting for the ward's own text first gives the late answer time to show; an absence checked
    // at once would prove little.
    await screen.findByText(own);
    expect(screen.queryByText(theirs)).toBeNull();
  },
);

test('the share fund is hidden while the app is away, and read anew', async () => {
  const service = startService();
  await signIn(service, 'trainer');
  renderRouter({ index: MoreScreen });
  await screen.findByText(/доступно/);

  await act(async () => setAppActive(false));
  expect(screen.queryByText(/доступно/)).toBeNull();
  // Set while the app is away, so the failure shows that the return asks again and does not bring
  // back the old figure.
  service.fault('GET /coaching/share', { status: 500 });
  await act(async () => setAppActive(true));
  await screen.findByText('Не удалось загрузить');
});

test('parcels stay after a pull in vain, and go when a return to them fails', async () => {
  const service = startService();
  await signIn(service, 'trainer');
  renderRouter({ index: DeliveryScreen });
  await screen.findAllByText(/Boxberry/);

  service.fault('GET /connections/shipments', { status: 500 });
  // A pull keeps the rows and reports by alert, unlike the return below, which empties them before
  // loading.
  await act(async () => fireEvent(screen.UNSAFE_getByType(RefreshControl), 'refresh'));
  await waitFor(() =>
    expect(alerts.current()).toMatchObject({ title: 'Не удалось обновить', message: 'HTTP 500' }),
  );
  expect(screen.getAllByText(/Boxberry/)).not.toEqual([]);

  // Set again for the return. The retry at the end succeeds with nothing lifted, so this fault
  // does not outlast the failed request.
  service.fault('GET /connections/shipments', { status: 500 });
  await act(async () => setAppActive(false));
  await act(async () => setAppActive(true));
  await screen.findByText('HTTP 500');
  expect(screen.queryByText(/Boxberry/)).toBeNull();
  fireEvent.press(screen.getByText('Повторить'));
  await screen.findAllByText(/Boxberry/);
});

test('a search among the parcels outlasts a look at another page, and not a new visit', async () => {
  await signIn(startService(), 'trainer');
  const blank = () => null;
  renderRouter(
    {
      _layout: () => <Tabs backBehavior="history" tabBar={blank} />,
      index: blank,
      'more/_layout': () => <Stack />,
      'more/support': blank,
      'more/delivery': DeliveryScreen,
    },
    { initialUrl: '/more/delivery' },
  );
  const search = () => screen.getByLabelText('Поиск');
  await screen.findAllByText(/Boxberry/);
  fireEvent.changeText(search(), 'протеин');
  // A push within the stack leaves the delivery route and its params as they were, so the search
  // is kept.
  await act(async () => router.push('/more/support'));
  await act(async () => router.back());
  expect(search()).toHaveProp('value', 'протеин');

  await act(async () => router.navigate('/'));
  // Coming from another tab brings new params, and those clear the search even though the screen
  // has stayed in its tab.
  await act(async () => router.navigate('/more/delivery'));
  expect(search()).toHaveProp('value', '');
});
