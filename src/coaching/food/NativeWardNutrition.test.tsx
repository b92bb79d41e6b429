/*
 * Runs the ward's nutrition card against an in-memory service, as the trainer and as the ward. The
 * first test follows one set of targets through a lost answer, a spell offline and a remount until
 * the repeat is taken. The second covers who may open the settings.
 */
import { fireEvent, screen } from 'expo-router/testing-library';
import type { LocalDay } from '@/lib/localDay';
import { network } from '@/platform/http.memory';
import { startService, type TestService } from '@testing/startService';
import { leaveAndReturn, openCard, press } from '../kit/card.fixture';
import { NativeWardNutrition } from './NativeWardNutrition';

const SAVE = 'POST /coaching/workspace/command';
const TODAY = '2026-03-11' as LocalDay;

let service: TestService;

beforeEach(() => {
  // Puts the clock on the same date as TODAY, which the targets then take as their first effective
  // day.
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
});

/**
 * The opener passes onOpenNutrition, so a ward looking at their own card gets the button and not
 * the diary.
 */
const open = (who: string, ward = 'ward') =>
  openCard(service, who, (userId) => (
    <NativeWardNutrition
      trainerTargetsOnly
      owner={userId}
      ward={service.member(ward).userId}
      day={TODAY}
      onOpenNutrition={() => {}}
    />
  ));

const kcal = () => screen.getByLabelText('Ккал');

test('targets that wait for an answer are shown locked, go out once more unchanged, and then hold', async () => {
  await open('trainer');
  await press('Настроить КБЖУ');
  // An empty figure counts as 0, which is not a complete target.
  fireEvent.changeText(kcal(), '');
  expect(screen.getByRole('button', { name: 'Сохранить цели' })).toBeDisabled();
  // Typed with a comma; the request at the end must carry the number 1812.5.
  fireEvent.changeText(kcal(), '1812,5');
  await leaveAndReturn();
  expect(kcal()).toHaveDisplayValue('1812,5');
  // Only the answer is lost, so the client cannot tell whether the save went through and has to
  // keep the command.
  service.fault(SAVE, { lose: 'answer' });
  await press('Сохранить цели');
  expect(kcal()).toHaveProp('readOnly', true);
  network.online = false;
  await leaveAndReturn();
  expect(screen.queryByLabelText('Ккал')).toBeNull();
  network.online = true;
  screen.unmount();

  // After the unmount no component state is left, so the figures must come from what was kept
  // outside it.
  await open('trainer');
  expect(kcal()).toHaveDisplayValue('1812,5');
  expect(kcal()).toHaveProp('readOnly', true);
  await press('Повторить сохранение');
  expect(screen.getByText('Цели сохранены.')).toBeOnTheScreen();
  expect(screen.getByText('/ 1812.5 ккал')).toBeOnTheScreen();
  const [first, second] = service.requests(SAVE).map(({ body }) => body);
  // The whole body must match: the repeat sends the kept command and does not build a new one.
  expect(second).toEqual(first);
  expect(first).toMatchObject({ kind: 'targets', effective_day: TODAY, kcal: 1812.5 });
});

test('without the right to set targets a trainer reads how to get it, and a ward sees no setting', async () => {
  await open('trainer', 'ward2');
  expect(screen.getByRole('button', { name: 'Настроить КБЖУ' })).toBeDisabled();
  // The consent changes at the service alone; the open card learns of it when the button reloads
  // the day.
  await service.control('POST /__control/coaching/consent', { ward: 'ward2', scopes: ['food.assign'] });
  await press('Проверить доступ к питанию');
  expect(screen.getByRole('button', { name: 'Настроить КБЖУ' })).toBeEnabled();
  screen.unmount();

  await open('ward');
  expect(screen.queryByRole('button', { name: 'Настроить КБЖУ' })).toBeNull();
  expect(screen.getByRole('button', { name: 'Открыть питание' })).toBeOnTheScreen();
});
