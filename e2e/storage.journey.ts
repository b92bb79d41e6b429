import { isDiskFull } from '@/platform/diskFull';
import { expect, test } from './support/journey';

type Disk = typeof import('@/platform/keyValueStore');
type Session = typeof import('@/lib/session/authSessionService');

// These journeys try the store itself, with keys of their own.
test.afterEach(({ writtenKeys }) => writtenKeys.keys.clear());

test('stored texts outlast a restart, in the order in which they were written', async ({ app }) => {
  const before = await app.load<Disk>('src/platform/keyValueStore');
  await before.evaluate(({ keyValueStore: disk }) =>
    Promise.all([
      disk.set('a', 'старое'),
      disk.set('b', ''),
      disk.set('c', 'лишнее'),
      disk.set('a', 'новое'),
      disk.removeMany(['c', 'never stored']),
    ]),
  );
  await app.close();

  const after = await app.load<Disk>('src/platform/keyValueStore');
  expect(
    await after.evaluate(({ keyValueStore: disk }) =>
      Promise.all([disk.keys(), disk.getMany(['c', 'b', 'a'])]),
    ),
  ).toEqual([
    ['a', 'b'],
    [null, '', 'новое'],
  ]);
});

test('a write that does not fit fails as a full disk and keeps the old text', async ({ app, page, urls }) => {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Storage.overrideQuotaForOrigin', { origin: urls.app, quotaSize: 100_000 });
  await app.store('plan', 'старый');

  const disk = await app.load<Disk>('src/platform/keyValueStore');
  const failure = await disk.evaluate(({ keyValueStore }) => {
    const incompressible = Array.from({ length: 50_000 }, Math.random).join();
    return keyValueStore.set('plan', incompressible).catch(({ name, message }) => ({ name, message }));
  });

  expect(isDiskFull(failure)).toBe(true);
  expect(await app.stored('plan')).toBe('старый');
});

test('a sign-in outlasts a restart and a spell offline, and its token stays in its tab', async ({
  app,
  page,
}) => {
  await app.signInAs('solo');
  const session = await app.load<Session>('src/lib/session/authSessionService');
  const check = () => session.evaluate((module) => module.validateStoredAuthSession({ force: true }));

  await app.goOffline();
  expect((await check()).status).not.toBe('valid');
  await app.goOnline();
  expect((await check()).status).toBe('valid');

  const otherTab = await page.context().newPage();
  await otherTab.goto(page.url());
  expect(await otherTab.evaluate(() => sessionStorage.length + localStorage.length)).toBe(0);
});
