/*
 * Exercises the programme store without a screen, on a controlled clock and against a test
 * service. A visit creates, subscribes and opens a store, and coming back opens the same one
 * again. Counting the requests tells an answer that was kept from one that was fetched.
 */
import { MINUTE_MS } from '@/lib/clock';
import { saveProfile } from '@/lib/profile/profileStore';
import { network } from '@/platform/http.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass, takeOverTime } from '@testing/sync/time';
import { outdateSupplyPrograms } from '../snapshots/supplyProgramSnapshots';
import { createSupplyProgram } from './createSupplyProgram';

const PROGRAM = 'GET /supply/programs';
const STATUS = 'GET /membership/status';

type Visit = ReturnType<typeof createSupplyProgram>;

/**
 * Undoes each visit after its test, so that no subscription or running load reaches into the next
 * one.
 */
const leaves: (() => void)[] = [];
let service: TestService;

beforeEach(async () => {
  takeOverTime();
  // The file was loaded by the real clock.
  outdateSupplyPrograms();
  service = startService();
  await signOut();
  // The volumes expected below rest on this weight: 80 gives 2,9 кг, and the 78 saved later gives
  // 2,8 кг.
  await saveProfile({ basic: { weight: 80 } });
});
afterEach(() => {
  // splice(0) empties the list while handing over its entries, so none is called twice.
  leaves.splice(0).forEach((leave) => leave());
});

/** A read that fails is sent once more after a pause. */
async function comeBack(visit: Visit, durationMs = 5_000) {
  // Not awaited, because a load that waits on a timer can't settle until the clock is moved on.
  void visit.open();
  await pass(durationMs);
}

async function visit(id = 'protein_module', durationMs?: number): Promise<Visit> {
  // Subscribing also connects the store to changes of member, so a sign-out reaches it without
  // another open.
  const program = createSupplyProgram(id);
  leaves.push(
    program.subscribe(() => {}),
    program.close,
  );
  await comeBack(program, durationMs);
  return program;
}

/** The error's text, or the volume that the programme offers. */
function shownBy(program: Visit) {
  const { content } = program.get();
  if (content.kind === 'ready') return content.program.profile_preview.label;
  return content.kind === 'failed' ? content.text : content.kind;
}

test('a programme seen two minutes ago is asked for again, a younger one only on a return to it', async () => {
  const first = await visit();
  expect(shownBy(first)).toBe('Белок 2,9 кг');
  first.close();
  // This store already shows the answer to the same question, so it skips the snapshot and asks
  // the service: the second request.
  await comeBack(first);
  expect(service.requests(PROGRAM)).toHaveLength(2);

  // A new store shows nothing yet and finds a snapshot young enough to do without a request.
  expect(shownBy(await visit())).toBe('Белок 2,9 кг');
  expect(service.requests(PROGRAM)).toHaveLength(2);

  await pass(2 * MINUTE_MS);
  await visit();
  expect(service.requests(PROGRAM)).toHaveLength(3);
});

test('once an order has been paid, the programme is asked for again, however young its last answer', async () => {
  await visit();
  // Only the next visit has to ask. The one after it lives on the snapshot that this visit wrote,
  // hence two requests and not three.
  outdateSupplyPrograms();
  await visit();
  await visit();
  expect(service.requests(PROGRAM)).toHaveLength(2);
});

test('offline a guest sees the last answer, but not for another weight', async () => {
  await visit();
  // By now the snapshot is too old to be enough, but it is shown before the request fails, and the
  // failure leaves it there.
  await pass(5 * MINUTE_MS);
  network.online = false;
  const program = await visit();
  expect(shownBy(program)).toBe('Белок 2,9 кг');

  program.close();
  network.online = true;
  // The weight is part of the question's key, so the programme on the screen is dropped and no
  // snapshot matches.
  await saveProfile({ basic: { weight: 78 } });
  network.online = false;
  await comeBack(program);
  expect(shownBy(program)).toMatch(/^Нет связи/);

  network.online = true;
  void program.reload();
  await pass(5_000);
  expect(shownBy(program)).toBe('Белок 2,8 кг');
});

test('whoever comes back before the answer waits for the same one, and a late one to who left is dropped', async () => {
  const held = service.hold(PROGRAM);
  // With no time passed the request is still held, so the return finds it pending under the same
  // key and shares it.
  const program = await visit('protein_module', 0);
  program.close();
  await comeBack(program, 0);
  held.release();
  await pass();
  expect(shownBy(program)).toBe('Белок 2,9 кг');
  expect(service.requests(PROGRAM)).toHaveLength(1);

  const late = service.hold(PROGRAM);
  const other = await visit('carb_module', 0);
  // Closing cancels the run, and the released answer no longer changes the state.
  other.close();
  late.release();
  await pass();
  expect(shownBy(other)).toBe('loading');
});

test.each([
  ['', {}, 'Не передан id модуля'],
  ['no_such_module', {}, 'HTTP 404'],
  ['protein_module', { ok: true, program: { id: 'protein_module' } }, 'Некорректный ответ программы'],
])('the programme %p, answered with %j, says %p', async (id, answer, text) => {
  // Repeated because a failed read is sent again and must meet the same answer.
  if ('ok' in answer) service.tamper(PROGRAM, () => answer, { times: 9 });
  expect(shownBy(await visit(id))).toBe(text);
});

test('only who is known to be no member is told so, and nobody sees the quota of who was here before', async () => {
  expect((await visit()).get().isGuest).toBe(true);

  await signIn(service, 'trainer');
  const program = await visit('mass_module');
  expect(program.get()).toMatchObject({ isGuest: false, content: { program: { is_active_for_user: true } } });

  // A 404 counts as an answer, so the member becomes a guest, unlike with the lost requests of the
  // last test.
  service.fault(STATUS, { status: 404 });
  program.close();
  await comeBack(program);
  expect(program.get().isGuest).toBe(true);

  await signOut();
  // Nobody opens the store here: the change of member itself clears it and loads the programme
  // anew.
  await pass(5_000);
  expect(program.get()).toMatchObject({ isGuest: true, content: { program: { is_active_for_user: false } } });
});

test('without a connection a member of whom nothing is kept is not called a guest', async () => {
  await signIn(service);
  // Neither a status nor an answer arrives, so isGuest keeps its initial false while the programme
  // loads on its own.
  service.fault(STATUS, { lose: 'request', times: 9 });
  expect((await visit()).get()).toMatchObject({ isGuest: false, content: { kind: 'ready' } });
});
