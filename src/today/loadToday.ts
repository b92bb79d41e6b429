/** Fills Today: first with what the phone holds, then with what the service says. */
import { onFamilyChanged } from '@/lib/family/knownFamily';
import { afterFirstDrawing } from '@/lib/firstDrawing';
import { errorFields, log } from '@/lib/log';
import { recallDayLogs } from '@/lib/nutrition/heldDayLogs';
import { todayYmdOf } from '@/lib/plan/todayDay';
import { getPlanStoreState, hydratePlanStore } from '@/lib/planStore/planStore';
import { onProfileArrived, readLocalProfileForUser } from '@/lib/profile/profileStorage';
import { accountKeyOf } from '@/lib/session/accountKey';
import {
  type AuthSession,
  getAuthSession,
  observeAuthSession,
  signedInUserId,
} from '@/lib/session/authSession';
import { SIGN_IN_TEXT } from '@/lib/session/signInText';
import { getCachedStrengthGoal } from '@/lib/strength/strengthGoalStore';
import { heldFamilyEffectivePlan } from './family/heldFamilyPlan';
import { isSignInFailure, loadFailureText } from './loadFailure';
import { type MemberDay, openMemberDay } from './memberDay';
import {
  changeTodayState,
  changeTodayStateAtOnce,
  gatherTodayChanges,
  getTodayState,
  readLocalTime,
  resetTodayState,
  showGatheredChanges,
} from './todayState';

interface TodayLoadOptions {
  /** Pull-to-refresh: past every cache, and shown in one step when all has arrived. */
  forcePlanFresh?: boolean;
  eveningPreview?: boolean;
}

export interface TodayRun extends TodayLoadOptions {
  day: MemberDay;
  /** A newer run has begun, the screen was left, or the member was. To be asked after every wait. */
  isStale: () => boolean;
}

let loadRun = 0;
let finishedRun = 0;
let member: { owner: string; day: MemberDay; stopWatching: () => void } | null = null;
/** The last load's options while the screen is in view. */
let inView: TodayLoadOptions | null = null;

const loadAgain = () => void (member && inView && loadToday({ eveningPreview: inView.eveningPreview }));
// Targets and the plan request are made from the profile, which the start-up fetches beside the first load.
onProfileArrived(loadAgain);
// Whoever has just left a group may be here before its answer, which takes the menu away.
onFamilyChanged(loadAgain);
// The plan tab turns the day at midnight, without the family's menu for it. A running load asks for that anyway.
const onTurned = () => void (finishedRun === loadRun && loadAgain());

/** Never fails. It does not wait for the family check, which may change the plan afterwards. */
export async function loadToday(options: TodayLoadOptions = {}): Promise<void> {
  const number = ++loadRun;
  inView = options;
  changeTodayStateAtOnce({ refreshing: options.forcePlanFresh === true });
  await afterFirstDrawing();
  const session = await getAuthSession();
  if (number !== loadRun) return;
  if (!signedInUserId(session)) return askToSignIn();

  const day = dayOf(session);
  const run = { ...options, day, isStale: () => number !== loadRun || day.isClosed() };
  let loadError = '';
  try {
    await showHeldDay(run);
    // Loaded apart: the first drawing has no use for the clients.
    const { refreshDay } = await import('./refreshDay');
    if (run.isStale()) return;
    if (options.forcePlanFresh) gatherTodayChanges();
    await refreshDay(run);
  } catch (error) {
    if (run.isStale()) return;
    if (isSignInFailure(error)) return askToSignIn();
    log.debug('TODAY_LOAD_FAILED', errorFields(error));
    loadError = loadFailureText(error);
  }
  if (run.isStale()) return;
  finishedRun = number;
  changeTodayState({ loading: false, refreshing: false, loadError });
  showGatheredChanges();
}

/** For the app's start: has the stored day ready before there is a screen to draw it. Never fails. */
export async function recallToday(): Promise<void> {
  const number = ++loadRun;
  const session = await getAuthSession();
  if (number !== loadRun || !signedInUserId(session)) return;

  const day = dayOf(session);
  const isStale = () => number !== loadRun || day.isClosed();
  // The screen's own load meets the same failure, and tells of it.
  await showHeldDay({ day, isStale }).catch(() => {});
}

/** When the screen loses the focus: whatever the running load still receives is dropped. */
export function leaveToday() {
  inView = null;
  loadRun += 1;
  changeTodayState({ refreshing: false });
  showGatheredChanges();
}

/**
 * A return to the foreground is no focus, but the night may have passed, or the hour of the meal. A service further
 * west keeps the old day into the phone's morning, and may have turned to the new one since.
 */
export async function resumeToday(options?: TodayLoadOptions): Promise<void> {
  const { localToday, localHour } = readLocalTime();
  const { plan, localToday: knownToday } = getTodayState();
  if (localToday === knownToday && todayYmdOf(plan, localToday) >= localToday)
    changeTodayStateAtOnce({ localHour });
  else await loadToday(options);
}

/** Empty for a guest. A user id can come back under another account. */
function ownerOf(session: AuthSession | null): string {
  const userId = signedInUserId(session);
  return userId && `${userId} ${accountKeyOf(session)}`;
}

function dayOf(session: AuthSession | null): MemberDay {
  if (member?.owner === ownerOf(session)) return member.day;

  closeMemberDay();
  const userId = signedInUserId(session);
  const owner = ownerOf(session);
  // A sign-in or sign-out tells its observers before it changes anything, so no load can write in between.
  const stopWatching = observeAuthSession((now) => void (member && ownerOf(now) !== owner && askToSignIn()));
  member = { owner, day: openMemberDay(userId, onTurned), stopWatching };
  resetTodayState({ userId, loading: true, loadError: '' });
  return member.day;
}

function closeMemberDay() {
  member?.day.close();
  member?.stopWatching();
  member = null;
}

function askToSignIn() {
  closeMemberDay();
  resetTodayState({ loading: false, loadError: SIGN_IN_TEXT });
}

async function showHeldDay(run: TodayRun) {
  const { day, isStale, forcePlanFresh } = run;
  gatherTodayChanges();
  day.write(readLocalTime());
  day.syncProjectedPlan();

  const [profile, goal] = await Promise.all([
    readLocalProfileForUser(day.userId),
    getCachedStrengthGoal(day.userId),
    !forcePlanFresh && showStoredPlan(run),
    day.waterRead(),
    recallDayLogs(day.userId),
  ]);
  await showHeldFamilyMenu(run);
  await day.waterRead();
  if (isStale()) return;

  day.write({
    ...(profile && { profile }),
    ...(!forcePlanFresh && { loading: !day.personalPlan() }),
    strengthAssessment: goal.active_assessment ?? null,
  });
  showGatheredChanges();
}

async function showStoredPlan({ day, isStale }: TodayRun) {
  const query = { userId: day.userId };
  const wasInMemory = getPlanStoreState(query).hydrated;
  const { status } = await hydratePlanStore(query);
  if (isStale()) return;
  if (status === 'incompatible') day.dropPlan();
  // A plan that has just come from the disk is being painted already, and every painting reads the outbox.
  await (wasInMemory ? day.paint() : day.whenPainted());
}

/** Also for a member who ate alone a moment ago: they may have joined a family on another screen. */
async function showHeldFamilyMenu({ day, isStale }: TodayRun) {
  const plan = day.personalPlan();
  if (!plan || isStale() || day.planMode() === 'family') return;
  const answer = await heldFamilyEffectivePlan(day.userId, plan);
  if (answer && !isStale()) day.takeFamilyAnswer(answer);
}
