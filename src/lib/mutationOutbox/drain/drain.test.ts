/*
 * Runs the outbox against scripted handlers, a disk in memory and a fake clock, and checks what
 * was sent, which outcomes were reported and what stayed queued. A test scripts the answers for an
 * item, queues changes and lets time go by with `pass`; once its script has run out, an item gets
 * an accepting answer. `outbox.sent` lists the attempts in order, repeats included. Setting the
 * system time moves the clock without firing timers, which is how sleep and clock errors are
 * staged, and `bootOutbox` starts the app again over the same disk.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../clock';
import {
  familyRemoval,
  familyReplacement,
  mealRebalance,
  personalPurchase,
  receiptFor,
} from '../mutations.fixture';
import type { MutationOperation } from '../operation';
import {
  bootOutbox,
  diskError,
  gate,
  goodAnswer,
  onDisk,
  OUTBOX_KEY,
  pass,
  startOutbox,
} from '../scriptedOutbox.fixture';

/**
 * The rejection is created only when the handler runs; made any earlier, it would be a rejected
 * promise that nobody handles yet.
 */
const refusal =
  (status: number, fields = {}) =>
  () =>
    Promise.reject({ status, ...fields });
const offline = () => Promise.reject(new TypeError('Network request failed'));
/**
 * Never settles, so an attempt that gets this ends by the watchdog, by expiry or with the app.
 */
const silence = () => new Promise(() => {});
/**
 * One answer is used up per attempt. A week of tries, mostly half an hour apart, takes about 340,
 * so a thousand keeps the item from reaching the accepting answer.
 */
const always = <Answer>(answer: Answer) => Array<Answer>(1000).fill(answer);
const marks = (sent: MutationOperation[]) =>
  sent.map(({ payload }) => `${payload.item_key}:${payload.is_purchased}`);

// The middle of the jitter's range, so that delays are exact.
const withoutJitter = async () =>
  void jest.spyOn((await import('../../random')).random, 'fraction').mockReturnValue(0.5);

describe('sending', () => {
  test('a mark is on the disk as in flight before it is sent, and gone once it is answered', async () => {
    const outbox = await startOutbox();
    // The handler reads the disk while it is being run. Its result names no outcome, so it counts
    // as an ack and comes back whole as the event's `response`.
    outbox.script('oats', (_, context) => ({
      context,
      onDisk: JSON.parse(disk.entries.get(OUTBOX_KEY)!).operations,
    }));
    await outbox.enqueueMutation(personalPurchase('oats'));
    await pass();

    expect(outbox.events).toMatchObject([
      {
        type: 'changed',
        operation: { status: 'pending', op_id: expect.stringMatching(/^mout_\w+_\w{10}_shopping$/) },
      },
      {
        type: 'ack',
        user_id: 'usr_solo',
        response: {
          context: { reason: 'retry_timer', identity: { user_id: 'usr_solo' } },
          onDisk: [{ status: 'in_flight', attempt_count: 1 }],
        },
      },
      { type: 'changed' },
      { type: 'drained', response: { attempted: 1, acknowledged: 1, next_attempt_at_ms: null } },
    ]);
    expect(disk.entries.has(OUTBOX_KEY)).toBe(false);
    expect(jest.getTimerCount()).toBe(0);
  });

  test('what is queued during a run goes out in one follow-up, and only that reports "drained"', async () => {
    const outbox = await startOutbox();
    const answer = gate();
    outbox.script('oats', () => answer.opened);
    await outbox.enqueueMutation(personalPurchase('oats'));
    await pass();
    await outbox.enqueueMutation(personalPurchase('milk'));
    await outbox.enqueueMutation(personalPurchase('rice'));
    // Called while oats is still out, this joins the run in progress instead of starting another:
    // its result carries that run's reason and its single attempt.
    const shared = outbox.activateMutationOutboxAccount('app_foreground');
    await pass();
    expect(outbox.sentItems()).toEqual(['oats']);

    answer.open();
    await pass();
    expect(await shared).toMatchObject({ reason: 'retry_timer', attempted: 1 });
    expect(outbox.sentItems()).toEqual(['oats', 'milk', 'rice']);
    expect(outbox.eventTypes().filter((type) => type === 'drained')).toHaveLength(1);
  });

  test('a full outbox refuses a 51st item, takes a change of one of the 50, and sends each once', async () => {
    const outbox = await startOutbox({ withHandlers: false });
    const items = Array.from({ length: 50 }, (_, place) => `item_${place}`);
    for (const item of items) await outbox.enqueueMutation(personalPurchase(item));
    await pass(3500);
    expect(outbox.events.at(-1)?.response).toMatchObject({
      handler_missing: true,
      retried: 50,
      attempted: 0,
    });

    await expect(outbox.enqueueMutation(personalPurchase('one more'))).rejects.toThrow(
      'mutation_outbox_capacity_exceeded',
    );
    await outbox.enqueueMutation(personalPurchase('item_0', false));
    outbox.registerHandlers();
    await pass(1000);
    // The first change of item_0 had not been attempted, so the new one could take its place
    // without a 51st slot. It then went to the back of the queue.
    expect(marks(outbox.sent)).toEqual([...items.slice(1).map((item) => `${item}:true`), 'item_0:false']);
  });

  test('a change that was being sent when the app was killed goes out again under the same request id', async () => {
    const killed = await startOutbox();
    killed.script('oats', silence);
    const { request_id } = await killed.enqueueMutation(personalPurchase('oats'));
    await pass();

    // The interrupted attempt left the change on the disk as in flight with a count of 1. The
    // request id has to stay, since the service may have seen that attempt.
    const outbox = await bootOutbox();
    expect(await outbox.activateMutationOutboxAccount('app_boot')).toMatchObject({ acknowledged: 1 });
    expect(outbox.sent).toMatchObject([{ request_id, attempt_count: 2 }]);
  });
});

describe('retrying', () => {
  test('a mark is tried at growing intervals until it expires after a week', async () => {
    const outbox = await startOutbox();
    await withoutJitter();
    outbox.script('oats', ...always(offline));
    await outbox.enqueueMutation(personalPurchase('oats'));
    await pass(8 * DAY_MS);

    const times = outbox.sent.map(({ last_attempt_at_ms }) => last_attempt_at_ms! / 1000);
    const waits = times.slice(1).map((time, place) => time - times[place]!);
    // The delays climb to half an hour and stay there. `last_attempt_at_ms` marks the start of an
    // attempt, and being offline fails at once, so the gaps are the delays themselves.
    expect(waits.slice(0, 8)).toEqual([1, 5, 30, 120, 600, 1800, 1800, 1800]);
    expect(Math.round((times.at(-1)! - times[0]!) / 3600)).toBe(7 * 24);
    expect(outbox.outcomes().slice(-2)).toEqual(['retry', 'failed']);
    expect(jest.getTimerCount()).toBe(0);
  });

  test('a mark that expired unsent ends as failed, and the member can still have it sent', async () => {
    const outbox = await startOutbox();
    const { op_id } = await outbox.enqueueMutation(personalPurchase('oats'));
    jest.setSystemTime(Date.now() + 8 * DAY_MS);
    await pass();
    expect(outbox.sent).toEqual([]);
    expect(outbox.outcomes()).toEqual(['failed']);

    await outbox.retryMutationOperation(op_id);
    await pass();
    expect(outbox.outcomes()).toEqual(['failed', 'ack']);
  });

  test('changes that expired unsent keep no newer one out or waiting', async () => {
    const outbox = await startOutbox();
    for (let item = 0; item < 50; item++) await outbox.enqueueMutation(personalPurchase(`item_${item}`));
    jest.setSystemTime(Date.now() + 8 * DAY_MS);
    await pass();
    await outbox.enqueueMutation(personalPurchase('milk'));
    // Rice stands ahead of eggs in the same family stream and lapses a millisecond later. An
    // expired change closes no stream, so eggs can go out.
    await outbox.enqueueMutation({ ...familyReplacement('rice'), expires_at_ms: Date.now() + 1 });
    await outbox.enqueueMutation(familyReplacement('eggs'));
    jest.setSystemTime(Date.now() + 1);
    await pass();
    expect(outbox.sentItems()).toEqual(['milk', 'eggs']);
  });

  // Chance shifts the first delay of 1000 ms by up to a tenth: 0 gives 900, and 0.9999 gives 1100.
  // A wait that the service asked for is not shortened by chance, which would make 108,000 of
  // 120,000, but a whole day is cut to six hours.
  test.each([
    [0, undefined, 900],
    [0.9999, undefined, 1100],
    [0, 120_000, 120_000],
    [0, DAY_MS, 6 * HOUR_MS],
  ])(
    'with chance at %d and a retry-after of %s the wait is %i ms',
    async (fraction, retry_after_ms, waitMs) => {
      const outbox = await startOutbox();
      jest.spyOn((await import('../../random')).random, 'fraction').mockReturnValue(fraction);
      outbox.script('oats', refusal(503, { retry_after_ms }));
      await outbox.enqueueMutation(personalPurchase('oats'));

      await pass(waitMs - 1);
      expect(outbox.sent).toHaveLength(1);
      await pass(1);
      expect(outbox.sent).toHaveLength(2);
    },
  );

  test('a plan change fails at its eighth attempt', async () => {
    const outbox = await startOutbox();
    outbox.script('plan', ...always(refusal(503)));
    await outbox.enqueueMutation(mealRebalance());
    await pass(3 * HOUR_MS);

    expect(outbox.outcomes()).toEqual([...Array(7).fill('retry'), 'failed']);
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([
      {
        status: 'failed',
        last_error: { category: 'unknown', message: 'retry_attempts_exhausted', status: 503 },
      },
    ]);
  });

  test('a change of the personal plan is still sent when the app is next opened after days', async () => {
    const outbox = await startOutbox();
    await outbox.enqueueMutation(mealRebalance());
    jest.setSystemTime(Date.now() + 3 * DAY_MS);
    await pass();
    expect(outbox.outcomes()).toEqual(['ack']);
  });

  test('a change that expires on its way is reported as failed', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', silence);
    // The expiry falls within the 30 s that a mark's handler is given, so no retry for a timeout
    // is reported first.
    await outbox.enqueueMutation({ ...personalPurchase('oats'), expires_at_ms: Date.now() + 10_000 });
    await pass(MINUTE_MS);
    expect(outbox.outcomes()).toEqual(['failed']);
  });

  // `before` holds the answers that come ahead of the hanging one. The reconciliation starts 750
  // ms after the receipt and is given 15 s, which makes 15,750.
  test.each([
    ['a mark', personalPurchase('oats'), [], 30_000, 'mutation_handler_timeout'],
    ['a family change', familyReplacement('oats'), [], 20_000, 'mutation_handler_timeout'],
    [
      'a reconciliation',
      familyReplacement('oats'),
      [goodAnswer],
      15_750,
      'family_receipt_reconciliation_timeout',
    ],
  ])(
    'the watchdog gives up on %s, and its late answer changes nothing',
    async (_, input, before, afterMs, code) => {
      const outbox = await startOutbox();
      const late = gate();
      outbox.script('oats', ...before, () => late.opened);
      await outbox.enqueueMutation(input);
      await pass(afterMs - 1);
      expect(outbox.outcomes()).not.toContain('retry');

      await pass(1);
      // The attempt has been judged a timeout by now. This answer would count as an ack, but it
      // must neither remove the change nor add an outcome.
      late.open();
      await pass();
      expect(outbox.outcomes().at(-1)).toBe('retry');
      expect(await outbox.getMutationOutboxOperations()).toMatchObject([
        { last_error: { category: 'timeout', code } },
      ]);
      await pass(MINUTE_MS);
      expect(await outbox.getMutationOutboxOperations()).toEqual([]);
    },
  );

  test('a failed read or write loses nothing, and the outbox takes the work up again by itself', async () => {
    const outbox = await startOutbox();
    await outbox.enqueueMutation(personalPurchase('oats'));
    // The read fails, and the outbox comes back to it after 30 s, so nothing has been sent at 29
    // s.
    onDisk('get', diskError);
    await pass(29_000);
    expect(outbox.sent).toEqual([]);

    // This time the mark is sent but cannot be taken off the disk. No ack is reported while the
    // disk still holds it, and 30 s later it goes out a second time.
    onDisk('remove', diskError);
    await pass(1000);
    expect(outbox.outcomes()).toEqual([]);
    await pass(30_000);
    expect(outbox.sentItems()).toEqual(['oats', 'oats']);
    expect(outbox.outcomes()).toEqual(['ack']);
  });
});

describe('when the network may be back', () => {
  // The second column says whether the hint cuts the wait short. When offline, the mark was last
  // tried at 2556 s and is next due at 4356 s, so after an hour it is in mid-wait. Where the
  // service did answer, the wait stands.
  test.each([
    ['was lost', true, offline],
    ['was never answered', true, silence],
    ['was answered 500', false, refusal(500)],
    ['was told to wait', false, refusal(429, { retry_after_ms: 50 * MINUTE_MS })],
  ])('a mark that %s for an hour goes out at once: %s', async (_name, goesOut, answer) => {
    const outbox = await startOutbox();
    await withoutJitter();
    outbox.script('oats', ...always<() => Promise<unknown>>(answer));
    await outbox.enqueueMutation(personalPurchase('oats'));
    await pass(HOUR_MS);

    outbox.script('oats');
    expect(await outbox.activateMutationOutboxAccount()).toMatchObject({ acknowledged: Number(goesOut) });
  });

  test('an attempt that is still hanging on the dead network is repeated right after it fails', async () => {
    const outbox = await startOutbox();
    await withoutJitter();
    const hanging = gate();
    // Offline attempts at 0, 1 and 6 s put the hanging one at 36 s, shortly before the hint. Its
    // own delay would be two minutes, but the hint that came meanwhile has it repeated within a
    // second.
    outbox.script('oats', offline, offline, offline, () => hanging.opened.then(offline));
    await outbox.enqueueMutation(personalPurchase('oats'));
    await pass(40_000);

    void outbox.activateMutationOutboxAccount();
    await pass();
    hanging.open();
    await pass(1000);
    expect(outbox.outcomes().at(-1)).toBe('ack');
  });

  test('false hopes do not use up the attempts of a plan change', async () => {
    const outbox = await startOutbox();
    outbox.script('plan', ...always(offline));
    await outbox.enqueueMutation(mealRebalance());
    await pass();
    for (let hope = 0; hope < 10; hope++) await outbox.activateMutationOutboxAccount();

    // The first attempt and ten prompted ones make eleven, past the eight at which a plan change
    // otherwise fails.
    expect(outbox.outcomes()).toEqual(Array(11).fill('retry'));
  });
});

describe('a wrong clock', () => {
  test('a retry time worked out a year ahead does not freeze the item once the clock is right', async () => {
    const outbox = await startOutbox();
    const trueTime = Date.now();
    // The failed attempt works out its retry time from this false date. Seen from the true time it
    // lies a year off, far beyond the six hours that a wait may last, so the outbox does not hold
    // to it.
    jest.setSystemTime(trueTime + 365 * DAY_MS);
    outbox.script('oats', offline);
    await outbox.enqueueMutation(personalPurchase('oats', true));
    await pass();

    jest.setSystemTime(trueTime);
    await outbox.enqueueMutation(personalPurchase('oats', false));
    await pass();
    expect(marks(outbox.sent)).toEqual(['oats:true', 'oats:true', 'oats:false']);
  });

  test('after a jump ahead a new change does not wait for a timer that only seems overdue', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', refusal(429, { retry_after_ms: HOUR_MS }));
    await outbox.enqueueMutation(personalPurchase('oats'));
    await pass();

    // By the clock the hour is over, but the timer itself has not moved and would fire only an
    // hour from now. Queuing milk has to bring about a run of its own, and oats, now due, goes
    // along.
    jest.setSystemTime(Date.now() + 2 * HOUR_MS);
    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass();
    expect(outbox.sentItems()).toEqual(['oats', 'oats', 'milk']);
  });
});

describe('order', () => {
  test('a newer mark never overtakes an attempted one, while other items go on', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', offline, offline);
    await outbox.enqueueMutation(personalPurchase('oats', true));
    await pass();
    // The older mark may have reached the service, so it is not replaced, and the newer one waits
    // behind it. Otherwise a late repeat of `true` would undo `false`.
    await outbox.enqueueMutation(personalPurchase('oats', false));
    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass();
    expect(jest.getTimerCount()).toBe(1);

    await pass(MINUTE_MS);
    expect(marks(outbox.sent)).toEqual(['oats:true', 'milk:true', 'oats:true', 'oats:true', 'oats:false']);
  });

  test('a mark that fails behind the back of a newer one cannot be retried over it', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', offline, refusal(422));
    const older = await outbox.enqueueMutation(personalPurchase('oats', true));
    await pass();
    await outbox.enqueueMutation(personalPurchase('oats', false));
    await pass(MINUTE_MS);

    expect(outbox.outcomes()).toEqual(['retry', 'failed', 'ack']);
    // The newer value has been accepted, and sending the older one now would overwrite it.
    expect(await outbox.retryMutationOperation(older.op_id)).toBe(false);
  });

  test('a waiting family change holds back its own stream only, which then builds on its revision', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', offline);
    await outbox.enqueueMutation(familyReplacement('oats', { base: 12 }));
    await outbox.enqueueMutation(familyReplacement('rice', { base: 12 }));
    await outbox.enqueueMutation(familyRemoval('milk', { own: true, base: 4 }));
    await pass(MINUTE_MS);

    // Reconciling visits carry the status `receipt_accepted` and are left out here.
    const writes = outbox.sent.filter(({ status }) => status === 'in_flight');
    // Rice was queued on revision 12, but the receipt for oats moved the stream to 13, so both
    // copies of its base revision are brought up to date before it is sent. Milk is in another
    // stream and stays at 4.
    expect(
      writes.map(({ scope, payload }) => [scope.item_id, scope.base_revision, payload.base_revision]),
    ).toEqual([
      ['oats', 12, 12],
      ['milk', 4, 4],
      ['oats', 12, 12],
      ['rice', 13, 13],
    ]);
    expect(await outbox.getMutationOutboxOperations()).toEqual([]);
  });

  test('a conflict closes its stream and its item until it is cancelled, but not the reconciling', async () => {
    const outbox = await startOutbox();
    outbox.script('milk', refusal(409));
    await outbox.enqueueMutation(familyReplacement('oats'));
    const refused = await outbox.enqueueMutation(familyRemoval('milk'));
    await outbox.enqueueMutation(familyReplacement('rice'));
    // This is in another stream but concerns the refused item, so it is the item's key that holds
    // it back.
    await outbox.enqueueMutation(familyRemoval('milk', { own: true }));
    await pass(HOUR_MS);
    await outbox.activateMutationOutboxAccount();
    expect(outbox.sentItems()).toEqual(['oats', 'milk', 'oats']);
    expect(outbox.outcomes()).toEqual(['ack', 'conflict', 'ack']);

    await outbox.cancelMutationOperation(refused.op_id);
    await pass();
    expect(outbox.sentItems().slice(3)).toEqual(['rice', 'milk']);
  });

  test('a conflict that nobody deals with frees its stream after a day', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', refusal(409));
    await outbox.enqueueMutation(familyReplacement('oats'));
    // The day counts from the refusal and not from the moment rice was queued: 1 h here and 23 h
    // below.
    await pass(HOUR_MS);
    await outbox.enqueueMutation(familyReplacement('rice'));
    await pass(23 * HOUR_MS - 1);
    expect(outbox.sentItems()).toEqual(['oats']);

    await pass(1);
    expect(outbox.sentItems()).toEqual(['oats', 'rice']);
  });

  test('accepted changes are visited last, and one that waits holds nothing back', async () => {
    const killed = await startOutbox();
    killed.script('oats', goodAnswer, offline);
    await killed.enqueueMutation(familyReplacement('oats'));
    await pass(750);
    await killed.enqueueMutation(familyReplacement('rice'));
    await pass();
    expect(killed.sentItems()).toEqual(['oats', 'oats', 'rice']);
    await killed.enqueueMutation(personalPurchase('milk'));

    const outbox = await bootOutbox();
    // Lets both reconciliations fall due before the first run, so that milk goes ahead of them
    // although it was queued last.
    await pass(MINUTE_MS);
    await outbox.activateMutationOutboxAccount('app_boot');
    expect(outbox.sentItems()).toEqual(['milk', 'oats', 'rice']);
  });
});

describe('a family change', () => {
  test('is acknowledged twice: for its receipt and, 750 ms later, for the list', async () => {
    const outbox = await startOutbox();
    // The list may have moved on since: it stands at 15, while this change made 13.
    outbox.script('oats', goodAnswer, () => ({
      outcome: 'ack',
      response: { canonical_revision: 15, new_revision: 13 },
    }));
    await outbox.enqueueMutation(familyReplacement('oats'));
    await pass(749);
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([
      { status: 'receipt_accepted', accepted_delta: { new_revision: 13 } },
    ]);

    await pass(1);
    expect(outbox.outcomes()).toEqual(['ack', 'ack']);
    expect(outbox.sent[1]).toMatchObject({ status: 'receipt_accepted', reconciliation_attempt_count: 1 });
    // Rice is queued on 12 but gets 15, the revision of the list as last read; a write built on 12
    // would be out of date.
    const next = await outbox.enqueueMutation(familyReplacement('rice', { base: 12 }));
    expect(next.payload.base_revision).toBe(15);
  });

  test('keeps no delta that its handler did not vouch for', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', (operation) => ({ ...goodAnswer(operation), delta_valid: false }));
    await outbox.enqueueMutation(familyReplacement('oats'));
    await pass();
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([
      { accepted_revision: 13, accepted_delta: null },
    ]);
  });

  test('is sent again when its receipt is wrong, and what is behind it goes out even if it never is right', async () => {
    const outbox = await startOutbox();
    // Fits the sent change except for the owner, so it cannot vouch for this write, which
    // therefore does not count as accepted.
    const wrongReceipt = (sent: MutationOperation) => ({
      mutation_receipt: { ...receiptFor(sent), owner_id: 'fam_2' },
    });
    outbox.script('oats', ...always(wrongReceipt));
    await outbox.enqueueMutation(familyReplacement('oats'));
    await outbox.enqueueMutation(personalPurchase('milk'));
    await pass(3 * HOUR_MS);

    // Milk has to wait for the eighth attempt, after which the family change ends as failed and no
    // longer stands in its way.
    expect(outbox.sentItems()).toEqual([...Array(8).fill('oats'), 'milk']);
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([
      { status: 'failed', last_error: { code: 'family_plan_ack_persist_failed' } },
    ]);
  });

  test('never fails or expires once it is accepted', async () => {
    const outbox = await startOutbox();
    // The change made revision 13, so a list at 12 does not contain it yet and cannot confirm it.
    const staleList = () => ({ canonical_revision: 12 });
    outbox.script(
      'oats',
      goodAnswer,
      refusal(409),
      refusal(401),
      refusal(422),
      staleList,
      ...always(offline),
    );
    await outbox.enqueueMutation(familyReplacement('oats'));
    await pass(2 * DAY_MS);

    // The first outcome is the ack for the receipt. The 409, 401 and 422 that would stop a write
    // count as mere retries once the change is accepted.
    expect(new Set(outbox.outcomes().slice(1))).toEqual(new Set(['retry']));
    expect(await outbox.getMutationOutboxOperations()).toMatchObject([{ status: 'receipt_accepted' }]);
  });

  // The service has already taken the change, so a list that can no longer be read leaves nothing
  // to wait for, and the second ack closes it.
  test.each([403, 404, 410])('ends as applied when the list is answered %i', async (status) => {
    const outbox = await startOutbox();
    outbox.script('oats', goodAnswer, refusal(status));
    await outbox.enqueueMutation(familyReplacement('oats'));
    await pass(750);

    expect(outbox.outcomes()).toEqual(['ack', 'ack']);
    expect(await outbox.getMutationOutboxOperations()).toEqual([]);
    expect(jest.getTimerCount()).toBe(0);
  });

  test('fails when it is the write itself that is answered 403', async () => {
    const outbox = await startOutbox();
    outbox.script('oats', refusal(403));
    await outbox.enqueueMutation(familyReplacement('oats'));
    await pass();
    expect(outbox.outcomes()).toEqual(['failed']);
  });

  test('that a screen reconciles while our own read is failing is not reported as failed', async () => {
    const outbox = await startOutbox();
    const answer = gate();
    outbox.script('oats', goodAnswer, () => answer.opened.then(offline));
    const { op_id } = await outbox.enqueueMutation(familyReplacement('oats'));
    await pass(750);

    // Revision 12 is older than the accepted 13 and settles nothing. 13 does, and our own read,
    // still under way, then adds no outcome when it fails.
    expect(await outbox.reconcileFamilyMutationOperation(op_id, 12)).toBe(false);
    expect(await outbox.reconcileFamilyMutationOperation(op_id, 13)).toBe(true);
    answer.open();
    await pass(MINUTE_MS);
    expect(outbox.outcomes()).toEqual(['ack']);
  });
});
