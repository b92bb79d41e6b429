/*
 * Runs the default handlers in a started app against a simulated service and judges them by the
 * outbox events, the stored operations and the requests that the service saw. Most tests queue a
 * change, disturb the service with a fault, a hold or an altered reply, and let time pass so that
 * the outbox sends and retries. A few call a handler directly through `handle`. A personal change
 * ends with one "ack", a family change with two: one for its receipt and one when its second phase
 * is over.
 */
import { network } from '@/platform/http.memory';
import { appliedWrites } from '@service/frame/once';
import { offerPatch, offerPatches } from '@testing/planOffers';
import { signIn } from '@testing/signIn';
import { editableSources, placeOf, removalOf, replacementOf } from '@testing/sync/listRows';
import { startSync } from '@testing/sync/startSync';
import { pass } from '@testing/sync/time';
import { DAY_MS, HOUR_MS, MINUTE_MS, SECOND_MS } from '../../clock';
import type { JsonRecord } from '../../read';
import { rowsOf } from '../../shopping/shoppingRows.fixture';
import { listSafeMutationKinds } from '../mutationKinds';
import {
  acceptedOperationOf,
  altered,
  familyPurchase,
  familyRebuild,
  familyRemoval,
  familyReplacement,
  mealPatch,
  mealRebalance,
  operationOf,
  personalPurchase,
  personalRebuild,
  recipePatch,
} from '../mutations.fixture';
import type { MutationOperation } from '../operation';

type Sync = Awaited<ReturnType<typeof startSync>>;

const FAMILY_LIST = 'GET /family/nutrition/shopping-list/week';
const SNAPSHOT = 'GET /v2/plan/snapshot';

/** Runs the registered handler outside a drain. */
async function handle({ app }: Sync, operation: MutationOperation) {
  // The identity is built from the operation's own actor, so the context always agrees with the
  // operation. A refusal must then come from who is really signed in.
  const identity = { logged_in: true, has_access_token: true, ...operation.actor };
  return app.getMutationHandler(operation.kind)?.(operation, {
    identity,
    reason: 'manual',
    signal: new AbortController().signal,
  });
}

test('the handlers are registered once, and any of the returned functions removes them all', async () => {
  const { app } = await startSync('solo', { withHandlers: false });
  // Reads the registry anew at each call and gives one handler or null per known kind.
  const registered = () => listSafeMutationKinds().map(app.getMutationHandler);
  app.registerDefaultMutationOutboxHandlers();
  const first = registered();
  const unregister = app.registerDefaultMutationOutboxHandlers();
  expect(first).not.toContain(null);
  expect(registered()).toEqual(first);

  // This function came from the second call, which found the handlers already in place, and it
  // must still remove them all.
  unregister();
  expect(registered()).toEqual(Array(8).fill(null));
  // Registering must work again after a removal, so no memory of the first registration may block
  // it.
  app.registerDefaultMutationOutboxHandlers();
  expect(registered()).not.toContain(null);
});

test('no handler sends anything once another member has signed in', async () => {
  const sync = await startSync('solo');
  await signIn(sync.service, 'family');
  await pass();
  // Counted after the sign-in has settled, so that its own requests do not enter the comparison.
  const before = sync.service.attempts().length;
  const inputs = [personalPurchase, familyPurchase, familyReplacement, familyRemoval, familyRebuild];
  const operations = [...inputs, recipePatch, mealRebalance, personalRebuild].map((make) =>
    operationOf(make()),
  );

  // The accepted replacement is added because its handler takes the other path, the one that looks
  // for the change in the family's data.
  for (const operation of [...operations, acceptedOperationOf(familyReplacement())]) {
    await expect(handle(sync, operation)).rejects.toThrow('другому аккаунту');
  }
  expect(sync.service.attempts()).toHaveLength(before);
});

// A status is taken from the text only where it stands as one: neither the port 443 nor the 404
// within 4041 counts. A status already set on the error wins over its text, so the fourth row
// gives 429 and not 500.
test.each([
  [new Error('upstream failed 503: gateway_timeout'), { status: 503, code: 'gateway_timeout' }],
  [new Error('HTTP_503'), { status: 503, code: 'HTTP_503' }],
  [new Error('HTTP 404: {"code": "gone"}'), { status: 404, code: 'gone' }],
  [Object.assign(new Error('HTTP 500'), { status: 429 }), { status: 429 }],
  [new Error('Failed to connect to host port 443: refused'), {}],
  [new Error('lost after 4041 ms'), {}],
  ['a text', {}],
])('the failure "%s" is passed on as an error with %j', async (thrown, fields) => {
  const sync = await startSync('solo');
  network.server = () => Promise.reject(thrown);
  const error = await handle(sync, operationOf(personalPurchase())).catch((passedOn: Error) => passedOn);
  expect(error).toBeInstanceOf(Error);
  // Spreading an error copies only its own enumerable fields. Message and stack stay out, and {}
  // means that no status or code was added.
  expect({ ...(error as Error) }).toEqual(fields);
});

test('a mark is done with any 2xx, even an empty one', async () => {
  const sync = await startSync('solo');
  sync.service.fault('PUT /', { status: 202, body: '' });
  await sync.app.enqueueMutation(personalPurchase());
  await pass();
  expect(sync.outcomes()).toEqual(['ack']);
});

// The first reply is a page of HTML and must not count as the service's answer; the second is an
// empty JSON object, which is enough for a mark.
test("a mark that a hotel's page has answered is sent again", async () => {
  const sync = await startSync('solo');
  sync.service.fault('PUT /', { body: '<html>Wi-Fi</html>' });
  sync.service.fault('PUT /', { body: {} });
  await sync.app.enqueueMutation(personalPurchase());
  await pass(MINUTE_MS);
  expect(sync.outcomes()).toEqual(['retry', 'ack']);
});

test('a request on a silent connection is aborted by the watchdog, and repeated under its id', async () => {
  const sync = await startSync('solo');
  const requests = jest.spyOn((await import('@/platform/http')).http, 'request');
  sync.service.hold('PUT /', 'request');
  sync.service.fault('PUT /', { body: {} });
  await sync.app.enqueueMutation(personalPurchase());
  await pass(29 * SECOND_MS);
  // This is the signal given to the request itself, so the test sees the request being aborted and
  // not just the outbox giving up its wait. It is still open after 29 seconds and aborted at 30.
  const signal = requests.mock.calls[0]?.[1]?.signal;
  expect(signal?.aborted).toBe(false);
  await pass(SECOND_MS);
  expect(signal?.aborted).toBe(true);

  await pass(MINUTE_MS);
  // Equal bodies show that the repeat carries the same request id, by which the service can tell
  // it from a new mark.
  const [first, second] = sync.service.requests('PUT /');
  expect([second?.body, sync.outcomes()]).toEqual([first?.body, ['retry', 'ack']]);
});

describe('a change of the personal plan', () => {
  /** As the plan tab does with an answer of GET /plan. */
  const holdPlanWithoutRevision = ({ app, screens }: Sync) =>
    app.publishPlanStoreSnapshot({ query: screens, plan: { ...screens.planState().plan } });

  async function queueDish(sync: Sync) {
    await sync.app.enqueueRecipePatchToPlanMutation(await offerPatch(sync.service, { kind: 'dish' }));
  }

  async function queueRebuild(sync: Sync) {
    // Two slots make this a batch, which the tests below need to see a change taken in whole or
    // answered in part.
    const offers = await offerPatches(sync.service, { kind: 'stock', slots: ['lunch', 'dinner'] });
    await sync.app.enqueueInventoryTodayRebuildToPlanMutationBatch(offers);
  }

  test('whose answer is cut is asked for again, and applied once', async () => {
    const sync = await startSync('solo');
    sync.service.fault('POST /plan/', { cut: true });
    await queueDish(sync);
    await pass(MINUTE_MS);
    expect(sync.outcomes()).toEqual(['retry', 'ack']);
    // Although the change was sent again after the cut answer, the service has applied it only
    // once.
    expect(appliedWrites(sync.service.world)).toHaveLength(1);
  });

  test('whose receipt the held plan cannot take is acknowledged after one forced refresh', async () => {
    const sync = await startSync('solo');
    await queueDish(sync);
    // Published after queueing and before time passes, so that the receipt meets a held plan it
    // cannot be applied to.
    holdPlanWithoutRevision(sync);
    await pass();
    expect(sync.screens.operations()[0]?.last_error?.code).toBe('plan_store_receipt_confirmation_pending');

    await pass(2 * SECOND_MS);
    expect(sync.outcomes()).toEqual(['retry', 'ack']);
    expect(sync.service.requests(SNAPSHOT)).toHaveLength(2);
    expect(appliedWrites(sync.service.world)).toHaveLength(1);
  });

  test('that is saved never ends as failed, even if no refresh gets through', async () => {
    const sync = await startSync('solo');
    await queueDish(sync);
    holdPlanWithoutRevision(sync);
    sync.service.fault(SNAPSHOT, { status: 500, times: 99 });
    await pass(2 * HOUR_MS);
    // The failing refreshes cost seven retries, yet the end is an "ack": "failed" would report a
    // change as lost that the service has saved.
    expect(sync.outcomes()).toEqual([...Array(7).fill('retry'), 'ack']);
    // The "ack" does not mark the held plan as validated; 0 is kept because no refresh has
    // confirmed it.
    expect(sync.screens.planState().metadata?.validatedAt).toBe(0);
  });

  test('is acknowledged when the held plan is already past it', async () => {
    const sync = await startSync('solo');
    // The write is held until the service's plan has moved on and the screen has loaded it. Its
    // receipt then reaches a plan that is already newer.
    const write = sync.service.hold('POST /plan/');
    await queueDish(sync);
    await pass();
    await sync.service.control('POST /__control/plan/revision', { email: 'solo' });
    await sync.screens.loadPlan();
    write.release();
    await pass();
    expect(sync.outcomes()).toEqual(['ack']);
  });

  test('of several meals is taken in whole, or else the plan is fetched anew', async () => {
    const sync = await startSync('solo');
    await queueRebuild(sync);
    await pass();
    // `source` tells the two ways apart: "mutation_receipt" when the held plan took in the reply,
    // "snapshot_endpoint" when the plan was fetched anew.
    expect(sync.screens.planState()).toMatchObject({ error: '', metadata: { source: 'mutation_receipt' } });

    await queueRebuild(sync);
    holdPlanWithoutRevision(sync);
    await pass();
    expect(sync.outcomes()).toEqual(['ack', 'ack']);
    expect(sync.screens.planState()).toMatchObject({ error: '', metadata: { source: 'snapshot_endpoint' } });
  });

  // The last row cuts the reply's patches to one although two meals were queued, so an answer in
  // part is refused like one with a wrong id, owner or revision.
  test.each([
    [{ 'mutation_receipt.request_id': 'another_request' }, queueDish],
    [{ 'mutation_receipt.request_id': 'another_request' }, queueRebuild],
    [{ 'mutation_receipt.owner_id': 'usr_ward' }, queueRebuild],
    [{ 'mutation_receipt.new_revision': 1 }, queueRebuild],
    [{ 'delta.patches.length': 1 }, queueRebuild],
  ])('fails on a reply with %j', async (changes, queue) => {
    const sync = await startSync('solo');
    sync.service.tamper('POST /plan/', (reply) => altered(reply, changes));
    await queue(sync);
    await pass();
    // A receipt that contradicts the operation ends a personal change with 422. The family changes
    // below are retried when their receipt is missing, with 502.
    expect(sync.screens.events.find(({ type }) => type === 'failed')?.operation?.last_error).toMatchObject({
      status: 422,
      code: 'mutation_receipt_invalid',
    });
  });

  test('of 13 meals fails without a request', async () => {
    const sync = await startSync('solo');
    const operation = operationOf(personalRebuild(Array.from({ length: 13 }, (_, meal) => mealPatch(meal))));
    expect(await handle(sync, operation)).toMatchObject({ code: 'inventory_plan_mutation_batch_invalid' });
    // Even attempts are counted, so the size of the batch must be checked before anything is sent.
    expect(sync.service.attempts('POST /plan/')).toEqual([]);
  });
});

describe('a family change', () => {
  // Relies on the list having a row with an editable source; without one the helpers below would
  // work on undefined.
  const firstEditable = (list: JsonRecord) => rowsOf(list).find((row) => editableSources(row).length > 0)!;

  function replace({ app, screens }: Sync) {
    const list = screens.family.shown();
    return app.enqueueFamilyBaseFoodReplacementBatch(
      replacementOf(list, firstEditable(list), 'buckwheat_dry'),
    );
  }

  // Takes the row from the member's own list, whereas `replace` works on the list of the whole
  // family.
  function removeOwn({ app, screens }: Sync) {
    const list = screens.mine.shown();
    return app.enqueueFamilyShoppingItemRemovalBatch(removalOf(list, 'mine', firstEditable(list)));
  }

  async function rebuild({ app, screens, service }: Sync) {
    const offers = await offerPatches(service, { who: 'family', kind: 'stock' });
    return app.enqueueFamilyInventoryTodayRebuildMutation({ ...placeOf(screens.family.shown()), ...offers });
  }

  // Each row holds the error code for a missing receipt, the function that queues the change, the
  // expected number of list reads made for reconciliation, and a part of the last "ack" response.
  // Only the replacement is looked for through such a read.
  test.each([
    ['family_base_replacement_receipt_invalid', replace, 1, { canonical_cache_persist_scheduled: true }],
    [
      'family_shopping_item_removal_receipt_invalid',
      removeOwn,
      0,
      { delta: { removals: expect.any(Array) } },
    ],
    ['family_inventory_rebuild_receipt_invalid', rebuild, 0, { canonical_revision: expect.any(Number) }],
  ])('outlasts "not ready" and %s, and ends in its second phase', async (code, queue, reads, response) => {
    const sync = await startSync('family');
    const { service, screens } = sync;
    service.fault('POST /family/', { status: 409, code: 'family_snapshot_not_ready' });
    service.tamper('POST /family/', (reply) => ({ ...reply, mutation_receipt: null }));
    await queue(sync);
    await pass(501);
    // Two attempts have been made by now: the first met the 409, the second a reply without its
    // receipt, which is the error kept here.
    expect(screens.operations()).toMatchObject([{ attempt_count: 2, last_error: { status: 502, code } }]);

    await pass(MINUTE_MS);
    expect(sync.outcomes()).toEqual(['retry', 'retry', 'ack', 'ack']);
    expect(screens.events.findLast(({ type }) => type === 'ack')?.response).toMatchObject(response);
    expect(service.requests(FAMILY_LIST).filter(({ query }) => query.reconciliation_week_key)).toHaveLength(
      reads,
    );
    expect(appliedWrites(service.world)).toHaveLength(1);
  });

  test('is looked for in its own week at its own revision, also when that week is over', async () => {
    const sync = await startSync('family');
    const { scope } = await replace(sync);
    await pass();
    // The service's clock moves on a week between the two phases, so the second one must use the
    // week kept with the operation and not the current one.
    sync.service.world.clock.set(new Date(Date.now() + 7 * DAY_MS).toISOString());
    await pass(SECOND_MS);

    expect(sync.outcomes()).toEqual(['ack', 'ack']);
    // The list must be at least one revision past the base: a base of 4 asks for "5", as text.
    expect(
      sync.service.requests(FAMILY_LIST).find(({ query }) => query.reconciliation_week_key)?.query,
    ).toMatchObject({
      min_family_plan_revision: String(Number(scope.base_revision) + 1),
    });
  });

  test('is looked for in the list less and less often', async () => {
    const sync = await startSync('family');
    // While the prepared list is held, the change does not show up in it, so each look ends in a
    // retry.
    await sync.service.control('POST /__control/family/switches', { email: 'family', prepared_list: 'held' });
    await replace(sync);
    await pass(30 * MINUTE_MS);

    const retries = sync.screens.events.flatMap(({ type, operation }) => (type === 'retry' ? operation : []));
    // The waits in seconds grow to ten minutes and stay there. The first eleven add up to 1375.75
    // seconds, about 23 minutes, so a twelfth look fits into the half hour and a thirteenth does
    // not.
    expect(retries.map((retry) => (retry.next_attempt_at_ms! - retry.updated_at_ms) / 1000)).toEqual([
      0.75, 1.5, 2.5, 3, 3, 5, 10, 30, 120, 600, 600, 600,
    ]);
  });

  // A list that names no week is accepted, but one that names another week is not. An older
  // revision, a missing contract version or another family also means looking again later.
  test.each([
    [{ week_key: null, week_index: null }, 'ack'],
    [{ family_plan_revision: 1 }, 'retry'],
    [{ mutation_contract_version: null }, 'retry'],
    [{ family_id: 'fam_2' }, 'retry'],
    [{ week_key: '2026-03-16' }, 'retry'],
    [{ week_index: 3 }, 'retry'],
  ])('meets a list with %j with "%s"', async (changes, outcome) => {
    const sync = await startSync('family');
    sync.service.tamper(FAMILY_LIST, (list) => altered(list, changes));
    await replace(sync);
    await pass(SECOND_MS);
    expect(sync.outcomes()).toEqual(['ack', outcome]);
  });

  test('that was accepted ends when the member is no longer in the family', async () => {
    const sync = await startSync('family');
    await replace(sync);
    await pass();
    // The member leaves after the receipt was accepted and before the second phase has looked at
    // the list.
    await sync.service.call('family', 'POST /family/leave');
    await pass(SECOND_MS);
    expect(sync.outcomes()).toEqual(['ack', 'ack']);
    // Nothing may stay behind, or the outbox would go on looking for a list that this member no
    // longer has.
    expect(sync.screens.operations()).toEqual([]);
  });
});
