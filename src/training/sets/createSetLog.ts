import { createStore } from '@/lib/createStore';
import { planDayYmd, todayGetWeek } from '@/lib/plan/planDay';
import { rewriteHeldPlan } from '@/lib/planStore/planReceipts';
import { refreshPlanSnapshot, refreshPlanSnapshotAnew } from '@/lib/planStore/planRefresh';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { watchMember } from '@/lib/session/memberTurn';
import { refreshStrengthTrainingProjection } from '@/lib/training/trainingProjectionRefresh';
import type { ActivityDay, ActivityEntry } from '../day/activityDay';
import { plannedSetCount } from '../workout/items';
import { sendExerciseResult } from './completionClient';
import { withExerciseResult } from './exerciseResults';
import {
  cleanNumberText,
  draftsFromExerciseResult,
  EMPTY_DRAFT,
  exerciseResultPayload,
  type ExerciseResult,
  isFilled,
  MAX_SET_DRAFTS,
  type SetDraft,
} from './setDrafts';
import { dropUnsentSets, keepUnsentSets, type MemberDay, readUnsentSets } from './unsentSets';

export interface ExerciseLog {
  drafts: SetDraft[];
  saving?: boolean;
  /** The service lacks these drafts. `typed`: no save was tried. `in_memory`: the phone could not store them either. */
  unsent?: 'typed' | 'on_phone' | 'in_memory';
  /** What was last saved here. It outranks the plan's result, which may be from before that save. */
  saved?: ExerciseResult;
}

interface SetLogState {
  openKey: string;
  /** By exercise key. */
  exercises: Record<string, ExerciseLog | undefined>;
}

export type SetLog = ReturnType<typeof createSetLog>;

/** The sets of one day while its screen is open. Several exercises may be on their way at once. */
export function createSetLog(owner: MemberDay) {
  const store = createStore<SetLogState>({ openKey: '', exercises: {} });
  const logOf = (key: string): ExerciseLog => store.get().exercises[key] ?? { drafts: [] };

  function change(key: string, changes: Partial<ExerciseLog>) {
    store.patch({ exercises: { ...store.get().exercises, [key]: { ...logOf(key), ...changes } } });
  }

  function setDrafts(key: string, drafts: SetDraft[]) {
    change(key, { drafts, unsent: isFilled(drafts) ? (logOf(key).unsent ?? 'typed') : undefined });
    void keepUnsentSets(owner, key, drafts);
  }

  async function recallUnsent() {
    for (const [key, drafts] of Object.entries(await readUnsentSets(owner))) {
      change(key, { drafts, unsent: 'on_phone' });
    }
  }

  function toggleExerciseSets({ key, item, result }: ActivityEntry) {
    if (!store.get().exercises[key]) change(key, { drafts: draftsFromExerciseResult(result, item) });
    const isOpening = store.get().openKey !== key;
    store.patch({ openKey: isOpening ? key : '' });
    // A save replaces the whole result, and the first sets may have been saved on another phone.
    if (isOpening) void refreshPlanSnapshot({ userId: owner.userId });
  }

  /** For a result that has changed in the plan. What was typed or saved here stays. */
  function takeResult({ key, item, result }: ActivityEntry) {
    const log = store.get().exercises[key];
    if (log && !log.unsent && !log.saved) change(key, { drafts: draftsFromExerciseResult(result, item) });
  }

  function updateExerciseSetDraft(key: string, position: number, name: keyof SetDraft, typed: string) {
    const edited = (draft: SetDraft, at: number) =>
      at === position ? { ...draft, [name]: cleanNumberText(typed) } : draft;
    setDrafts(key, logOf(key).drafts.map(edited));
  }

  function addExerciseSetDraft({ key }: ActivityEntry) {
    const { drafts } = logOf(key);
    if (drafts.length < MAX_SET_DRAFTS) change(key, { drafts: [...drafts, EMPTY_DRAFT] });
  }

  function removeLastExtraExerciseSetDraft({ key, item }: ActivityEntry) {
    const { drafts } = logOf(key);
    if (drafts.length > plannedSetCount(item)) setDrafts(key, drafts.slice(0, -1));
  }

  /** Never fails. */
  async function saveExerciseSets(day: ActivityDay, { key, item, index }: ActivityEntry) {
    const { drafts, saving } = logOf(key);
    const result = exerciseResultPayload(item, index, drafts);
    if (saving || result.sets.length === 0 || !day.userId) return;
    const isSameMember = watchMember();
    change(key, { saving: true });
    // Stored first: the app may be killed while the request hangs.
    await keepUnsentSets(owner, key, drafts);
    try {
      await sendExerciseResult(day, result);
    } catch {
      const isKept = await keepUnsentSets(owner, key, logOf(key).drafts);
      change(key, { saving: false, unsent: isKept ? 'on_phone' : 'in_memory' });
      return;
    }
    await dropUnsentSets(owner, key, drafts);
    const isEditedSince = logOf(key).drafts !== drafts;
    change(key, { saving: false, saved: result, unsent: isEditedSince ? logOf(key).unsent : undefined });
    // A drawer in which the member is typing stays open.
    if (store.get().openKey === key && !isEditedSince) store.patch({ openKey: '' });
    if (!isSameMember() || !(await takeIntoHeldPlan(day, result))) return;
    const log = logOf(key);
    // Weights that were typed ahead are in no result, which has no place for an empty set between two others either.
    const isWhole = log.drafts.every(
      (draft, at) => isFilled([draft]) === (result.sets[at]?.set_number === at + 1),
    );
    // From now on the plan is newer: another phone may add its sets to these.
    if (isWhole && log.saved === result && !log.saving && !log.unsent && store.get().openKey !== key) {
      store.patch({ exercises: { ...store.get().exercises, [key]: undefined } });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    recallUnsent,
    toggleExerciseSets,
    takeResult,
    updateExerciseSetDraft,
    addExerciseSetDraft,
    removeLastExtraExerciseSetDraft,
    saveExerciseSets,
  };
}

/**
 * The lasting copy of a result is the plan's: without it the day would reopen as if nothing had been done. Tells
 * whether the service has sent a plan since that still has the day.
 */
async function takeIntoHeldPlan({ userId, ymd, workout }: ActivityDay, result: ExerciseResult) {
  // At once, since the connection that carried the save may be gone again.
  rewriteHeldPlan({ userId }, (plan) => withExerciseResult(plan, ymd, result));
  const merge = workout.strength_focus
    ? await refreshStrengthTrainingProjection({ userId }).catch(() => null)
    : null;
  const isFresh = merge?.applied || (await refreshPlanSnapshotAnew({ userId })).outcome === 'fresh';
  return isFresh && todayGetWeek(getPlanStoreState({ userId }).plan).some((day) => planDayYmd(day) === ymd);
}
