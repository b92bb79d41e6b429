import { fireEvent, screen } from 'expo-router/testing-library';
import { openCard, pass, press } from '@/coaching/kit/card.fixture';
import { setAppActive } from '@/platform/appState.memory';
import { startService } from '@testing/startService';
import { NativeWardDirectory } from './NativeWardDirectory';

const SAVE = 'POST /coaching/workouts';

test('a save that the editor has settled blocks no other card', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  const service = startService();
  setAppActive(true);
  for (const title of ['Растяжка', 'Бег']) {
    await service.control('POST /__control/coaching/workout', { ward: 'ward3', title });
  }
  const Card = (owner: string) => (
    <NativeWardDirectory owner={owner} header={null} onSelectionChange={() => {}} />
  );
  await openCard(service, 'trainer', Card);
  await press('Открыть профиль: Вероника Лапина');
  await press('Тренировки', 'tab');
  const openEditor = async () => {
    const buttons = screen.getAllByRole('button', { name: 'Изменить тренировку или дату' });
    fireEvent.press(buttons.at(-1)!);
    await pass();
  };
  await openEditor();
  service.fault(SAVE, { lose: 'request' });
  await press('Сохранить тренировку');
  await press('Закрыть · продолжить позже');
  // The list is built anew, as on the trainer's next visit.
  await press('Питание', 'tab');
  screen.unmount();
  await openCard(service, 'trainer', Card);
  await press('Открыть профиль: Вероника Лапина');
  await press('Тренировки', 'tab');
  expect(screen.getAllByRole('button', { name: 'Проверить предыдущее сохранение' }).length).toBeGreaterThan(
    1,
  );
  await openEditor();
  fireEvent.press(screen.getByRole('button', { name: 'Проверить незавершённое сохранение' }));
  await pass();
  expect(service.requests(SAVE).length).toBeGreaterThan(0);
  expect(screen.queryAllByRole('button', { name: 'Проверить предыдущее сохранение' })).toHaveLength(0);
});
