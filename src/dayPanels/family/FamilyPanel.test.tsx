/*
 * Plays the family panel through its buttons and questions, from founding a family to joining,
 * leaving and removing a member. openPanel signs a member in on a fresh service and renders the
 * panel on a live plan tab, and the tests then check the screen, the alerts, the clipboard and the
 * tab's own state. Opened tabs and alerts outlive a test, so they are cleaned up after each one.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { createPlanTab } from '@/plan/state/createPlanTab';
import { alerts } from '@/platform/alerts';
import { copied } from '@/platform/clipboard.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { connectPlanTab } from '../connectPlanTab';
import { createFamilyPanel } from './createFamilyPanel';
import { FamilyPanel } from './FamilyPanel';

const CODE = 'FAM-7K2M9Q';
const closes: (() => void)[] = [];

afterEach(() => {
  // Taking the closers out with splice empties the list as well, so a tab is not closed again
  // after the next test.
  closes.splice(0).forEach((close) => close());
  alerts.clear();
});

const pass = (durationMs = 3000) => act(() => jest.advanceTimersByTimeAsync(durationMs));
/**
 * Gives an empty list where nothing matches, which lets a test state that a button is absent.
 */
const buttons = (name: string | RegExp) => screen.queryAllByRole('button', { name });

async function press(name: string | RegExp) {
  fireEvent.press(screen.getByRole('button', { name }));
  await pass();
}

/** Title of the open question, which is then answered. */
async function answer(text: string): Promise<string> {
  // Expects an open alert that has a button with exactly this text; if either is missing, the step
  // fails here.
  const alert = alerts.current()!;
  const button = alert.buttons.find((choice) => choice.text === text)!;
  act(() => alerts.answer(alert, button));
  await pass();
  return alert.title;
}

async function openPanel(who: string) {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  setReducedMotion(true);
  const service = startService();
  // The session of an earlier test may still be there, so it is ended before the new member signs
  // in.
  await signOut();
  await signIn(service, who);
  const planTab = createPlanTab();
  closes.push(planTab.open());
  planTab.focus();
  const tab = connectPlanTab(planTab);
  const family = createFamilyPanel(tab);
  // The panel is opened before it is rendered, and the long pass then covers the first load of
  // both the plan and the family.
  family.openFamilyPanel();
  render(<FamilyPanel tab={tab} family={family} />);
  await pass(10_000);
  return { service, tab, family };
}

test('a member founds a family, copies and renews its code, and deletes it after a question', async () => {
  const { service } = await openPanel('solo');
  await press('Создать код семьи');
  expect(screen.getByText('код создан')).toBeOnTheScreen();
  expect(screen.getByText('Участники · 1')).toBeOnTheScreen();

  await press(/скопировать/);
  // The code is kept so that its absence after the renewal shows that a different one has taken
  // its place.
  const first = copied.text;
  expect(alerts.current()).toMatchObject({ title: 'Код скопирован', message: first });
  await answer('Понятно');
  await press('Обновить код');
  await answer('Обновить');
  expect(screen.queryByText(first)).toBeNull();

  // Cancelling first proves that the button alone sends nothing: the request to leave must wait
  // for the answer.
  await press('Удалить код главы');
  await answer('Отмена');
  expect(service.requests('POST /family/leave')).toEqual([]);
  await press('Удалить код главы');
  expect(await answer('Удалить код')).toBe('Удалить код главы?');
  expect(screen.getByText('Добавить семью')).toBeOnTheScreen();
});

// Goes through an empty field, an unknown code and a valid one in turn. The first is stopped with
// an alert, the second is explained on the panel, and the third shows the family before the member
// joins.
test('a checked code leads into a family, whose menu the tab then shows, and out of it again', async () => {
  const { tab } = await openPanel('solo');
  await press('Проверить код');
  expect(alerts.current()?.message).toBe('Введите код главы группы.');
  await answer('Понятно');

  const field = () => screen.getByLabelText('Код главы группы');
  fireEvent.changeText(field(), 'FAM-NONE');
  await press('Проверить код');
  expect(screen.getByText('Такого кода нет. Уточни его у главы семьи.')).toBeOnTheScreen();

  // The spaces around the code stand for a careless paste, and the check must succeed in spite of
  // them.
  fireEvent.changeText(field(), ` ${CODE} `);
  await press('Проверить код');
  expect(screen.getByText(/Активных участников: 2/)).toBeOnTheScreen();
  // An edit after the check takes the button to join away, even though only the spaces differ, so
  // the code has to be checked again.
  fireEvent.changeText(field(), CODE);
  expect(buttons('Присоединиться')).toEqual([]);
  await press('Проверить код');
  await press('Присоединиться');
  expect(screen.getByText('включено')).toBeOnTheScreen();
  expect(buttons(/скопировать|Удалить/)).toEqual([]);
  // Joining reaches beyond the panel: the tab itself switches to the family's week, and leaving
  // switches it back.
  expect(tab.get()).toMatchObject({ isFamilyView: true, isFamilyWeekUsable: true });

  await press('Покинуть семью');
  await answer('Покинуть');
  expect(tab.get()).toMatchObject({ isFamilyView: false, familyStatus: null });
});

test('the head of six sees four, and removes another member; a refusal is told and changes nothing', async () => {
  const { service, tab } = await openPanel('family');
  const members = ['family2', 'solo', 'ward', 'trainer', 'a@velmolab.example'];
  members.forEach((who) => service.signIn(who));
  await service.control('POST /__control/family/members', { email: 'family', members });
  await act(() => tab.loadFamilyState());
  await pass();
  expect(screen.getByText('Участники · 6')).toBeOnTheScreen();
  // Of six members four are shown, and the head's own row has no button to remove it, which leaves
  // three.
  expect(buttons(/^Удалить: /)).toHaveLength(3);

  const removeFirst = async () => {
    fireEvent.press(buttons(/^Удалить: /)[0]!);
    await answer('Удалить');
  };
  // The fault holds for one request, so the first removal is refused and the second goes through.
  // The service's own message is shown, and the count stays at 6.
  service.fault('POST /family/members', {
    status: 409,
    body: { detail: { message: 'Состав семьи изменился.' } },
  });
  await removeFirst();
  expect(screen.getByText('Состав семьи изменился.')).toBeOnTheScreen();
  expect(screen.getByText('Участники · 6')).toBeOnTheScreen();
  await removeFirst();
  expect(screen.getByText('Участники · 5')).toBeOnTheScreen();
  // The refusal must not remain on the panel once a later removal has succeeded.
  expect(screen.queryByText('Состав семьи изменился.')).toBeNull();
});
