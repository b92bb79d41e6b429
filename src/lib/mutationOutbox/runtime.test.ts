/*
 * Drives the whole outbox against a scripted service, an in-memory disk and timers that move only
 * when a test lets time pass. The tests queue changes, script the answers by item, and then read
 * what was sent, which events were heard and what is left on disk. Hooks on disk reads and writes
 * put a sign-out, a clear or a cancel into the middle of another step. Where a restart matters, a
 * second outbox is booted while the disk keeps its entries.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { signIn, signOut } from '@testing/signIn';
import { HOUR_MS } from '../clock';
import { familyReplacement, mealRebalance, personalPurchase, recipePatch } from './mutations.fixture';
import { bootOutbox, diskError, gate, onDisk, OUTBOX_KEY, pass, startOutbox } from './scriptedOutbox.fixture';

/**
 * Gives a function, so the rejected promise is made only when the service is called and somebody
 * is there to handle it.
 */
const refusal = (status: number) => () => Promise.reject({ status });
/**
 * Imported at the time of the call, so a test gets the session module that the registry holds at
 * that moment.
 */
const session = () => import('../session/authSession');
const endSession = async (code = 'auth_session_expired') =>
  (await import('../session/authSessionService')).invalidateStaleAuthSession(code);

describe('queueing', () => {
  test('nobody can queue or see the changes of another account', async () => {
    const outbox = await startOutbox();
    await outbox.enqueueMutation(personalPurchase('oats'));
    // One stranger differs in user, the other only in account. Comparing user ids alone would let
    // the second one in.
    const strangers = [{ user_id: 'usr_ward' }, { user_id: 'usr_solo', account_id: 'acc_other' }];
    for (const actor of strangers) {
      await expect(outbox.enqueueMutation(personalPurchase('milk', true, { actor }))).rejects.toThrow(
        'mutation_outbox_active_account_mismatch',
      );
    }
    expect(await outbox.getMutationOutboxOperations('usr_ward')).toEqual([]);
    // The padded id is the member's own and is trimmed before it is compared.
    expect(await outbox.getMutationOutboxOperations(' usr_solo ')).toHaveLength(1);

    const { getAuthSession, setAuthSession } = await session();
    // Same user, other account: the queued change is still there but must no longer be shown.
    await setAuthSession({ ...(await getAuthSession())!, account_id: 'acc_other' });
    expect(await outbox.getMutationOutboxOperations()).toEqual([]);
  });

  test('a clear waits for a change that is being queued, and takes it along', async () => {
    const outbox = await startOutbox();
    let cleared: Promise<void> | undefined;
    // The void keeps the disk read from waiting for the clear. The clear itself waits for the
    // queueing, so returning its promise here would leave each waiting for the other.
    onDisk('get', () => void (cleared = outbox.clearMutationOutboxForUser('usr_solo')));
    await outbox.enqueueMutation(personalPurchase());
    await cleared;
    // An hour goes by to show that no send was left scheduled; an ack would appear among the
    // events.
    await pass(HOUR_MS);

    expect(outbox.eventTypes()).toEqual(['changed', 'cleared']);
  });

  test('a sign-out in the middle of queueing refuses the change', async () => {
    const outbox = await startOutbox();
    // The session goes away during the first read, after queueing has begun, so the account has to
    // be checked again before anything is written.
    onDisk('get', (await session()).removeAuthSessionStorage);
    await expect(outbox.enqueueMutation(personalPurchase())).rejects.toThrow(
      'mutation_outbox_account_changed_before_persist',
    );
    expect(disk.entries.has(OUTBOX_KEY)).toBe(false);
  });

  test('a family request is queued once while it lives, and anew after it has failed', async () => {
    const outbox = await startOutbox();
    const request = familyReplacement('oats');
    outbox.script('oats', refusal(422));
    const first = await outbox.enqueueMutation(request);
    // The second call gets the stored operation back and raises no second event, so a double tap
    // sends one request.
    expect(await outbox.enqueueMutation(request)).toEqual(first);
    expect(outbox.eventTypes()).toEqual(['changed']);

    await pass();
    // The 422 has ended the first operation. The same request now makes a new one with its own id,
    // and that one is acknowledged.
    expect((await outbox.enqueueMutation(request)).op_id).not.toBe(first.op_id);
    await pass();
    expect(outbox.outcomes()).toEqual(['failed', 'ack']);
  });

  test('a second tap on a change that waits long does not put off what is due sooner', async () => {
    const outbox = await startOutbox();
    const request = familyReplacement('oats');
    // oats is put off for an hour, while the 503 lets milk be tried again after about a second.
    outbox.script('oats', () => ({ outcome: 'retry', retry_after_ms: HOUR_MS }));
    outbox.script('milk', refusal(503));
    await outbox.enqueueMutation(request);
    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass();

    // Queues the oats request again while both wait. If this set the timer by oats alone, milk
    // would be late; 1100 ms must be enough for its second attempt.
    await outbox.enqueueMutation(request);
    await pass(1100);
    expect(outbox.sentItems()).toEqual(['oats', 'milk', 'milk']);
  });

  test('a listener that throws disturbs neither the others nor the change', async () => {
    const outbox = await startOutbox();
    const heard = jest.fn();
    // The throwing listener is added first, so the other one hears the event only if the failure
    // is caught for each listener.
    outbox.subscribeMutationOutbox(diskError);
    const unsubscribe = outbox.subscribeMutationOutbox(heard);
    await outbox.enqueueMutation(personalPurchase());
    // Unsubscribed before the change is sent, so the ack is not heard and the count stays at one.
    unsubscribe();
    await pass();

    expect(heard).toHaveBeenCalledTimes(1);
    expect(outbox.outcomes()).toEqual(['ack']);
  });
});

describe("the member's actions", () => {
  test('a failed mark can be retried, a refused plan change only cancelled', async () => {
    const outbox = await startOutbox();
    // The two answers end the operations differently: the 422 leaves the mark failed, the 409
    // leaves the plan change in conflict.
    outbox.script('oats', refusal(422));
    outbox.script('plan', refusal(409));
    const mark = await outbox.enqueueMutation(personalPurchase('oats'));
    const change = await outbox.enqueueMutation(mealRebalance());
    await pass();

    expect(await outbox.retryMutationOperation(change.op_id)).toBe(false);
    expect(await outbox.retryMutationOperation(mark.op_id)).toBe(true);
    await pass();
    // A retry starts anew: the count is back at 1 and the earlier error is gone.
    expect(outbox.sent.at(-1)).toMatchObject({ op_id: mark.op_id, attempt_count: 1, last_error: null });

    // The refused change still occupies the plan stream, so another plan change is turned away
    // until the member cancels it.
    await expect(outbox.enqueueMutation(recipePatch())).rejects.toThrow('mutation_outbox_plan_stream_busy');
    expect(await outbox.cancelMutationOperation(change.op_id)).toBe(true);
    expect(outbox.events.at(-1)).toMatchObject({ type: 'changed', operation: { status: 'conflict' } });
    // Must resolve now that the stream is free; a rejection here fails the test.
    await outbox.enqueueMutation(recipePatch());
  });

  test('what is on its way cannot be cancelled, retried or reconciled; what waits behind it can', async () => {
    const outbox = await startOutbox();
    // Holds the answer back, so the first operation stays in flight while the member acts.
    const answer = gate();
    outbox.script('oats', () => answer.opened.then(refusal(422)));
    const sending = await outbox.enqueueMutation(familyReplacement('oats'));
    const waiting = await outbox.enqueueMutation(personalPurchase('milk'));
    await pass();

    expect(await outbox.cancelMutationOperation(sending.op_id)).toBe(false);
    expect(await outbox.retryMutationOperation(sending.op_id)).toBe(false);
    expect(await outbox.reconcileFamilyMutationOperation(sending.op_id, 13)).toBe(false);
    // Reconciling is refused for the waiting personal purchase too; cancelling it is the one
    // action here that succeeds.
    expect(await outbox.reconcileFamilyMutationOperation(waiting.op_id, 13)).toBe(false);
    expect(await outbox.cancelMutationOperation(waiting.op_id)).toBe(true);
    answer.open();
    await pass();
    // The cancelled milk is not sent even after the answer has freed the queue.
    expect(outbox.sentItems()).toEqual(['oats']);
  });

  test('what the service has accepted cannot be cancelled or sent anew', async () => {
    const outbox = await startOutbox();
    const { op_id } = await outbox.enqueueMutation(familyReplacement('oats'));
    await pass();

    expect(await outbox.cancelMutationOperation(op_id)).toBe(false);
    expect(await outbox.retryMutationOperation(op_id)).toBe(false);
    // The accepted change stays stored instead of being acknowledged away.
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([{ status: 'receipt_accepted' }]);
  });

  test('reconciling a refused family change lets the next one go out at once, on the revision seen', async () => {
    const outbox = await startOutbox();
    // The refusal also keeps rice from going out, since it waits behind oats among the family's
    // changes.
    outbox.script('oats', refusal(409));
    const { op_id } = await outbox.enqueueMutation(familyReplacement('oats'));
    await outbox.enqueueMutation(familyReplacement('rice'));
    await pass();

    expect(await outbox.reconcileFamilyMutationOperation(op_id, 15)).toBe(true);
    expect(outbox.events.at(-1)).toMatchObject({ type: 'changed', operation: { op_id } });
    await pass();
    // rice goes out with base revision 15, the one handed to the reconcile, and not with the one
    // it was queued on.
    expect(outbox.sent.at(-1)?.scope).toMatchObject({ item_id: 'rice', base_revision: 15 });
  });

  test('a cancel that loses the race against the drain says so', async () => {
    const outbox = await startOutbox();
    // Two gates: one keeps oats in flight to the end, the other holds the cancel's read until the
    // drain has gone ahead.
    const [answer, cancelsRead] = [gate(), gate()];
    outbox.script('oats', () => answer.opened);
    const { op_id } = await outbox.enqueueMutation(personalPurchase('oats'));
    await outbox.enqueueMutation(personalPurchase('milk'));

    // The cancel reads between the drain's own read and its marking of the operation.
    let cancel: Promise<boolean> | undefined;
    // The first hook fires on the drain's read and starts the cancel. The second is set from
    // inside it, so that it catches the cancel's read and not the drain's.
    onDisk('get', () => {
      cancel = outbox.cancelMutationOperation(op_id);
      onDisk('get', () => cancelsRead.opened);
    });
    await pass();
    // By now oats has been sent. The cancel goes on from there and has to notice that the
    // operation is no longer its to remove.
    cancelsRead.open();
    await pass();

    expect(outbox.sentItems()).toEqual(['oats']);
    expect(await cancel).toBe(false);
  });

  test('a run goes on when the last operation was cancelled under it after an earlier sign-out', async () => {
    const outbox = await startOutbox();
    await signOut();
    await signIn(outbox.service, 'solo');
    await pass();
    await outbox.enqueueMutation(personalPurchase('oats'));
    const last = await outbox.enqueueMutation(personalPurchase('milk'));
    // Cancels milk while oats is being sent, so the run finds its next operation gone and must
    // still end with a proper report.
    outbox.script('oats', () => outbox.cancelMutationOperation(last.op_id));

    expect(await outbox.drainMutationOutbox()).toMatchObject({
      reason: 'manual',
      attempted: 1,
      acknowledged: 1,
    });
  });
});

describe('accounts', () => {
  // oats is in flight when the member changes, and milk and rice wait behind it. The answer to
  // oats is let through only after the other member has queued a change of her own.
  test('after an account change in mid-air nothing more is sent, and the late answer changes nothing', async () => {
    const outbox = await startOutbox();
    const answer = gate();
    outbox.script('oats', () => answer.opened);
    for (const item of ['oats', 'milk', 'rice']) await outbox.enqueueMutation(personalPurchase(item));
    await pass();

    await signOut();
    // A sign-out clears without naming a user.
    expect(outbox.events.at(-1)).toEqual({ type: 'cleared', user_id: '' });
    const actor = await signIn(outbox.service, 'ward');
    await outbox.enqueueMutation(personalPurchase('eggs', true, { actor }));
    answer.open();
    await pass(HOUR_MS);

    expect(outbox.sentItems()).toEqual(['oats', 'eggs']);
    // The late answer to oats raises no ack; the only one belongs to the change of the member now
    // signed in.
    expect(outbox.events.filter(({ type }) => type === 'ack')).toMatchObject([{ user_id: 'usr_ward' }]);
    expect(disk.entries.has(OUTBOX_KEY)).toBe(false);
  });

  test('a session that changes while an attempt is being recorded is not used for it', async () => {
    const outbox = await startOutbox();
    const { setAuthSession } = await session();
    await outbox.enqueueMutation(personalPurchase('oats'));
    // The session is swapped during the write that records the attempt, which is after the queue
    // was read and before anything is sent.
    onDisk('set', () =>
      setAuthSession({ logged_in: true, email_verified: true, user_id: 'usr_ward', access_token: 't' }),
    );
    await pass(HOUR_MS);

    expect(outbox.sent).toEqual([]);
    // The attempt was recorded, so the operation has to be stored again as blocked and not left as
    // if in flight.
    expect(JSON.parse(disk.entries.get(OUTBOX_KEY)!).operations).toMatchObject([
      { status: 'auth_blocked', last_error: { message: 'active_account_not_available' } },
    ]);
  });

  test('a 401 parks the queue until the member has signed in again', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', refusal(401));
    const { request_id } = await outbox.enqueueMutation(personalPurchase('oats'));
    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass(HOUR_MS);
    // One outcome after a whole hour: a 401 is not retried by time, and milk is not tried with the
    // same session.
    expect(outbox.outcomes()).toEqual(['auth_blocked']);
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([
      { status: 'auth_blocked' },
      { status: 'pending' },
    ]);

    await signIn(outbox.service, 'solo');
    await pass();
    // oats is repeated under the same request_id, so the service can tell a repeat from a new
    // change. milk follows once oats is through.
    expect(outbox.sent).toMatchObject([{ request_id }, { request_id }, { scope: { item_id: 'milk' } }]);
  });

  test.each([
    ['the same member', 'solo', {}, ['oats']],
    ['another member', 'ward', {}, []],
    ['the same user under another account', 'solo', { account_id: 'acc_other' }, []],
  ])('changes outlive an ended session; then %s signs in', async (_, who, accountFields, sentItems) => {
    const ended = await startOutbox();
    await ended.enqueueMutation(personalPurchase('oats'));
    await endSession();
    await pass(HOUR_MS);
    // The drain reports itself blocked without attempting anything, and the changes are hidden
    // though still on disk.
    expect(ended.events.at(-1)?.response).toMatchObject({ auth_blocked: true, attempted: 0 });
    expect(await ended.getMutationOutboxOperations('usr_solo')).toEqual([]);
    expect(disk.entries.has(OUTBOX_KEY)).toBe(true);

    // Starts a second outbox on the disk the first one left, as after a restart of the app.
    const outbox = await bootOutbox();
    const { account, auth } = ended.service.signIn(who);
    const { applyLoggedInAccount } = await import('../session/authSessionService');
    await applyLoggedInAccount({ ...account, ...accountFields }, auth);
    await pass();
    expect(outbox.sentItems()).toEqual(sentItems);
    // Empty in all three cases: the same member's change was sent, and a stranger's arrival
    // removes what was stored.
    expect(disk.entries.has(OUTBOX_KEY)).toBe(false);
  });

  test('what a failed clear leaves behind is not shown, not sent and not in the way', async () => {
    const outbox = await startOutbox();
    await outbox.enqueueMutation(personalPurchase('oats'));
    // The removal fails, so the old queue stays on disk after the clear has rejected.
    onDisk('remove', diskError);
    await expect(outbox.clearMutationOutboxForUser('usr_solo')).rejects.toThrow('disk I/O error');
    // No timer may be left, or the old change could still be sent later.
    expect(jest.getTimerCount()).toBe(0);
    expect(await outbox.getMutationOutboxOperations()).toEqual([]);
    expect(await outbox.drainMutationOutbox()).toMatchObject({ auth_blocked: true });

    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass();
    // Queueing milk must not bring oats back, although the failed clear left it in storage.
    expect(outbox.sentItems()).toEqual(['milk']);
  });

  test('a failed read at start-up does not make the stored generation look foreign', async () => {
    const before = await startOutbox();
    // The clear moves the generation on, so the oats queued after it carries 1.
    await before.clearMutationOutboxForUser('usr_solo');
    await before.enqueueMutation(personalPurchase('oats'));

    const outbox = await bootOutbox();
    // Only reads that include the outbox's key fail; the session can still be read.
    disk.before = ({ keys }) => (keys.includes(OUTBOX_KEY) ? diskError() : undefined);
    await expect(outbox.activateMutationOutboxAccount('app_boot')).rejects.toThrow('disk I/O error');
    disk.before = () => {};
    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass();
    // Both carry generation 1: the failed read must not have left another number in force, or oats
    // and milk would belong to different generations.
    expect(outbox.sent).toMatchObject([{ actor: { generation: 1 } }, { actor: { generation: 1 } }]);
  });

  test('without a member a drain does nothing and says nothing', async () => {
    const outbox = await bootOutbox();
    // The report still names its reason but has an empty user, and no event is raised for
    // listeners.
    expect(await outbox.activateMutationOutboxAccount()).toMatchObject({
      user_id: '',
      reason: 'account_activated',
    });
    expect(await outbox.retryMutationOperation('mout_1')).toBe(false);
    expect(outbox.events).toEqual([]);
  });
});
