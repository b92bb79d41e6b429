import type { Page } from '@playwright/test';
import type { App } from './support/app';
import { expect, test } from './support/journey';
import { exampleOf, PARAMETERS, ROUTES, takesParameters } from './support/routes';

const PEOPLE = ['solo', 'ward', 'trainer', 'newcomer', 'visitor'];

/** As they stand in an address, so the last one is an encoding that breaks off. */
const NONSENSE = [
  'abc',
  encodeURIComponent('Слово'),
  encodeURIComponent('{"items":[{'),
  encodeURIComponent('[0,{"name":[],"items":[0],"day":{}}]'),
  '9'.repeat(40),
  '-1.5',
  '%E0%A4%A',
];

/** The welcome is left by agreeing to its terms, the others by the phone's own back button. */
const WITHOUT_WAY_BACK = ['/welcome', '/day-panels', '/screens/ProfileScreen', '/screens/UploadScreen'];

/** Over the rounds, each parameter that the address lacks takes on each nonsense. Every third one is repeated. */
function withNonsense(address: string, round: number): string {
  const [path, query = ''] = address.split('?');
  const given = new URLSearchParams(query);
  const value = (index: number) => NONSENSE[(index + round) % NONSENSE.length];
  const absurd = PARAMETERS.filter((name) => !given.has(name)).map(
    (name, index) => `${name}=${value(index)}${index % 3 ? '' : `&${name}=${value(index + 1)}`}`,
  );
  return `${path}?${[query, ...absurd].filter(Boolean).join('&')}`;
}

/** Every other round, a good address gets the nonsense for company. */
function addressesOf(route: string, round: number): string[] {
  const filledWith = (value = 'nothing') => route.replace(/\[.*?\]/g, value);
  if (!takesParameters(route)) return [withNonsense(route, round)];
  const address = round % 2 ? filledWith(NONSENSE[round % NONSENSE.length]) : exampleOf(route);
  return [filledWith(), withNonsense(address, round)];
}

/**
 * Runs in the page: opens the address as a link does, without a start of the app, and reads the screen when it has
 * come to rest.
 */
async function openLink(address: string) {
  const WAY_ON = /^(←|Назад|Закрыть|На главную|Вернуться)/;
  const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
  const shown = (selector: string) =>
    all(selector).filter((element) => element.checkVisibility({ visibilityProperty: true }));
  const nameOf = (element: HTMLElement) => element.ariaLabel || element.innerText;
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

  async function until(isTrue: () => boolean, patienceMs: number) {
    const end = performance.now() + patienceMs;
    while (!isTrue() && performance.now() < end) await pause(20);
    return isTrue();
  }

  /** All that is read or heard there. */
  const read = () =>
    [
      document.body.innerText,
      ...shown('[aria-label]').map((element) => element.ariaLabel),
      ...shown('input, textarea').map((field) => (field as HTMLInputElement).value),
    ].join('\n');

  /** A map takes seconds to draw itself, beside a page that is long there. */
  const isLoading = () =>
    !all('iframe').length && shown('[role=progressbar]:not([aria-valuenow])').length > 0;
  /** Nothing but a title and the tabs. */
  const isBlank = () => {
    const frame = new Set(
      shown('[role=heading], h1, [role=tab]').flatMap(({ innerText }) => innerText.split('\n')),
    );
    return document.body.innerText.split('\n').every((line) => !line.trim() || frame.has(line));
  };

  const isInReach = (element: HTMLElement) => {
    const { left, top, width, height } = element.getBoundingClientRect();
    const hit = document.elementFromPoint(left + width / 2, top + height / 2);
    return element.ariaDisabled !== 'true' && element.contains(hit);
  };

  history.replaceState(null, '', address);
  dispatchEvent(new PopStateEvent('popstate'));

  let seen = '';
  let restingSince = performance.now();
  const isResting = () => {
    const now = location.href + read();
    if (now !== seen || isLoading() || isBlank()) restingSince = performance.now();
    seen = now;
    return performance.now() - restingSince > 120;
  };
  await until(isResting, 15_000);
  const text = read();
  const result = { text, isBlank: isBlank(), isLoading: isLoading(), leadsOn: false };

  // Alerts wait for one another, and each takes no tap as long as that may belong to what called it up.
  const answer = () => shown('[role=dialog] button').findLast(isInReach);
  for (let alerts = 0; alerts < 3; alerts += 1) {
    await until(() => !shown('[role=dialog]').length || !!answer(), 1000);
    const pressed = answer();
    if (!pressed) break;
    pressed.click();
    await until(() => !pressed.isConnected, 1000);
  }

  if (shown('[role=tab]').some(isInReach)) return { ...result, leadsOn: true };
  const way = shown('[role=button], button, a').find(
    (element) => WAY_ON.test(nameOf(element)) && isInReach(element),
  );
  const { href } = location;
  way?.click();
  return { ...result, leadsOn: !!way && (await until(() => location.href !== href, 3000)) };
}

async function arrive(app: App, page: Page, person: string) {
  if (person === 'visitor') {
    await app.close();
    await app.store('has_seen_welcome', 'true');
    await app.close();
  } else await app.signInAs(person);
}

// What still loads is known by its turning wheel.
test.use({ contextOptions: { reducedMotion: 'no-preference' } });

for (const [index, person] of PEOPLE.entries()) {
  for (const isOnline of [true, false]) {
    test(`every route opens for ${person} ${isOnline ? 'online' : 'offline'}`, async ({
      app,
      page,
      consoleErrors,
    }) => {
      test.setTimeout(600_000);
      await arrive(app, page, person);
      if (!isOnline) await app.goOffline();
      await app.open();
      await expect(page.getByRole('tab').first()).toBeVisible();

      const breaches: string[] = [];
      for (const route of ROUTES) {
        for (const address of addressesOf(route, index * 2 + Number(!isOnline))) {
          const { text, isBlank, isLoading, leadsOn } = await page.evaluate(openLink, address);
          const found = [
            isBlank && 'blank',
            isLoading && 'never done with loading',
            !leadsOn && !WITHOUT_WAY_BACK.includes(route) && 'no way on',
            ...(text.match(/.*(undefined|\bNaN\b|\[object |\bnull\b|\bInfinity\b).*/g) ?? []),
            ...consoleErrors.splice(0),
          ].filter(Boolean);
          if (found.length > 0) breaches.push(`${address.slice(0, 100)}: ${found.join('; ')}`);
        }
      }
      expect(breaches).toEqual([]);
    });
  }
}
