/*
 * Plays one history of actions against a staged phone and service, and throws if a promise about
 * saved changes is broken. `runHistory` performs the steps, and `press` notes each newly typed
 * change in a ledger. `clearUp` then puts phone and service in order and sends what still waits
 * through the same `press`. At the end the ledger is held against the service's records to give
 * each change its fate.
 */
import { SECOND_MS } from '@/lib/clock';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { takeOverTime } from '../sync/time';
import { type Change, changeOf, factsOf, type SlotName } from './slots';
import { createStage, type Stage, type Who } from './stage';
import type { Action, History } from './steps';

/** Longer than a request may take, and every wait for the disk. */
const ALL_SETTLED_MS = 20 * SECOND_MS;

/**
 * One entry for each change typed, in that order. `isToldSaved` turns true once a submit has given
 * the change back, and such a change must be found applied at the end.
 */
interface Typed {
  slot: SlotName;
  change: Change;
  isToldSaved: boolean;
}

function ensure(holds: unknown, promise: string, evidence: unknown): asserts holds {
  if (!holds) throw new Error(`${promise}: ${JSON.stringify(evidence)}`);
}

/** As the forms do: what waits is shown and sent again, and only without it can anything new be typed. */
function press(stage: Stage, ledger: Typed[], slot: SlotName, copy = 0, thing = 0) {
  const screen = stage.screen(slot, copy);
  if (!screen) return;
  const { owner, queued } = screen;
  const { ready, busy, pending } = queued.get();
  // Gives undefined instead of a promise when the slot can't take a press; `clearUp` counts that
  // as a failure, the steps don't.
  if (!ready || busy) return;

  let given = pending;
  if (!given) {
    given = changeOf(slot, ledger.length + 1, owner, thing);
    ledger.push({ slot, change: given, isToldSaved: false });
  }
  // Matched by `request_id`, so a change sent again leads back to the entry made when it was typed
  // and adds no second one.
  const entry = ledger.find(({ change }) => change.request_id === given.request_id);
  ensure(entry, 'Something waits that nobody typed', given);
  // Only a new change may be handed over as a function; one that waits has already been built.
  const isBuiltLate = factsOf(slot).isBuiltLate && !pending;
  return queued.submit(isBuiltLate ? async () => given : given).then((sent) => {
    ensure(!sent || sent.request_id === given.request_id, 'Another change was reported as saved', [
      given,
      sent,
    ]);
    // A submit that gives nothing back has failed, and must leave a message if the screen is still
    // open.
    if (sent) entry.isToldSaved = true;
    else ensure(!screen.isOpen || queued.get().message, 'A failed save said nothing', given);
    return sent;
  });
}

function perform(stage: Stage, action: Action, save: (action: Action & { do: 'save' }) => void) {
  const { phone } = stage;
  switch (action.do) {
    case 'save':
      return save(action);
    case 'reopen':
      return void stage.openScreens();
    case 'signIn':
      return void stage.signIn(action.who);
    case 'kill':
      // 0 kills the phone at once; otherwise the count is set one lower, so 3 becomes 2.
      return void (action.afterWrites === 0
        ? (phone.isDead = true)
        : (phone.writesUntilKill = action.afterWrites - 1));
    case 'failStorage':
      return void (phone.storageFault = { ...action });
    case 'answer':
      if (action.with === 'nothing') stage.service.isHollow = true;
      else phone.mishaps = Array(action.times).fill(action.with);
  }
}

const storedFor = (slot: SlotName, who: Who) => {
  const { key, isSecret } = factsOf(slot);
  // Secret entries have the owner in their key as four hex digits per letter: "anna" becomes
  // 0061006e006e0061.
  const owner = isSecret
    ? [...who].map((letter) => letter.charCodeAt(0).toString(16).padStart(4, '0')).join('')
    : who;
  return [...(isSecret ? vault : disk).entries].filter(([each]) => each.startsWith(key + owner));
};

/** With a phone and a service in order: what waits is seen, goes out, and makes room for the next change. */
async function clearUp(stage: Stage, ledger: Typed[], slots: SlotName[]) {
  stage.phone.heal();
  stage.service.isHollow = false;
  await stage.start();
  for (const who of ['anna', 'boris'] as const) {
    void stage.signIn(who);
    await stage.live(SECOND_MS);
    for (const slot of slots) {
      const waits = storedFor(slot, who);
      const screen = stage.screen(slot, 0);
      ensure(screen?.queued.get().ready, 'A slot stays closed', { slot, who, waits });
      const { pending } = screen.queued.get();
      ensure(waits.length === (pending ? 1 : 0), 'A waiting change is not shown', { slot, waits });
      // With a change waiting there are two rounds: the first sends it, the second shows that a
      // new one can follow. Otherwise one round is enough.
      for (let left = pending ? 2 : 1; left > 0; left--) {
        const outcome = press(stage, ledger, slot);
        await stage.live(SECOND_MS);
        ensure(await outcome, 'A slot in order sends nothing', { slot, who, state: screen.queued.get() });
      }
      ensure(storedFor(slot, who).length === 0, 'A change that has arrived still waits', { slot, who });
    }
  }
}

/** Fails when a promise is broken. Gives what became of the history's changes. */
export async function runHistory({ who, seed, slots, steps }: History): Promise<string[]> {
  takeOverTime();
  const stage = createStage(slots, seed);
  const ledger: Typed[] = [];
  // Collected so that the remaining steps still run; the first is thrown after `clearUp`, unless
  // that throws before.
  const failures: unknown[] = [];
  await stage.start();
  void stage.signIn(who);
  await stage.live(100);

  for (const { pauseMs, ...action } of steps) {
    perform(stage, action, ({ slot, copy, thing }) => {
      // The remainder fits any number to the slots in play: 5 with two slots gives index 1. With
      // no slots the name is undefined and the step is skipped.
      const name = slots[slot % slots.length];
      if (name) press(stage, ledger, name, copy, thing)?.catch((error) => failures.push(error));
    });
    await stage.live(pauseMs);
  }
  await stage.live(ALL_SETTLED_MS);
  // `clearUp` types changes of its own. They are checked below like the others but cut from the
  // result, which tells only of the history's own.
  const typedCount = ledger.length;
  await clearUp(stage, ledger, slots);
  if (failures.length > 0) throw failures[0];
  ensure(stage.service.broken.length === 0, 'A request went wrong', stage.service.broken);

  const fates = ledger.map(({ slot, change, isToldSaved }) => {
    const { request_id: id } = change;
    const isApplied = stage.service.applied.has(id);
    // A refusal counts only if its status is final for that slot.
    const isRefused = stage.refusals.get(id)?.some((status) => factsOf(slot).finalStatuses.includes(status));
    ensure(isApplied || !isToldSaved, 'A change was reported as saved, and is not', change);
    // A change neither applied nor refused passes only if it was never stored; its fate is then
    // 'not taken on'.
    ensure(isApplied || isRefused || !stage.stored.has(id), 'A stored change was lost', change);
    return `${slot} ${isApplied ? 'applied' : isRefused ? 'refused' : 'not taken on'}`;
  });
  return fates.slice(0, typedCount);
}
