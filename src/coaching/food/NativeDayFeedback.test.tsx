import { fireEvent, screen } from 'expo-router/testing-library';
import type { LocalDay } from '@/lib/localDay';
import { startService, type TestService } from '@testing/startService';
import { leaveAndReturn, openCard, press } from '../kit/card.fixture';
import { NativeDayFeedback } from './NativeDayFeedback';

const SAVE = 'POST /coaching/workspace/feedback';
const TODAY = '2026-03-11' as LocalDay;
const COMMENT = 'Комментарий подопечному';

let service: TestService;

beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
});

const open = (who: string) =>
  openCard(service, who, (userId) => (
    <NativeDayFeedback owner={userId} ward={service.member('ward').userId} day={TODAY} />
  ));

const comment = () => screen.getByLabelText(COMMENT);

test("a trainer's word outlives a lost answer and its screen unchanged, and reaches the ward once", async () => {
  await open('trainer');
  await press('Сильно', 'radio');
  fireEvent.changeText(comment(), 'Отличный темп');
  await leaveAndReturn();
  expect(comment()).toHaveDisplayValue('Отличный темп');
  service.fault(SAVE, { lose: 'answer' });
  await press('Сохранить');
  expect(comment()).toHaveProp('readOnly', true);
  screen.unmount();

  await open('trainer');
  expect(comment()).toHaveDisplayValue('Отличный темп');
  await press('Повторить сохранение');
  expect(screen.getByText('Сохранено. Подопечный видит обратную связь.')).toBeOnTheScreen();
  const [first, second] = service.requests(SAVE).map(({ body }) => body);
  expect(second).toEqual(first);
  screen.unmount();

  await open('ward');
  expect(screen.getByText('💪 Сильно')).toBeOnTheScreen();
  expect(screen.getByText('Отличный темп')).toBeOnTheScreen();
});

test('after a refusal the card starts from what the service has', async () => {
  await open('trainer');
  fireEvent.changeText(comment(), 'Старое');
  service.fault(SAVE, { status: 409 });
  await press('Сохранить');
  expect(screen.getByText(/^Данные изменились/)).toBeOnTheScreen();
  expect(screen.queryByLabelText(COMMENT)).toBeNull();
  await press('Обновить');
  expect(screen.getByRole('button', { name: 'Сохранить' })).toBeEnabled();
});

test('without the context that a word on the day must carry, none can be sent', async () => {
  service.fault('GET /coaching/workspace/feedback', { body: { items: [], can_edit: true } });
  await open('trainer');
  await press('Сохранить');
  expect(service.requests(SAVE)).toHaveLength(0);
});
