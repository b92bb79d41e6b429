import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { setAppActive } from '@/platform/appState.memory';
import { BenefitsScreen } from './benefits/BenefitsScreen';
import { DeliveryScreen } from './delivery/DeliveryScreen';
import { MoreScreen } from './MoreScreen';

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
    await late.arrived;

    await act(() => signIn(service, 'ward'));
    await act(async () => late.release());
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
  service.fault('GET /coaching/share', { status: 500 });
  await act(async () => setAppActive(true));
  await screen.findByText('Не удалось загрузить');
});

test('parcels go once the service refuses their member, and come back with the sign-in', async () => {
  const service = startService();
  await signIn(service, 'trainer');
  renderRouter({ index: DeliveryScreen });
  await screen.findAllByText(/Boxberry/);

  service.fault('GET /connections/shipments', { status: 401 });
  await act(async () => setAppActive(false));
  await act(async () => setAppActive(true));
  await screen.findByText('HTTP 401');
  expect(screen.queryByText(/Boxberry/)).toBeNull();
  fireEvent.press(screen.getByText('Повторить'));
  await screen.findAllByText(/Boxberry/);
});
