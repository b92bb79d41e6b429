/*
 * Walks the real payment result screen through a small copy of the app's navigation: tabs with a
 * supply stack, and the result in a stack above them. The other screens are blank, since only the
 * path counts. Timers are fake, so each navigation goes through `settle` before the path is read.
 */
import { router, Stack } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { clock } from '@/lib/clock';
import { supplyProgramFocusAction } from '@/supply/snapshots/supplyProgramSnapshots';
import { MemberStack } from '@/ui/MemberStack';
import { openShipments } from './openShipments';
import { SupplyPaymentResultScreen } from './SupplyPaymentResultScreen';

const settle = (step: () => unknown) =>
  act(async () => {
    await step();
    // Lets transitions and other short timers finish. It needs the fake timers that `open`
    // installs before rendering.
    await jest.advanceTimersByTimeAsync(100);
  });

async function open(initialUrl: string) {
  jest.useFakeTimers();
  const blank = () => null;
  const app = renderRouter(
    {
      _layout: {
        default: () => <Stack screenOptions={{ headerShown: false }} />,
        unstable_settings: { anchor: '(tabs)' },
      },
      '(tabs)/_layout': () => <Tabs backBehavior="history" tabBar={blank} />,
      '(tabs)/index': blank,
      '(tabs)/more/delivery': blank,
      '(tabs)/supply/_layout': { default: MemberStack, unstable_settings: { anchor: 'index' } },
      '(tabs)/supply/index': blank,
      '(tabs)/supply/confirm': blank,
      'supply/_layout': MemberStack,
      'supply/payment-result': () => <SupplyPaymentResultScreen status="SUCCESS" />,
    },
    { initialUrl },
  );
  await settle(() => {});
  return app;
}

async function closeResult() {
  expect(screen.getByText('Оплата прошла успешно')).toBeTruthy();
  await settle(() => fireEvent.press(screen.getByRole('button', { name: 'Закрыть' })));
}

test('back from the bank the member finds the order again, and once it is paid, never', async () => {
  const app = await open('/');
  // Stored at the clock's present moment, so age can't be the reason for the refresh expected
  // below.
  const programWithoutQuota = { identity: '', storedAt: clock.now(), payload: {} };
  await settle(() => router.navigate('/supply'));
  await settle(() => router.push('/(tabs)/supply/confirm'));
  await settle(() => router.push('/supply/payment-result'));
  await closeResult();
  // The result lay above the tabs, so closing it uncovers the order where it was left.
  expect(app.getPathname()).toBe('/supply/confirm');
  expect(supplyProgramFocusAction(programWithoutQuota)).toBe('render_cached_and_refresh');

  // First drops the order from the supply stack, then goes to the delivery tab. The tabs go back
  // by history, so `back` returns to supply, where the catalogue is now on top.
  await settle(openShipments);
  expect(app.getPathname()).toBe('/more/delivery');
  await settle(router.back);
  expect(app.getPathname()).toBe('/supply');
});

// Here the result is the first route, with no order beneath it to return to.
test('a phone that has closed the app meanwhile opens the catalogue after the result', async () => {
  const app = await open('/supply/payment-result');
  await closeResult();
  expect(app.getPathname()).toBe('/supply');
});
