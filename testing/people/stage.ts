/*
 * Carries out the steps of a history on the app's modules, against a service held in memory, while
 * the ledger notes who entered what. An action is begun by perform without waiting for it; live
 * then lets time pass, clears alerts, has the ledger look at the accounts and loads the app again
 * after a kill. Events of the phone, the network and the service can strike at any moment, whereas
 * what a person does in the app is skipped during a sign-in or sign-out. The first app is loaded
 * by createStage itself, but start must be called before the first action, since it opens the tab.
 */
import { pause, SECOND_MS } from '@/lib/clock';
import { network } from '@/platform/http.memory';
import { emailOf, removeMember } from '@service/world/accounts';
import { membershipOf } from '@service/world/membership/membership';
import { startService } from '../startService';
import { loadApp as loadBasics } from '../sync/app';
import { createPhone } from '../sync/histories/phone';
import { pass } from '../sync/time';
import { createLedger, formOf, girthOf, goalOf } from './ledger';
import { type Action, PEOPLE, type Who } from './steps';

/** No second tap comes sooner than this. */
const QUICKEST_TAP_MS = 50;
/**
 * The fields that formOf() leaves out, the same for everybody. Only the numbered name, address and
 * allergy tell whose entry a form is.
 */
const VALID = {
  gender: 'Ж',
  height: '168',
  weight: '64,5',
  phone: '+7 900 123-45-67',
  birthDate: '12.03.1990',
};

async function loadApp() {
  return {
    ...(await loadBasics()),
    ...(await import('@/lib/profile/registrationDraft')),
    ...(await import('@/lib/signIn/emailAuthClient')),
    ...(await import('@/lib/signIn/signInWithCode')),
    ...(await import('@/lib/strength/strengthGoalStore')),
    ...(await import('@/profile/state/createProfileTab')),
  };
}

/** One phone that goes from hand to hand, through all the lives of the app that a history brings. */
export async function createStage(seed: number) {
  const service = startService();
  const { world } = service;
  const emails = PEOPLE.map(emailOf);
  // Done before the ledger first looks, so that it never takes in accounts of people outside
  // PEOPLE.
  for (const email of world.members.keys()) if (!emails.includes(email)) world.members.delete(email);
  const ledger = createLedger(world);
  const phone = createPhone(seed);
  let app = await loadApp();
  let tab: ReturnType<typeof openTab>;
  /** One thing at a time is done to an account, and nothing else meanwhile. */
  let isHandingOver = false;
  /** The newest entry in the form. */
  let typed = -1;
  let onSaved = () => {};

  /** What the first member has had from the start counts as their first entry. */
  function seedSolo() {
    const solo = service.member('solo');
    ledger.look();
    // The first entry in a new ledger, so its number is 0: the waist becomes 40 + 0, and the
    // ledger reads it back as 40 - 40 = 0.
    const entry = ledger.begin('form');
    // begin() credits whoever is signed in, or else the guest. The owner is set by hand, because a
    // guest's entry in this account would make check() fail.
    ledger.entries[entry]!.by = solo;
    ledger.end(entry, true);
    const { name, allergies, correspondenceAddress } = formOf(entry);
    Object.assign(solo.profile!.basic, { name });
    Object.assign(solo.profile!.dietary, { allergies });
    Object.assign(solo.profile!.measurements, girthOf(entry));
    Object.assign(membershipOf(solo).contact, {
      full_name: name,
      correspondence_address: correspondenceAddress,
    });
  }

  function openTab() {
    const view = { reveal() {}, focus() {}, showSaved: () => onSaved(), showSignedIn() {} };
    const opened = app.createProfileTab(view);
    void opened.loadProfileTab();
    return opened;
  }

  async function start() {
    // The clock and the source of chance belong to the modules just loaded, so they are replaced
    // in each life, and before runStartUp() so that start-up already uses them.
    Object.assign(app.clock, { now: () => Date.now() });
    app.random.fraction = phone.chance;
    isHandingOver = false;
    typed = -1;
    app.runStartUp();
    tab = openTab();
  }

  async function live(durationMs: number) {
    const endMs = Date.now() + durationMs;
    do {
      await pass(Math.max(0, endMs - Date.now()), () => phone.isDead);
      app.alerts.clear();
      ledger.look();
      // In a do-while loop, continue goes on to the condition, so the end time is still checked.
      if (!phone.isDead) continue;
      app = await loadApp();
      phone.revive();
      await start();
    } while (Date.now() < endMs);
  }

  // Lets one sign-in or sign-out run at a time. A failed change is swallowed, so that the flag is
  // released all the same.
  async function handOver(change: () => Promise<unknown>) {
    if (isHandingOver) return;
    const mine = app;
    isHandingOver = true;
    await pause(QUICKEST_TAP_MS);
    await change().catch(() => {});
    // After a restart the flag belongs to the new life, where start() has reset it. A late end
    // from the old life must not release a hand-over begun since.
    if (mine === app) isHandingOver = false;
  }

  async function signIn(who: Who, inTab: boolean) {
    const email = emailOf(who);
    // beginSignIn() has to stay first in the condition: it also records the guest as founder of an
    // account that may be made, which is needed outside the tab too. In the tab, nobody signs in
    // over an open session.
    if (!ledger.beginSignIn().isGuest && inTab) return;
    const { access } = tab;
    if (inTab) {
      access.editInput(email);
      await access.handleEmailRequestCode();
      access.editCode(service.code(email));
      await access.handleEmailConfirmCode();
    } else {
      // Outside the tab the sign-in goes through the client's functions, so the profile and the
      // tab have to be loaded explicitly afterwards.
      const { verificationId } = await app.requestCode(email);
      await app.signInWithCode(
        { email, verificationId, code: service.code(email) },
        { beforeSignIn: app.handOverRegistrationDraft },
      );
      await app.hydrateLoggedInProfileOnBoot();
      await tab.loadProfileTab();
    }
  }

  async function save(what: 'girth' | 'goal') {
    // Begun before the request, so that the entry belongs to whoever is signed in now, even if the
    // phone changes hands before the answer. Entry 3 sends a waist of 43, which check() traces
    // back to 3.
    const entry = ledger.begin(what);
    const saving =
      what === 'girth' ? app.updateBodyMeasurements(girthOf(entry)) : app.saveStrengthGoal(goalOf(entry));
    await saving.then(
      () => ledger.end(entry, true),
      () => ledger.end(entry, false),
    );
  }

  function act(action: Action): unknown {
    switch (action.do) {
      case 'type':
        typed = ledger.begin('form');
        return tab.forms.edit({ ...VALID, ...formOf(typed) });
      case 'saveForm':
        return tab.saving.handleSave({ acceptsFewDays: true });
      case 'resetDietary':
        return tab.saving.resetDietary();
      case 'saveGirth':
        return save('girth');
      case 'saveGoal':
        return save('goal');
      case 'signIn':
        return handOver(() => signIn(action.who, action.inTab));
      case 'signOut':
        return ledger.signedIn() && handOver(tab.access.handleEmailLogout);
      case 'lookAtProfile':
        return tab.loadProfileTab();
      case 'toForeground':
        return app.setAppActive(true);
    }
  }

  /** Begins it. What a member's action throws, the member is told. */
  function perform(action: Action) {
    // Promise.resolve() lets begin() return a plain value or a promise. The outcome is judged by
    // the ledger, not by this promise.
    Promise.resolve(begin(action)).catch(() => {});
  }

  function begin(action: Action): unknown {
    switch (action.do) {
      case 'goOffline':
        return (network.online = false);
      case 'comeBack':
        network.online = true;
        return app.reportConnectionBack();
      case 'erase': {
        const member = world.members.get(emailOf(action.who));
        return member && removeMember(member);
      }
      case 'expire':
        return world.members.has(emailOf(action.who)) && service.refuseTokens(action.who, 'token_expired');
      case 'kill':
        // 0 kills at once, and live() then restarts the app. Otherwise the count is set one lower:
        // 3 becomes 2.
        return action.afterWrites === 0
          ? (phone.isDead = true)
          : (phone.writesUntilKill = action.afterWrites - 1);
      case 'failStorage':
        return (phone.storageFault = { ...action });
      case 'answer':
        // Replaces whatever mishaps were still waiting: 503 with times 2 gives [503, 503].
        return (phone.mishaps = Array(action.times).fill(action.with));
      case 'failReads':
        return (phone.readsToFail = action.times);
      default:
        return isHandingOver ? undefined : act(action);
    }
  }

  // Runs before the stage is handed out, so that no action can take entry 0 first.
  seedSolo();
  return { phone, ledger, start, live, perform, settle: () => live(90 * SECOND_MS) };
}
