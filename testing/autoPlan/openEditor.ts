/**
 * Opens the meal editor as a member does: from a day of the plan tab, with its real hand-off. The test file has to
 * say `jest.mock('expo-router', () => ({ router: { push: jest.fn() } }))`.
 */
import type { EditorRoute } from '@/autoPlan/state/editorState';
import { type OpenTab, openPlanTab, pass, SETTLED_MS, TODAY } from '@/plan/state/planTab.fixture';

export {
  openPlanTab,
  pass,
  restart,
  SETTLED_MS,
  signedIn,
  TODAY,
  TOMORROW,
} from '@/plan/state/planTab.fixture';

export type OpenEditor = Awaited<ReturnType<typeof openEditorAt>>;

/** What the router was last told to open. */
export async function lastRoute() {
  const { router } = await import('expo-router');
  return jest.mocked(router.push).mock.lastCall?.[0] as { pathname: string; params: EditorRoute };
}

/** Presses "AI план" in the day's window and gives the route; the snapshot is stored on the way. */
export async function handOver(tab: OpenTab, slot = 'lunch', ymd = TODAY): Promise<EditorRoute> {
  const { foodWindowOptionsOf } = await import('@/plan/food/foodWindowOptions');
  const { openAutoPlan } = await import('@/plan/food/openMeal');
  openAutoPlan(tab.row(ymd), { ...foodWindowOptionsOf(tab.get(), tab.row(ymd)), focusMealSlot: slot });
  tab.blur();
  return (await lastRoute()).params;
}

export async function openEditorAt(route: EditorRoute, waitMs = SETTLED_MS) {
  const editor = (await import('@/autoPlan/state/createAutoPlanEditor')).createAutoPlanEditor(route);
  const first = editor.get();
  const close = editor.open();
  editor.focus();
  await pass(waitMs);

  return {
    ...editor,
    route,
    /** What the screen draws before anything has been read. */
    first,
    close,
    /** Lets an action run to its end, with all that it sets off. */
    async run(action: unknown) {
      await pass(SETTLED_MS);
      await action;
    },
    /** Leaves for another screen and comes back. */
    async refocus() {
      editor.blur();
      editor.focus();
      await pass(SETTLED_MS);
    },
  };
}

/** With the plan tab still mounted beneath it. */
export async function openEditor({ slot = 'lunch', ymd = TODAY, waitMs = SETTLED_MS } = {}) {
  const tab = await openPlanTab();
  return { tab, ...(await openEditorAt(await handOver(tab, slot, ymd), waitMs)) };
}

/** Title and message of every waiting alert; each is then closed. */
export async function takeAlerts(): Promise<[title: string, message: string][]> {
  const { alerts } = await import('@/platform/alerts');
  const taken: [string, string][] = [];
  for (let alert = alerts.current(); alert; alert = alerts.current()) {
    taken.push([alert.title, alert.message]);
    alerts.answer(alert, { text: '' });
  }
  return taken;
}

/** What the shell does behind every screen. */
export async function startUp() {
  (await import('@/shell/startUp')).runStartUp();
  await pass(SETTLED_MS);
}

export async function connectionComesBack() {
  (await import('@/platform/appState.memory')).reportConnectionBack();
  await pass(SETTLED_MS);
}
