import { HOUR_MS, MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { hasEnded } from '@/lib/mutationOutbox/operation';
import { resetPhone } from '@/platform/memoryPhone';
import { contractViolations } from '../../contractViolations';
import type { Screens } from '../screens';
import { takeOverTime } from '../time';
import { cancel, noteLapsing, perform, signIn } from './actions';
import {
  appliedChanges,
  checkAppliedOnceOrEnded,
  checkNothingLeft,
  checkNothingStranded,
  checkOrder,
  checkScreens,
  watchKeptCopies,
  watchTokens,
} from './invariants';
import { createStage, type Stage } from './stage';
import type { History } from './steps';

/** Beyond the longest wait that the outbox ever sets. */
const EVERY_TIMER_MS = 7 * HOUR_MS;

/** Does what the screens ask the member to do, and nothing else, until they ask no more. */
async function answerNotices(stage: Stage): Promise<Screens> {
  for (let round = 0; round < 40; round++) {
    const { screens } = stage;
    const operations = screens?.operations() ?? [];
    const refused = operations.find(hasEnded);
    const stale = screens?.lists.find((list) => list.isStale());

    if (!screens || operations.some(({ status }) => status === 'auth_blocked')) void signIn(stage, stage.who);
    else if (refused) void cancel(stage, screens, refused);
    else if (stale) void stale.reload();
    else if (screens.planState().error || !screens.plan()) void screens.loadPlan();
    else return screens;
    await stage.live(HOUR_MS);
  }
  throw new Error('The screens do not stop asking for something');
}

/** What became of each change, in words that can be counted over many histories. */
function fatesOf(stage: Stage): string[] {
  const applied = appliedChanges(stage);
  return stage.ledger.changes.map((change) => {
    if (applied.includes(change)) return `${change.kind} applied`;
    if (change.state === 'queued') return `not applied: ${stage.ledger.endingOf(change)}`;
    return change.state === 'refused' ? 'not queued: turned down at once' : 'not queued: killed first';
  });
}

/** Lives through the history, heals everything, lets it settle, and throws unless all is as it must be. */
export async function runHistory(history: History): Promise<string[]> {
  resetPhone();
  takeOverTime();
  const stage = await createStage(history);
  const checkTokens = watchTokens(stage);
  const checkKeptCopies = watchKeptCopies(stage);
  stage.start();
  await stage.live(SECOND_MS);
  void signIn(stage, history.who);
  await stage.live(MINUTE_MS);

  for (const step of history.steps) {
    await perform(stage, step);
    await stage.live(step.pauseMs);
  }

  // No restart and no word of the connection: those would start a drain, and hide one that was never planned.
  noteLapsing(stage, -stage.phone.clockOffMs);
  stage.phone.heal();
  await stage.live(EVERY_TIMER_MS);
  void stage.showSignedInMember();
  await stage.live(SECOND_MS);
  checkTokens();
  if (stage.screens) checkNothingStranded(stage.screens);

  // The end of a session may have gone unnoticed while the phone was offline.
  void stage.app.validateStoredAuthSession({ force: true });
  await stage.live(MINUTE_MS);
  const screens = await answerNotices(stage);
  checkTokens();
  checkKeptCopies();
  checkNothingLeft(screens);
  checkAppliedOnceOrEnded(stage);
  checkOrder(stage);
  checkScreens(stage, screens);
  expect(contractViolations.found.splice(0)).toEqual([]);

  return fatesOf(stage);
}
