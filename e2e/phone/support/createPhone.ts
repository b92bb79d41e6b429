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

const nameOf = (view: View) => String(view.props.accessibilityLabel || wordsOf(view)).trim();

function isPressable({ props }: View): boolean {
  const state = props.accessibilityState as { disabled?: boolean } | null | undefined;
  return Boolean(props.focusable && props.accessible && !state?.disabled);
}

/** What a member can do to the phone. Every step waits until it can be taken. */
export function createPhone(bundle: Script, service: TestService) {
  const kept: Kept = { disk: new Map(), vault: new Map() };
  const errors: string[] = [];
  let app: { engine: Engine; views: Views } | undefined;

  function running() {
    if (!app) throw new Error('The app is closed: open it first.');
    return app;
  }

  const texts = () =>
    running()
      .views.shown()
      .filter(({ name }) => name === 'RCTText')
      .map(wordsOf);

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

    /** Starts the app afresh: from its icon, by a link to that route, or by a tap on a notification with that data. */
    open(route?: string, push: object | null = null) {
      phone.close();
      const link = route ? `${appConfig.expo.scheme}:/${route}` : null;
      const engine = createEngine(() => service.world.clock.now(), errors);
      app = { engine, views: installViews(engine) };
      installReactModules(engine, link);
      installExpoModules(engine, kept, { link, push });
      engine.start(bundle);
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
      const view = await find(`button ${name}`, (view) => isPressable(view) && name.test(nameOf(view)));
      const touch = { identifier: 0, target: view.tag, pageX: 1, pageY: 1, timestamp: performance.now() };
      running().views.send(view, 'topTouchStart', { ...touch, touches: [touch], changedTouches: [touch] });
      running().views.send(view, 'topTouchEnd', { ...touch, touches: [], changedTouches: [touch] });
    },

    async type(name: RegExp, text: string) {
      const field = await find(
        `field ${name}`,
        (view) => view.name === 'AndroidTextInput' && name.test(nameOf(view)),
      );
      const eventCount = Number(field.props.mostRecentEventCount ?? 0) + 1;
      running().views.send(field, 'topChange', { text, eventCount });
    },

    /** An event of the first view of that native class: `send('RNCWebView', 'topMessage', { data })`. */
    async send(className: string, event: string, payload: object) {
      running().views.send(await find(className, ({ name }) => name === className), event, payload);
    },

    /** Waits until the app has stopped asking the service and changing its screen. */
    async settle() {
      const doings = () => [service.attempts().length, ...texts()].join();
      for (let before; before !== doings(); await pause(QUIET_MS)) before = doings();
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
