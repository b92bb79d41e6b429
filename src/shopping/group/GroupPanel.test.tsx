import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { SECOND_MS } from '@/lib/clock';
import { setAppActive } from '@/platform/appState.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { openShopping, pass } from '../shopping.fixture';
import { GroupPanel } from './GroupPanel';

const buttons = (name: string | RegExp) => screen.queryAllByRole('button', { name });

async function press(name: string | RegExp) {
  fireEvent.press(screen.getByRole('button', { name }));
  await act(() => pass());
}

async function openPanel(who: string) {
  setReducedMotion(true);
  const shopping = await openShopping(who);
  render(<GroupPanel shopping={shopping} />);
  await press(/^Группа/);
  return shopping;
}

test('the head of seven sees five, may remove all but themselves, and waits for one action at a time', async () => {
  const { service } = await openPanel('family');
  const members = ['family2', 'solo', 'ward', 'trainer', 'a@velmolab.example', 'b@velmolab.example'];
  members.forEach((who) => service.signIn(who));
  await service.control('POST /__control/family/members', { email: 'family', members });
  const renewal = service.hold('POST /family/invite/regenerate');

  await press('Обновить код');
  expect(screen.getByRole('button', { name: /^Удалить: / })).toBeDisabled();
  expect(screen.getByRole('button', { name: /скопировать/ })).toBeEnabled();
  renewal.release();
  await act(() => pass());

  expect(screen.getByText('Участники · 7')).toBeOnTheScreen();
  expect(buttons(/^Удалить: /)).toHaveLength(4);
  expect(buttons(/Удалить код главы|Покинуть группу/)).toEqual([]);
});

test('a member who could not be removed stays, with a word why', async () => {
  const { service } = await openPanel('family');
  service.fault('POST /family/members', { status: 500 });
  await press(/^Удалить: /);
  expect(screen.getByText('Не удалось удалить участника.')).toBeOnTheScreen();
  expect(buttons(/^Удалить: /)).toHaveLength(1);
});

test('a member has no code and removes nobody, and after leaving may found a group', async () => {
  await openPanel('family2');
  expect(buttons(/скопировать|Удалить/)).toEqual([]);
  await press('Покинуть группу');
  await press('Создать код группы');
  expect(buttons('Удалить код главы')).toHaveLength(1);
});

test('who comes back from sending the code sees who has joined, and until there is an answer what they saw', async () => {
  const { service } = await openPanel('solo');
  await press('Создать код группы');
  async function comeBack() {
    await act(async () => {
      [false, true].forEach(setAppActive);
      await pass(SECOND_MS);
    });
  }

  service.fault('GET /family/me', { status: 502, times: 9 });
  await comeBack();
  expect(buttons('Удалить код главы')).toHaveLength(1);

  service.clearFaults();
  await service.control('POST /__control/family/members', { email: 'solo', members: ['ward'] });
  await comeBack();
  expect(screen.getByText('Участники · 2')).toBeOnTheScreen();
  expect(buttons('Удалить код главы')).toEqual([]);

  const asked = service.requests('GET /family/me').length;
  await comeBack();
  expect(service.requests('GET /family/me')).toHaveLength(asked);
});
