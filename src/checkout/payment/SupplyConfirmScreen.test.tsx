import { act, renderRouter, screen } from 'expo-router/testing-library';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { SupplyConfirmScreen } from './SupplyConfirmScreen';

const pass = () => act(() => jest.advanceTimersByTimeAsync(1000));

test('nobody pays past the cart while it is being looked for, nor types what it would drop', async () => {
  jest.useFakeTimers();
  const service = startService();
  await signIn(service);
  const cart = service.hold('POST /supply/cart/command');
  renderRouter({ index: () => <SupplyConfirmScreen enrollmentId="enr_solo_fivepost" /> });
  await pass();
  expect(screen.getByRole('button', { name: 'Оплатить' })).toBeDisabled();
  for (const field of ['ФИО получателя', 'Промокод']) {
    expect(screen.getByLabelText(field)).toHaveProp('readOnly', true);
  }
  cart.release();
  await pass();
  expect(screen.queryByRole('button', { name: 'Оплатить' })).toBeNull();
  screen.getByRole('button', { name: 'Продолжить' });
});
