import { fireEvent, screen } from 'expo-router/testing-library';
import { addDays, type LocalDay } from '@/lib/localDay';
import { startService, type TestService } from '@testing/startService';
import { openCard, pass, press } from '../kit/card.fixture';
import { NativeFoodDiary } from './NativeFoodDiary';
import { readGrams, readOwnFood } from './pickedFood';

const SAVE = 'POST /coaching/nutrition/command';
const TODAY = '2026-03-11' as LocalDay;

let service: TestService;
let onChanged: jest.Mock;

beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  onChanged = jest.fn();
});

const open = (day = TODAY) =>
  openCard(service, 'ward', (userId) => <NativeFoodDiary owner={userId} day={day} onChanged={onChanged} />);

const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);

test('a food is found, added, kept through a lost answer and eaten', async () => {
  await open();
  await press('Обед', 'tab');
  type('Найти еду', 'банан');
  await pass();
  await press(/^Банан/);
  type('Количество, г', '150');
  service.fault(SAVE, { lose: 'answer' });
  await press('Добавить');
  expect(screen.getByText('Незавершённое сохранение за 11.03.2026')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: 'Добавить' })).toBeDisabled();

  await press('Проверить сохранение');
  expect(screen.getByText(/^Банан · 150 г/)).toBeOnTheScreen();
  expect(screen.getByText('Запланировано')).toBeOnTheScreen();
  const reading = service.hold('GET /coaching/nutrition/day');
  await press('Съел — подтвердить приём пищи');
  // The next change needs what is being read.
  expect(screen.getByRole('button', { name: /^Убрать/ })).toBeDisabled();
  reading.release();
  await pass();
  expect(screen.getByText('Съедено')).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: /^Убрать/ })).toBeNull();
  expect(onChanged).toHaveBeenCalledTimes(2);
});

test('on a later day nothing can be marked or added', async () => {
  await open(addDays(TODAY, 1));
  expect(screen.getByText('Еду можно отмечать за сегодня и прошедшие дни.')).toBeOnTheScreen();
  expect(screen.queryByLabelText('Найти еду')).toBeNull();
});

test.each([
  ['100', 100],
  [' 12,5 ', 12.5],
  ['5000', 5000],
  ['5000,5', null],
  ['0', null],
  ['', null],
])('an amount of "%s" counts as %s', (text, grams) => {
  expect(readGrams(text)).toBe(grams);
});

test.each([
  [{}, true],
  [{ kcal: '1000', protein: '100' }, true],
  [{ kcal: '1000,1' }, false],
  [{ protein: '100,1' }, false],
  [{ fat: '' }, false],
  [{ carbs: '-1' }, false],
  [{ name: ' ' }, false],
])('a food of the member with %j is taken: %s', (changes, isTaken) => {
  const form = { name: 'Сырник', kcal: '220', protein: '14', fat: '0', carbs: '20,5', ...changes };
  expect(readOwnFood(form) !== null).toBe(isTaken);
});
