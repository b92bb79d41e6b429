import { act, fireEvent, screen } from 'expo-router/testing-library';
import { leaveAndReturn, openCard, pass, press } from '@/coaching/kit/card.fixture';
import { eraseLocalData } from '@/lib/accountDeletion/purge';
import { setAppActive } from '@/platform/appState.memory';
import { vault } from '@/platform/secureStore.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { CoachingFundScreen } from './CoachingFundScreen';

const RETURN = 'POST /coaching/share/returns';
const ACCOUNT_NUMBER = '40817810099910004312';
const DETAILS = {
  'Сумма возврата, ₽': '100',
  'ФИО получателя': 'Иванова Анна Петровна',
  'Номер счёта — 20 цифр': ACCOUNT_NUMBER,
  'Банк получателя': 'Учебный банк',
  'БИК — 9 цифр': '044525225',
  'Корреспондентский счёт — 20 цифр': '30101810400000000225',
  'ИНН банка — 10 цифр': '7707083893',
};

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  setAppActive(true);
  service = startService();
  await openCard(service, 'trainer', () => <CoachingFundScreen />);
});

async function prepareReturn() {
  await press('Забрать паевой взнос');
  for (const [label, text] of Object.entries(DETAILS))
    fireEvent.changeText(screen.getByLabelText(label), text);
  await press('Проверить сумму и реквизиты');
}

const secrets = () => JSON.stringify([...vault.entries]);
const drawn = () => screen.queryAllByText(/₽|40817/, { includeHiddenElements: true });
const returnIds = () =>
  service.attempts(RETURN).map(({ body }) => (body as { request_id: string }).request_id);

test('a return whose answer is lost waits for its member, and whoever signs in meanwhile sees no sum', async () => {
  await prepareReturn();
  service.fault(RETURN, { lose: 'answer', times: 1 });
  await press('Подтвердить заявку на возврат');
  expect(drawn()).not.toEqual([]);

  await act(() => signIn(service, 'ward'));
  await pass();
  expect(drawn()).toEqual([]);
  await leaveAndReturn();
  expect(screen.queryByText(/40817/, { includeHiddenElements: true })).toBeNull();
  expect(screen.queryByRole('button', { name: 'Проверить отправку' })).toBeNull();

  await act(() => signIn(service, 'trainer'));
  await leaveAndReturn();
  await press('Проверить отправку');
  const [lost, ...repeated] = returnIds();
  expect(repeated).toEqual([lost]);
  expect(screen.getAllByText(/^100,00.* · Заявка принята$/)).toHaveLength(1);
  expect(secrets()).not.toContain(ACCOUNT_NUMBER);
});

test('a return outlasts a look into the bank’s app, but not the saving of another account number', async () => {
  await prepareReturn();
  await leaveAndReturn();
  const confirm = () => screen.queryByRole('button', { name: 'Подтвердить заявку на возврат' });
  expect(confirm()).toBeEnabled();

  // The same member on another phone.
  await service.call('trainer', 'POST /coaching/share/bank-profile', {
    request_id: '0b6f2c1e-6f0c-4f3a-9a64-3f9a0c0e7a11',
    base_revision: 0,
    bank_details: {
      recipient_name: 'Иванова Анна Петровна',
      account_number: '40817810099910009999',
      bank_name: 'Другой банк',
      bik: '044525974',
      correspondent_account: '30101810145250000974',
      bank_inn: '7710140679',
      currency: 'RUB',
    },
  });
  await leaveAndReturn();
  expect(confirm()).toBeNull();
});

test('the word about a return that was sent is not said of the next one', async () => {
  await prepareReturn();
  await press('Подтвердить заявку на возврат');
  await prepareReturn();
  expect(screen.getByRole('button', { name: 'Подтвердить заявку на возврат' })).toBeEnabled();
  expect(screen.queryByText('Сохранено.')).toBeNull();
});

test('the erasure of the account takes the bank details along, also while they are being sent', async () => {
  await prepareReturn();
  const request = service.hold(RETURN);
  await press('Подтвердить заявку на возврат');
  expect(secrets()).toContain(ACCOUNT_NUMBER);

  await act(() => eraseLocalData('usr_trainer'));
  await pass();
  expect(drawn()).toEqual([]);
  request.lose();
  await pass();
  expect([...vault.entries]).toEqual([]);
});

test('a member whose sign-in has ended is told so in place of the sums', async () => {
  service.refuseTokens('trainer', 'token_expired');
  await leaveAndReturn();
  expect(drawn()).toEqual([]);
  expect(screen.getByText('Войдите в аккаунт заново.')).toBeTruthy();
});
