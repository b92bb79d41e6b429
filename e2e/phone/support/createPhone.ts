import { setTimeout as pause } from 'node:timers/promises';
import type { Script } from 'node:vm';
import { network } from '@/platform/http.memory';
import { emailOf } from '@service/world/accounts';
import type { TestService } from '@testing/startService';
import appConfig from '../../../app.json';
import { createEngine, type Engine } from '../native/engine';
import { installExpoModules, type Kept } from '../native/expoModules';
import { installReactModules } from '../native/reactModules';
import { installViews, isWindow, type View, type Views, wordsOf } from '../native/views';

export type Phone = ReturnType<typeof createPhone>;

const PATIENCE_MS = 15_000;
/** No finger is quicker, and the app may rely on having drawn one step before it gets the next. */
const BETWEEN_STEPS_MS = 100;

const QUIET_MS = 400;
const TURN_MS = 20;

const nameOf = (view: View) => String(view.props.accessibilityLabel || wordsOf(view)).trim();

function isPressable({ props }: View): boolean {
  const state = props.accessibilityState as { disabled?: boolean } | null | undefined;
  return Boolean(props.focusable && props.accessible && !state?.disabled);
}

const roleOf = ({ props }: View) => props.accessibilityRole ?? props.role;

const isField = ({ name, props }: View) => name === 'AndroidTextInput' && props.editable !== false;

/** What a member can do to the phone. Every step waits until it can be taken. */
export function createPhone(bundle: Script, service: TestService) {
  const kept: Kept = { disk: new Map(), vault: new Map(), reminders: new Set() };
  const errors: string[] = [];
  let app: { engine: Engine; views: Views } | undefined;
  let onDrawn: (() => void) | undefined;
  let isPatient = false;

  function running() {
    if (!app) throw new Error('The app is closed: open it first.');
    return app;
  }

  const texts = () =>
    running()
      .views.shown()
      .filter(({ name }) => name === 'RCTText')
      .map(wordsOf);

  function touch(view: View) {
    const point = { identifier: 0, target: view.tag, pageX: 1, pageY: 1, timestamp: performance.now() };
    running().views.send(view, 'topTouchStart', { ...point, touches: [point], changedTouches: [point] });
    running().views.send(view, 'topTouchEnd', { ...point, touches: [], changedTouches: [point] });
  }

  function write(field: View, text: string) {
    const eventCount = Number(field.props.mostRecentEventCount ?? 0) + 1;
    running().views.send(field, 'topChange', { text, eventCount });
  }

  async function find(what: string, fits: (view: View) => boolean): Promise<View> {
    const deadlineMs = performance.now() + PATIENCE_MS;
    do {
      await pause(BETWEEN_STEPS_MS);
      const view = running().views.shown().find(fits);
      if (view) return view;
    } while (errors.length === 0 && performance.now() < deadlineMs);
    throw new Error([`No ${what}.`, ...errors, `On the screen: ${texts().join(' | ')}`].join('\n'));
  }

  const phone = {
    /** A walk that ends with any is red. One that provokes an error takes it out: `errors.splice(0)`. */
    errors,
    texts,
    /** The names of all that can be tapped now. */
    buttons: () => running().views.shown().filter(isPressable).map(nameOf),

    /** All that the phone holds, secrets and reminders too. */
    kept: () => [
      ...kept.disk,
      ...kept.vault,
      ...[...kept.reminders].map((id): [string, string] => ['reminder', id]),
    ],

    /** Calls back after every change of the screen, however short it stands. */
    watch(look: () => void) {
      onDrawn = look;
    },

    /** Fills in every field, and ticks a box and a choice. */
    fillIn(textFor: (field: View) => string) {
      const views = running().views.shown();
      for (const view of views) if (isField(view)) write(view, textFor(view));
      for (const role of ['checkbox', 'radio']) {
        const choice = views.find((view) => isPressable(view) && roleOf(view) === role);
        if (choice) touch(choice);
      }
    },

    /** Taps every button of that name that is there now, if any. */
    press(name: RegExp) {
      const views = running().views.shown();
      views.filter((view) => isPressable(view) && name.test(nameOf(view))).forEach(touch);
    },

    /** Answers that are asked for while it is patient are waited for without end, however busy the machine is. */
    bePatient(patient: boolean) {
      isPatient = patient;
      app?.engine.bePatient(patient);
    },

    /** Closes the window that lies over the screen, if any. */
    dismiss() {
      const [top] = running().views.shown();
      if (top && isWindow(top)) running().views.send(top, 'topRequestClose');
    },

    /** Starts the app afresh: from its icon, by a link to that route, or by a tap on a notification with that data. */
    open(route?: string, push: object | null = null) {
      phone.close();
      const link = route ? `${appConfig.expo.scheme}:/${route}` : null;
      const engine = createEngine(() => service.world.clock.now(), errors);
      app = { engine, views: installViews(engine, () => onDrawn?.()) };
      installReactModules(engine, link);
      installExpoModules(engine, kept, { link, push });
      engine.bePatient(isPatient);
      engine.start(bundle);
    },

    /** Follows a link while the app is running. */
    follow(route: string) {
      running().engine.emit('url', { url: `${appConfig.expo.scheme}:/${route}` });
    },

    /** Looks at another app for a moment. */
    lookAway() {
      for (const state of ['background', 'active']) {
        running().engine.emit('appStateDidChange', { app_state: state });
      }
    },

    /** Pulls the page down to refresh it, where that does anything. */
    pullDown() {
      const page = running()
        .views.shown()
        .find(({ name }) => name === 'AndroidSwipeRefreshLayout');
      if (page) running().views.send(page, 'topRefresh');
    },

    /** Remembers what the phone holds now, and gives the way back to it for a closed app. */
    remember() {
      const before = structuredClone(kept);
      return () => void Object.assign(kept, structuredClone(before));
    },

    /** Loses what the app has stored under such keys. */
    forget(keys: RegExp) {
      for (const key of [...kept.disk.keys()]) if (keys.test(key)) kept.disk.delete(key);
    },

    /** Kills the app; what it has stored stays. */
    close() {
      app?.engine.kill();
      app = undefined;
    },

    /** Leaves the app closed, past its welcome and signed in. `who` is an account's name ("solo") or an address. */
    async signInAs(who: string) {
      kept.disk.set('has_seen_welcome', 'true');
      phone.open('/auth/email');
      await phone.enterEmailAndCode(who);
      phone.close();
    },

    async enterEmailAndCode(who: string) {
      await phone.type(/^Email/, emailOf(who));
      await phone.tap(/Получить код/);
      await phone.tap(/Понятно/);
      await phone.type(/Код из письма/, service.code(who));
      await phone.tap(/^Войти$/);
      await phone.tap(/Понятно/);
    },

    sees: (words: RegExp) =>
      find(`text ${words}`, (view) => view.name === 'RCTText' && words.test(wordsOf(view))),

    /** By its label for a screen reader, else by its words. */
    async tap(name: RegExp) {
      touch(await find(`button ${name}`, (view) => isPressable(view) && name.test(nameOf(view))));
    },

    async type(name: RegExp, text: string) {
      write(await find(`field ${name}`, (view) => isField(view) && name.test(nameOf(view))), text);
    },

    /** An event of the first view of that native class: `send('RNCWebView', 'topMessage', { data })`. */
    async send(className: string, event: string, payload: object) {
      running().views.send(await find(className, ({ name }) => name === className), event, payload);
    },

    /** Waits until the app has had nothing to do for a while: no request, no native call, no change on its screen. */
    async settle(quietMs = QUIET_MS) {
      const doings = () => [service.attempts().length, ...texts()].join();
      let before = '';
      for (let quiet = 0; quiet < quietMs; quiet += TURN_MS) {
        await pause(TURN_MS);
        if (running().engine.isBusy() || before !== doings()) quiet = 0;
        before = doings();
      }
    },

    /** Android's back button. */
    async back() {
      const top = await find('screen', () => true);
      if (isWindow(top)) running().views.send(top, 'topRequestClose');
      else running().engine.emit('hardwareBackPress');
    },

    goOffline: () => void (network.online = false),
  };
  return phone;
}
