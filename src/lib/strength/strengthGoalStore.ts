/**
 * The app's one access to the strength goal. The service has the last word; the copy on the device is for
 * drawing at once, for being offline and for guests.
 */
import { keyValueStore } from '@/platform/keyValueStore';
import { clock } from '../clock';
import { errorFields, log } from '../log';
import { isRecord, parseJson } from '../read';
import { type AuthHeaders, authHeadersOf, getAuthSession, signedInUserId } from '../session/authSession';
import type { StrengthAssessment } from './strengthAssessment';
import {
  fetchActiveAssessment,
  fetchGoal,
  postAssessmentReport,
  postSetup,
  putAssessmentDay,
  putGoal,
  type StrengthAssessmentOutcome,
  type StrengthAssessmentReport,
  type StrengthSetup,
} from './strengthClient';
import {
  defaultStrengthGoal,
  isMeaningfulStrengthGoal,
  normalizeStrengthGoal,
  type StrengthGoal,
} from './strengthGoal';

const GUEST_KEY = 'velmo.strengthGoal.v1';
const GOAL_UNKNOWN = 'strength_goal_unavailable';

const keyOf = (userId: string) => `${GUEST_KEY}:${userId}`;

/** Whose goal an operation is about. Settled once, at its start: the phone may change hands while it waits. */
interface Owner {
  key: string;
  /** Null for a guest, whose goal never leaves the device. */
  headers: AuthHeaders | null;
}

/** The service's goal, else the device's, else the default. Never fails. */
export async function getStrengthGoal(): Promise<StrengthGoal> {
  return (await findStrengthGoal()) ?? defaultStrengthGoal();
}

/** Null while nobody knows whether the member has one: the service is out of reach and the device has no copy. */
export const findStrengthGoal = async () => readGoal(await currentOwner());

/** Never fails and never waits for the network. A caller that knows who is signed in spares it a read. */
export async function getCachedStrengthGoal(userId?: string): Promise<StrengthGoal> {
  const key = userId ? keyOf(userId) : (await currentOwner()).key;
  return parseGoal(await keyValueStore.get(key).catch(survive));
}

/**
 * Fails when the goal cannot be kept on the device, when its member has left meanwhile, and when it could not be
 * read: changes laid over the default would wipe the rest of the goal on the service. With `needsService` it fails
 * too when the service doesn't take it, and the device keeps the goal it had: one without the service's reading
 * leads to the set-up, which is of no use offline.
 */
export async function saveStrengthGoal(
  changes: Partial<StrengthGoal>,
  { needsService = false } = {},
): Promise<StrengthGoal> {
  const owner = await currentOwner();
  const current = await readGoal(owner);
  await confirmOwner(owner);
  if (!current) throw Object.assign(new Error(GOAL_UNKNOWN), { code: GOAL_UNKNOWN });
  const goal = normalizeStrengthGoal({
    ...current,
    ...changes,
    updated_at: clock.nowIso(),
    // The service's reading was of the goal before this change.
    resolved_state_version: null,
    resolved_state: null,
  });
  if (needsService) {
    const answer = await push(owner, goal);
    if (!answer) throw new Error('strength_goal_not_accepted');
    await keep(owner, answer).catch(survive);
    return answer;
  }
  await keep(owner, goal);
  const accepted = await push(owner, goal)
    .then((answer) => answer && keep(owner, answer))
    .catch(survive);
  return accepted ?? goal;
}

export async function saveStrengthSetup(setup: StrengthSetup): Promise<StrengthGoal> {
  const owner = await currentOwner();
  const goal = await postSetup(requireHeaders(owner), setup);
  await keep(owner, goal).catch(survive);
  return goal;
}

export async function getActiveStrengthAssessment() {
  return fetchActiveAssessment(requireHeaders(await currentOwner()));
}

export async function rescheduleStrengthAssessment(assessmentId: string, ymd: string) {
  const owner = await currentOwner();
  const assessment = await putAssessmentDay(requireHeaders(owner), assessmentId, ymd);
  await keepAssessment(owner, assessment).catch(survive);
  return assessment;
}

export async function completeStrengthAssessment(
  report: StrengthAssessmentReport,
): Promise<StrengthAssessmentOutcome> {
  const owner = await currentOwner();
  const outcome = await postAssessmentReport(requireHeaders(owner), report);
  await keep(owner, outcome.goal).catch(survive);
  return outcome;
}

export async function clearStrengthGoal(): Promise<void> {
  const { key } = await currentOwner();
  await keyValueStore.removeMany([...new Set([key, GUEST_KEY])]);
}

/** For a new account. */
export const forgetStrengthGoalOf = (userId: string) => keyValueStore.remove(keyOf(userId));

/** Null when neither the service nor the device can tell. */
async function readGoal(owner: Owner): Promise<StrengthGoal | null> {
  try {
    const stored = await keyValueStore.get(owner.key);
    const synced = await syncWithService(owner, stored).catch(survive);
    if (synced) return synced;
    await confirmOwner(owner);
    if (isRecord(parseJson(stored))) return parseGoal(stored);
    // A member's default is not kept, or the next save would take it for their goal.
    return owner.key === GUEST_KEY ? await keep(owner, defaultStrengthGoal()) : null;
  } catch (error) {
    return survive(error);
  }
}

/** Takes the service's goal, after handing it the device's if it has none. A passing fault leaves the copy alone. */
async function syncWithService(owner: Owner, stored: string | null): Promise<StrengthGoal | null> {
  const remote = owner.headers && (await fetchGoal(owner.headers));
  if (!remote) return null;
  const local = parseGoal(stored);
  const pushed = remote.absent && isMeaningfulStrengthGoal(local) ? await push(owner, local) : null;
  const goal = pushed ?? remote.goal;
  await keep(owner, goal).catch(survive);
  await confirmOwner(owner);
  return goal;
}

async function push(owner: Owner, goal: StrengthGoal): Promise<StrengthGoal | null> {
  const { headers } = await confirmOwner(owner);
  return headers && putGoal(headers, goal);
}

async function keep(owner: Owner, goal: StrengthGoal): Promise<StrengthGoal> {
  await confirmOwner(owner);
  await keyValueStore.set(owner.key, JSON.stringify(goal));
  return goal;
}

/** Without a connection the level check opens from the device's goal. */
async function keepAssessment(owner: Owner, assessment: StrengthAssessment) {
  const stored = parseJson(await keyValueStore.get(owner.key));
  if (isRecord(stored))
    await keep(owner, normalizeStrengthGoal({ ...stored, active_assessment: assessment }));
}

async function currentOwner(): Promise<Owner> {
  const session = await getAuthSession();
  const userId = signedInUserId(session);
  if (!userId) return { key: GUEST_KEY, headers: null };
  const headers = authHeadersOf(session);
  return { key: keyOf(userId), headers: headers.Authorization ? headers : null };
}

/** The same owner with their present token; fails when somebody else holds the phone by now. */
async function confirmOwner(owner: Owner): Promise<Owner> {
  const current = await currentOwner();
  if (current.key !== owner.key) throw signInRequired();
  return current;
}

function requireHeaders({ headers }: Owner): AuthHeaders {
  if (!headers) throw signInRequired();
  return headers;
}

function signInRequired(): Error {
  return Object.assign(new Error('user_auth_required'), { code: 'user_auth_required' });
}

/** No copy and an unreadable one give the default goal. */
function parseGoal(stored: string | null): StrengthGoal {
  return normalizeStrengthGoal(parseJson(stored));
}

function survive(error: unknown): null {
  log.debug('strength goal left as it was', errorFields(error));
  return null;
}
