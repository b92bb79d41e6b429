/*
 * Hands one mounted pair of screens from a trainer to a ward and back, with a publication still
 * unsettled. It checks that the trainer's content leaves the tree, that requests after the
 * handover carry one account's credentials, and that the trainer's return repeats the same
 * publication.
 */
import { act, screen } from 'expo-router/testing-library';
import { leaveAndReturn, openCard, pass, press } from '@/coaching/kit/card.fixture';
import { setAppActive } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { TrainerDirectoryScreen } from '../directory/TrainerDirectoryScreen';
import { CoachingScreen } from './CoachingScreen';

const PUBLISH = 'POST /coaching/directory/profile';
const CHECK = 'Проверить предыдущий запрос';
const OF_THE_TRAINER = /^Лидеры участия$|· вы$|@roshchin|^Календарь подопечных$/;

test('who signs in next meets nothing of the trainer, whose publication waits for their return', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  setAppActive(true);
  const service = startService();
  // Hidden elements count too, because pages kept mounted out of sight could still hold the
  // trainer's content.
  const drawn = () => screen.queryAllByText(OF_THE_TRAINER, { includeHiddenElements: true });
  async function handOverTo(who: string) {
    await act(() => signIn(service, who));
    await pass();
  }

  await openCard(service, 'trainer', () => (
    <>
      <CoachingScreen />
      <TrainerDirectoryScreen />
    </>
  ));
  await press(/^Моя карточка тренера/);
  await press(/^Принимаю условия раздела/, 'checkbox');
  const publication = service.hold(PUBLISH, 'request');
  await press('Опубликовать карточку');
  await pass(15_000);
  // The publication is lost on its way in, so its outcome stays open when the account changes.
  publication.lose();
  await press(/^Входящие запросы/);
  await press('Таблица лидеров ↗');
  // Proves that the pattern finds the trainer's content now; otherwise the empty results after the
  // handover would mean nothing.
  expect(drawn()).toHaveLength(4);

  const before = service.attempts().length;
  await handOverTo('ward');
  expect(drawn()).toEqual([]);
  await leaveAndReturn();
  expect(drawn()).toEqual([]);
  expect(screen.queryByRole('button', { name: CHECK })).toBeNull();
  const senders = service
    .attempts()
    .slice(before)
    .map(({ headers }) => headers.authorization);
  // One distinct header across all that was sent since the handover: nothing went out in the
  // trainer's name.
  expect(new Set(senders).size).toBe(1);

  await handOverTo('trainer');
  await leaveAndReturn();
  await press(CHECK);
  // Exactly two attempts with equal bodies, so the check resends the first request and doesn't
  // compose another.
  const [lost, repeated, ...more] = service.attempts(PUBLISH).map(({ body }) => body);
  expect(repeated).toEqual(lost);
  expect(more).toEqual([]);
});
