/*
 * Renders the week's products over a plan tab and a test service, and works them as a member
 * would, by role and name. openList signs in, builds the tab and the shopping list, and unfolds
 * the card. press and answer then pass time inside act, so the next look at the screen sees what
 * came of them.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { registerDefaultMutationOutboxHandlers } from '@/lib/mutationOutbox/handlers/defaultHandlers';
import { createPlanTab } from '@/plan/state/createPlanTab';
import { alerts } from '@/platform/alerts';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { connectPlanTab } from '../connectPlanTab';
import type { FoodReplacementPress } from '../planTab';
import { createPlanShoppingList } from './createPlanShoppingList';
import { WeeklyProducts } from './WeeklyProducts';

/**
 * Filled by openList with what has to be undone after the test.
 */
const closes: (() => void)[] = [];

afterEach(() => {
  // splice(0) empties the list as it hands it over, so nothing is closed twice.
  closes.splice(0).forEach((close) => close());
  alerts.clear();
});

const pass = (durationMs = 3000) => act(() => jest.advanceTimersByTimeAsync(durationMs));
/**
 * Looked up at each call, so the check is made on the row as it is now.
 */
const oats = () => screen.getByRole('checkbox', { name: 'Овсяные хлопья' });

async function press(element: ReturnType<typeof oats>) {
  fireEvent.press(element);
  await pass();
}

/**
 * Needs an alert on show with a button of exactly this text; without either the test fails here.
 */
async function answer(text: string) {
  const alert = alerts.current()!;
  const button = alert.buttons.find((choice) => choice.text === text)!;
  act(() => alerts.answer(alert, button));
  await pass();
}

/**
 * The clock stands at 11 March 2026, which decides which days of the week lie behind. Presses for
 * a replacement are collected in `asked` instead of being carried out.
 */
async function openList(who: string) {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  setReducedMotion(true);
  const service = startService();
  await signOut();
  closes.push(registerDefaultMutationOutboxHandlers());
  await signIn(service, who);
  const planTab = createPlanTab();
  closes.push(planTab.open());
  planTab.focus();
  const tab = connectPlanTab(planTab);
  const shopping = createPlanShoppingList(tab);
  const asked: FoodReplacementPress[] = [];
  render(<WeeklyProducts tab={tab} shopping={shopping} onReplaceFood={(place) => void asked.push(place)} />);
  await pass(10_000);
  // Products are not drawn while the card is folded, so it has to be opened first.
  await press(screen.getByRole('button', { name: 'Продукты недели' }));
  return { service, asked };
}

test('a tap marks a product as bought; what empties the stock asks first', async () => {
  await openList('solo');
  await press(oats());
  expect(oats()).toBeChecked();
  expect(screen.getByText(/^Куплено 1 из /)).toBeOnTheScreen();
  await press(oats());
  await answer('Отмена');
  expect(oats()).toBeChecked();
  await press(oats());
  await answer('Убрать');
  expect(oats()).not.toBeChecked();

  await press(screen.getByRole('button', { name: 'Отметить всё' }));
  expect(oats()).toBeChecked();
  await press(screen.getByRole('button', { name: 'Снять отметки' }));
  // The press has only raised the question. The marks stay until it is answered.
  expect(oats()).toBeChecked();
  await answer('Убрать');
  expect(oats()).not.toBeChecked();
});

// Each row gives the member, the product, the mode expected in the press and the days left to
// change. A day is compared by its last two digits, so '2026-03-12' counts as '12'.
test.each([
  ['solo', 'Апельсин', 'week', ['12', '13', '15']],
  ['family', 'Овсяные хлопья', 'family_base', ['15']],
  ['family2', 'Говядина тушёная', 'my_family_restriction', ['12']],
])('%s can change "%s" (%s), but not where it lies behind', async (who, name, mode, days) => {
  const { asked } = await openList(who);
  // A query, because a member without a family has no such switch.
  const shared = screen.queryByRole('radio', { name: 'Семья' });
  if (mode === 'family_base') await press(shared!);
  await press(screen.getByRole('button', { name: `Действия: ${name}` }));
  expect(asked).toMatchObject([{ mode, item: { name } }]);
  expect(asked[0]?.familySourcesToReplace?.map(({ ymd }) => String(ymd).slice(-2))).toEqual(days);

  // The third member may change their own food, but finds no enabled actions in the family's view.
  if (who !== 'family2') return;
  await press(shared!);
  expect(screen.queryByRole('button', { name: /^Действия: /, disabled: false })).toBeNull();
});
