import { registerDefaultMutationOutboxHandlers } from '@/lib/mutationOutbox/handlers/defaultHandlers';
import type { ProjectedShoppingItem } from '@/lib/mutationOutbox/projection/projectedItem';
import { keysOf, rowsOf } from '@/lib/shopping/shoppingRows.fixture';
import { alerts } from '@/platform/alerts';
import { signIn, signOut } from '../../testing/signIn';
import { startService, type TestService } from '../../testing/startService';
import { pass, takeOverTime } from '../../testing/sync/time';
import { createShopping } from './createShopping';

export { pass };

export type OpenShopping = Awaited<ReturnType<typeof openShopping>>;

const closes: (() => void)[] = [];

afterEach(() => {
  closes.splice(0).forEach((close) => close());
  alerts.clear();
});

/** A service and a running outbox under the test's clock, with the member signed in and no screen open yet. */
export async function startShopping(who = 'solo'): Promise<TestService> {
  takeOverTime();
  const service = startService();
  await signOut();
  closes.push(registerDefaultMutationOutboxHandlers());
  await signIn(service, who);
  await pass();
  return service;
}

/** One visit to the screen, once all that takes no time has happened. */
export async function visitShopping(route: Record<string, unknown> = {}) {
  const shopping = createShopping(route);
  const close = shopping.list.open();
  closes.push(close);
  await pass();

  const rows = (): ProjectedShoppingItem[] => rowsOf(shopping.list.get().list);
  function row(itemKey: string) {
    const found = rows().find(({ item_key }) => item_key === itemKey);
    if (!found) throw new Error(`No row ${itemKey} among ${keysOf(rows())}`);
    return found;
  }
  return { ...shopping, close, rows, row };
}

/** The member's list, loaded. Time is the test's: `pass()` lets things happen. */
export async function openShopping(who = 'solo', route: Record<string, unknown> = {}) {
  const service = await startShopping(who);
  return { service, ...(await visitShopping(route)) };
}

/** Title and message of the open alert, which is then answered with that button, or dismissed. */
export async function answerAlert(buttonText?: string): Promise<[title: string, message: string]> {
  await pass();
  const alert = alerts.current();
  if (!alert) throw new Error('No alert is open');
  const button = alert.buttons.find(({ text }) => text === buttonText);
  if (button) alerts.answer(alert, button);
  else if (buttonText) throw new Error(`"${alert.title}" has no button "${buttonText}"`);
  else alerts.dismiss(alert);
  await pass();
  return [alert.title, alert.message];
}
