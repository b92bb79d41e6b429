import { signIn } from '../signIn';
import { startService } from '../startService';
import { loadApp } from './app';
import { openScreens, type Who } from './screens';
import { pass, takeOverTime } from './time';

/** A new life of the app, with the screens of the member who is signed in. The outbox is not started yet. */
export async function reopen(who: Who) {
  const app = await loadApp();
  const screens = openScreens(app, who);
  await screens.loadPlan();
  await pass();
  return { app, screens };
}

/** The member, signed in, with lists and plan on screen. Disk and service answer without delay. */
export async function startSync(who: Who, { withHandlers = true } = {}) {
  takeOverTime();
  const service = startService();
  const app = await loadApp();
  if (withHandlers) app.registerDefaultMutationOutboxHandlers();
  await signIn(service, who);
  await pass();
  const screens = openScreens(app, who);
  await screens.loadPlan();
  await pass();

  /** The events that say how an attempt went. */
  const outcomes = () =>
    screens.events.filter(({ type, operation }) => operation && type !== 'changed').map(({ type }) => type);
  return { service, app, screens, outcomes };
}
