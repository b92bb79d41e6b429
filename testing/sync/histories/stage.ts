import { hasEnded, type MutationOperation } from '@/lib/mutationOutbox/operation';
import { keptUntil } from '@/lib/mutationOutbox/storage/snapshot';
import { familyOf } from '@service/world/family/family';
import { familyMeals } from '@service/world/family/familyWeeks';
import { planToday } from '@service/world/plan/planCalendar';
import { weekMeals } from '@service/world/plan/planWeeks';
import { startService } from '../../startService';
import { loadApp } from '../app';
import { openScreens, type Screens, type Who } from '../screens';
import { pass } from '../time';
import { createLedger } from './ledger';
import { createPhone } from './phone';
import type { History } from './steps';

export type Stage = Awaited<ReturnType<typeof createStage>>;

/** Lists and plans are most of what a history costs, so this week has only two meals today and two tomorrow. */
function startSmallService() {
  const service = startService();
  for (const { profile } of service.world.members.values()) {
    if (profile) profile.nutrition_preferences.meals_per_day = 2;
  }
  const [solo, head] = [service.member('solo'), service.member('family')];
  const { weekIndex, dayIndex } = planToday(solo);
  for (const week of [
    weekMeals(solo, weekIndex),
    weekMeals(head, weekIndex),
    familyMeals(familyOf(head), weekIndex),
  ]) {
    week.forEach((meals, day) => day === dayIndex || day === dayIndex + 1 || Reflect.set(meals, 'length', 0));
  }
  return service;
}

/** One phone with its members and the service, through all the lives of the app that a history brings. */
export async function createStage({ who: firstWho, seed }: History) {
  const stage = {
    service: startSmallService(),
    phone: createPhone(seed),
    ledger: createLedger(),
    app: await loadApp(),
    screens: null as Screens | null,
    /** Who has the phone in hand, signed in or not. */
    who: firstWho,
    /** A member does one thing to their account at a time. */
    isHandingOver: false,
    /** Of the last mark: the list and the row. */
    lastMark: undefined as { list: 'mine' | 'family'; row: number } | undefined,
    kills: 0,
    /** Called in the moment in which the outbox reports a change as done. */
    onAcknowledged: (_operation: MutationOperation, _response: unknown) => {},
    start,
    restart,
    showSignedInMember,
    handOver,
    live,
  };

  function noteRefusals(operations: MutationOperation[]) {
    for (const { request_id } of operations.filter(hasEnded)) {
      const change = stage.ledger.find(request_id);
      if (change) change.ending ??= 'shown as refused';
    }
  }

  function show(who: Who | undefined) {
    if (who === stage.screens?.who) return;
    stage.screens?.close();
    stage.screens = who ? openScreens(stage.app, who, noteRefusals) : null;
    stage.who = who ?? stage.who;
    void stage.screens?.loadPlan();
  }

  /** As the shell does at every navigation. Without a token, whatever else is stored, screens ask for a sign-in. */
  async function showSignedInMember() {
    const session = await stage.app.getAuthSession();
    const isSignedIn = (who: Who) => session?.access_token && session.user_id === `usr_${who}`;
    show((['solo', 'family'] as const).find(isSignedIn));
  }

  /** Screens are closed while the account changes, whether that succeeds or not. */
  async function handOver(change: () => Promise<unknown>) {
    if (stage.isHandingOver) return;
    stage.isHandingOver = true;
    show(undefined);
    await change().catch(() => {});
    await showSignedInMember();
    stage.isHandingOver = false;
  }

  function start() {
    const { app, phone, ledger } = stage;
    app.clock.now = () => Date.now() + phone.clockOffMs;
    app.random.fraction = phone.chance;
    app.appEvents.listen(app.AUTH_SESSION_INVALIDATED_EVENT, () => void showSignedInMember());
    app.subscribeMutationOutbox(({ type, operation, response }) => {
      if (type === 'ack') stage.onAcknowledged(operation, response);
      const change = operation && ledger.find(operation.request_id);
      if (change && type === 'ack') change.state = 'acknowledged';
      if (operation && stage.screens) noteRefusals([operation]);
      // The clock has jumped past its day while the refusal was being written.
      else if (change && keptUntil(operation) <= app.clock.now()) change.ending ??= 'lapsed unseen';
    });
    app.runStartUp();
    void handOver(async () => {});
  }

  async function restart(closedMs = 0) {
    stage.app = await loadApp();
    jest.advanceTimersByTime(closedMs);
    Object.assign(stage, { screens: null, isHandingOver: false, kills: stage.kills + 1 });
    stage.phone.revive();
    start();
  }

  /** Lets time pass, and starts the app again whenever it has been killed. */
  async function live(durationMs: number) {
    const endMs = Date.now() + durationMs;
    await pass(durationMs, () => stage.phone.isDead);
    if (!stage.phone.isDead) return;
    await restart();
    await live(Math.max(0, endMs - Date.now()));
  }

  return stage;
}
