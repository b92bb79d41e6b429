/*
 * Drives the application store against a started test service and looks at what a member or the
 * service would notice: alerts, store state, requests and filed applications. Most tests begin
 * with `openAccepted` and then make the service fail, wait or answer differently. Alerts are used
 * up when taken, so each check covers those shown since the last one. The last two tests call the
 * pure helpers directly.
 */
import { localToday, addDays, type LocalDay } from '@/lib/localDay';
import { getAuthSession } from '@/lib/session/authSession';
import { membershipOf } from '@service/world/membership/membership';
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { takeAlerts } from '@testing/alerts';
import { type Applicant, isUnderage, missingFields } from './applicant';
import { createApplication } from './createApplication';
import { statementRuns } from './statementRuns';

const APPLY = 'POST /membership/apply';

/**
 * The spaces around the name and the capital in the email are there to be cleaned: the first test
 * expects the service to hold both without them.
 */
const ANNA: Applicant = {
  fullName: ' Иванова Анна ',
  email: 'Guest@velmolab.example',
  emailVerified: true,
  phone: '+7 900 123-45-67',
  birthDateIso: '1990-03-12',
  correspondenceAddress: 'Примерск, ул. Лесная, 2',
};

/**
 * The bundle is loaded here because `submit` and `openStatement` stop with an alert while there is
 * no bundle hash. Null starts the test signed out.
 */
async function openAccepted(who: string | null = 'guest') {
  const service = startService();
  await (who ? signIn(service, who) : signOut());
  const application = createApplication();
  await application.bundle.load();
  application.accept(true);
  return { service, application };
}

test('new documents must be accepted again, and an application whose answer was lost is filed once', async () => {
  const { service, application } = await openAccepted();
  // From here the service has other documents than those the store loaded, so the next submit
  // carries an outdated hash.
  const { bundle_sha256 } = await service.control('POST /__control/membership/new-documents');
  await application.submit(ANNA);
  expect(takeAlerts()).toEqual([expect.stringContaining('Документы обновились')]);
  expect(application.get().accepted).toBe(false);
  // The refusal has already loaded the new bundle, so the member only has to accept again.
  expect(application.bundle.sha256()).toBe(bundle_sha256);

  application.accept(true);
  // The service files the application but the answer never arrives. The store therefore keeps its
  // request id, and the next submit repeats it, which is why one application is found below.
  service.fault(APPLY, { lose: 'answer' });
  await application.submit(ANNA);
  // A profile that cannot be reloaded must not make a filed application look failed.
  const reloadProfile = jest.fn().mockRejectedValue(new Error('offline'));
  await application.submit(ANNA, reloadProfile);

  expect(takeAlerts()).toEqual([
    expect.stringContaining('Не удалось отправить заявку: Нет связи'),
    expect.stringContaining('Заявка отправлена'),
  ]);
  expect(reloadProfile).toHaveBeenCalledTimes(1);
  expect(membershipOf(service.member('guest'))).toMatchObject({
    contact: { full_name: 'Иванова Анна', email: 'guest@velmolab.example' },
    applications: [{ status: 'submitted' }],
  });

  // The next application is a new one, and so meets the one under review.
  await application.submit(ANNA);
  expect(takeAlerts()).toEqual([expect.stringContaining('Заявка уже отправлена')]);
});

test('a dead token leads to a new sign-in', async () => {
  const { service, application } = await openAccepted();
  service.refuseTokens('guest', 'token_expired');
  await application.submit(ANNA);
  expect(takeAlerts()).toEqual([expect.stringContaining('Нужно войти снова')]);
  // The dead session is removed as well as reported.
  expect(await getAuthSession()).toBeNull();
});

test('a double tap sends once, and an admission at once needs no alert', async () => {
  const { service, application } = await openAccepted();
  await service.control('POST /__control/membership/admission', { at_once: true });
  // Both calls start before either ends. The first sets `submitting` before its first await, so
  // the second returns without a request or an alert.
  await Promise.all([application.submit(ANNA), application.submit(ANNA)]);
  expect(service.requests(APPLY)).toHaveLength(1);
  expect(takeAlerts()).toEqual([]);
});

test('an application under way is neither filed for the next member nor reported to them', async () => {
  const { service, application } = await openAccepted();
  // Holding the profile save stops `submit` between its two requests, which is where the member
  // changes.
  const saving = service.hold('POST /membership/profile/upsert');
  const sent = application.submit(ANNA);
  await saving.arrived;
  await signIn(service, 'boris@mail.example');
  saving.release();
  await sent;
  expect([service.attempts(APPLY), takeAlerts()]).toEqual([[], []]);
});

test('a statement made from other documents is not shown, and withdraws the acceptance', async () => {
  const { service, application } = await openAccepted();
  // Only the hash in the answer differs, so the request itself succeeds and the store's own
  // comparison has to catch it.
  service.tamper('POST /membership/application/preview', (body) => ({
    ...body,
    legal_bundle_sha256: 'other',
  }));
  await application.openStatement(ANNA);
  expect(application.get()).toMatchObject({
    accepted: false,
    statement: { kind: 'failed', text: expect.stringContaining('Документы обновились') },
  });

  // An unfinished profile may still be previewed: neither the short phone nor the empty date stops
  // `openStatement`.
  await application.openStatement({ ...ANNA, phone: '+7 9', birthDateIso: '' });
  expect(application.get().statement).toMatchObject({
    kind: 'ready',
    text: expect.stringContaining('Иванова Анна'),
  });
});

test('somebody signed out is asked to confirm their address before they see the statement', async () => {
  const { application } = await openAccepted(null);
  // The bundle is loaded even without a session, so the refusal comes from the identity check and
  // not from missing documents.
  await application.openStatement(ANNA);
  expect(application.get().statement).toEqual({
    kind: 'failed',
    text: 'Сначала подтвердите почту в блоке регистрации.',
  });
});

test('what is missing is named in order, and one may apply from the sixteenth birthday', () => {
  const unfinished = {
    ...ANNA,
    fullName: ' Анна ',
    emailVerified: false,
    phone: '+7 900',
    birthDateIso: '1990-02-30',
  };
  // The address is filled in and so is not named. The birth date has the right shape, but February
  // has no 30th.
  expect(missingFields(unfinished)).toBe('ФИО, подтверждённая почта, телефон, дата рождения');
  expect(isUnderage(unfinished)).toBe(false);

  // Today's date with 16 taken from the year: on 2030-05-07 this gives 2014-05-07, exactly
  // sixteen. Born a day later, one is still fifteen.
  const born = localToday().replace(/^\d+/, (year) => String(Number(year) - 16)) as LocalDay;
  expect([born, addDays(born, 1)].map((birthDateIso) => isUnderage({ ...ANNA, birthDateIso }))).toEqual([
    false,
    true,
  ]);
});

test('links are found letter for letter, the longest first, and of equal labels the later counts', () => {
  // One label is repeated, one begins with another and holds characters special to regular
  // expressions, and two entries lack a label or a code. "и" has no code, so it stays plain text.
  const links = [
    ['Устав', 'old'],
    ['Устав (ред. 2)', 'second'],
    ['Устав', 'first'],
    ['', 'empty'],
    ['и', ''],
  ] as const;
  // "(ред! 2)" differs from the longer label by one character, so only "Устав" matches there;
  // "устав" fails on its case.
  const runs = statementRuns(
    'Устав (ред. 2) и Устав (ред! 2), устав',
    links.map(([label, document_code]) => ({ label, document_code })),
  );
  expect(runs).toEqual([
    { text: 'Устав (ред. 2)', documentCode: 'second' },
    { text: ' и ' },
    { text: 'Устав', documentCode: 'first' },
    { text: ' (ред! 2), устав' },
  ]);
});
