import { changedFields } from '@/lib/changedFields';
import { createStore } from '@/lib/createStore';
import { failureText, refusalText } from '@/lib/failureText';
import { localToday } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { firstYmd } from '@/lib/plan/planDay';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import { refreshPlanSnapshot, refreshPlanSnapshotAnew } from '@/lib/planStore/planRefresh';
import {
  getPlanStoreState,
  hydrateActiveAccountPlanStore,
  hydratePlanStore,
  publishPlanStoreSnapshot,
} from '@/lib/planStore/planStore';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { getFullProfile } from '@/lib/profile/profileStore';
import { watchMember } from '@/lib/session/memberTurn';
import { strengthGoalAction } from '@/lib/strength/strengthEntry';
import type { StrengthGoal, StrengthGoalFields } from '@/lib/strength/strengthGoal';
import {
  findStrengthGoal,
  getCachedStrengthGoal,
  getStrengthGoal,
  saveStrengthGoal,
} from '@/lib/strength/strengthGoalStore';
import { publishTrainingPlan } from '@/lib/training/publishTrainingPlan';
import { refreshStrengthTrainingProjection } from '@/lib/training/trainingProjectionRefresh';
import { alerts } from '@/platform/alerts';
import {
  fetchStrengthPlanWeek,
  mergeRefreshedStrengthCalendar,
  shouldRefreshStrengthCalendar,
  strengthPlanStoreQuery,
} from '../calendar/calendarRefresh';
import { weekIndexOf } from '../calendar/strengthCalendar';
import { createCheckins } from '../checkin/createCheckins';
import { editorObjection, fieldsOfForm, formOfGoal, type GoalForm } from '../goal/goalForm';

const LOAD_FAILED = 'Не удалось загрузить силовую цель.';

interface StrengthPlanState {
  loading: boolean;
  refreshing: boolean;
  loadError: string;
  /** The plan is the stored one, and its refresh has failed. */
  isStale: boolean;
  userId: string;
  goal: StrengthGoal | null;
  profile: ProfileV2 | null;
  plan: PlanPayload | null;
  nextPlan: PlanPayload | null;
  /** Null while the editor is closed. */
  goalForm: GoalForm | null;
  savingGoal: boolean;
}

interface LoadOptions {
  force?: boolean;
  rebuildCurrent?: boolean;
  keepsEditor?: boolean;
}

const resultsOf = (plan: PlanPayload | null) => JSON.stringify(plan?.training_state);

/** Goal, weeks and journal of one member, for as long as the screen is open. */
export function createStrengthPlan() {
  const store = createStore<StrengthPlanState>({
    loading: true,
    refreshing: false,
    loadError: '',
    isStale: false,
    userId: '',
    goal: null,
    profile: null,
    plan: null,
    nextPlan: null,
    goalForm: null,
    savingGoal: false,
  });
  const loads = createNewestRun();
  /** What the editor has begun with. */
  let opened: GoalForm | null = null;
  const openForm = (goal: StrengthGoal) => (opened = formOfGoal(goal));
  const checkins = createCheckins((goal) => void takeNewLoads(goal));

  const showPlan = (plan: PlanPayload | null) => plan && store.patch({ plan });

  /** True for a goal that belongs on another screen. */
  function applyStrengthGoalToScreen(goal: StrengthGoal): boolean {
    store.patch({ goal });
    return strengthGoalAction(goal) !== 'goal';
  }

  async function loadStrengthScreen(options: LoadOptions = {}) {
    const run = loads.begin();
    store.patch({ loadError: '' });
    try {
      const userId = await showStored(run, options);
      if (userId) await refreshWeeks(run, userId, options);
    } catch (error) {
      if (run.isCurrent()) store.patch({ loadError: refusalText(error, LOAD_FAILED) });
    }
    if (run.isCurrent()) store.patch({ loading: false, refreshing: false });
  }

  /** The week and its results appear together, or a trained day would first ask to be trained. */
  async function openAccount() {
    const account = await hydrateActiveAccountPlanStore();
    if (account.userId !== store.get().userId) await checkins.recall(account.userId);
    return account;
  }

  /** Gives the member's id if the load is to go on. */
  async function showStored(run: Run, { force, keepsEditor }: LoadOptions) {
    const [cached, { userId, state }] = await Promise.all([getCachedStrengthGoal(), openAccount()]);
    const goal = cached.resolved_state?.entry?.action === 'goal' ? cached : await findStrengthGoal();
    if (!run.isCurrent()) return null;
    // Not the default: it would lead a member who has a goal to the set-up.
    if (!goal) throw new Error(LOAD_FAILED);
    const leaves = applyStrengthGoalToScreen(goal);
    showPlan(state.plan);
    // Only here, so that the service's goal, which comes later, doesn't wipe what is being typed.
    if (force && !keepsEditor && store.get().goalForm) store.patch({ goalForm: openForm(goal) });
    store.patch({ userId, loading: false });
    if (leaves) return null;
    if (!userId) throw new Error('Нужна авторизация профиля.');
    void checkins.loadSavedStrengthCheckins(userId, goal.exercise_id);
    return userId;
  }

  async function refreshWeeks(run: Run, userId: string, { force, rebuildCurrent }: LoadOptions) {
    const query = strengthPlanStoreQuery(userId);
    const held = store.get().plan;
    const isOfAnotherDay = firstYmd(held?.server_today_ymd, held?.today_ymd) !== localToday();
    const [refresh, profile, goal] = await Promise.all([
      refreshPlanSnapshot(query, { force: force || isOfAnotherDay }).then((result) => {
        if (run.isCurrent()) showPlan(result.state.plan);
        return result;
      }),
      getFullProfile().then((arrived) => {
        if (run.isCurrent()) store.patch({ profile: arrived });
        return arrived;
      }),
      getStrengthGoal(),
    ]);
    if (!run.isCurrent() || applyStrengthGoalToScreen(goal)) return;

    const rebuilds = shouldRefreshStrengthCalendar(store.get().plan, refresh, goal, rebuildCurrent);
    store.patch({ isStale: !rebuilds && refresh.outcome === 'error' });
    if (rebuilds) {
      const fresh = await fetchStrengthPlanWeek(profile, goal);
      if (!run.isCurrent()) return;
      // A meal may have been changed while the request was out.
      const base = getPlanStoreState(query).plan ?? store.get().plan;
      showPlan(publishTrainingPlan(userId, mergeRefreshedStrengthCalendar(base, fresh)));
    }
    loadNextWeek(run, goal, { force, rebuildCurrent: rebuilds }).catch((error: unknown) =>
      log.warn('STRENGTH_NEXT_WEEK_LOAD_FAILED', errorFields(error)),
    );
  }

  async function loadNextWeek(run: Run, goal: StrengthGoal, { force, rebuildCurrent }: LoadOptions) {
    const { userId, profile, plan } = store.get();
    const weekIndex = (weekIndexOf(plan) ?? 0) + 1;
    const query = strengthPlanStoreQuery(userId, weekIndex, false);
    const show = (nextPlan?: PlanPayload | null) => nextPlan && run.isCurrent() && store.patch({ nextPlan });

    show((await hydratePlanStore(query)).plan);
    if (!run.isCurrent()) return;
    const { state } = await refreshPlanSnapshot(query, { force });
    if (state.plan && !rebuildCurrent) return void show(state.plan);
    if (!run.isCurrent()) return;
    const fresh = await fetchStrengthPlanWeek(profile, goal, weekIndex);
    if (!run.isCurrent()) return;
    show(
      publishPlanStoreSnapshot({ query, plan: fresh, source: 'legacy_plan', needsRevalidation: true })?.plan,
    );
    // Such a plan names no revision, and meals can't be edited without one.
    await refreshPlanSnapshotAnew(query);
  }

  /** A saved result changes the loads to come, in this week and in the next. */
  async function takeNewLoads(answeredGoal: StrengthGoal | null) {
    const { userId, profile, goal, plan } = store.get();
    const nextWeek = strengthPlanStoreQuery(userId, (weekIndexOf(plan) ?? 0) + 1, false);
    const refresh = { userId, profile, strengthGoal: answeredGoal ?? goal };
    const isSameMember = watchMember();
    const result = await refreshStrengthTrainingProjection(refresh).catch(() => null);
    if (!result?.applied) return;
    showPlan(result.plan);
    const nextPlan = (await refreshPlanSnapshotAnew(nextWeek)).state.plan;
    if (nextPlan && isSameMember()) store.patch({ nextPlan });
  }

  async function saveGoal(changes: Partial<StrengthGoalFields>, failure: string, opensEditor: boolean) {
    if (store.get().savingGoal) return;
    const isSameMember = watchMember();
    store.patch({ savingGoal: true });
    try {
      const goal = await saveStrengthGoal(changes, { needsService: true });
      if (!isSameMember()) return;
      // The screen makes way before it has refreshed the week, which still has the strength exercise.
      if (!goal.enabled) void notePlanChanged({ userId: store.get().userId });
      store.patch({ goal, goalForm: opensEditor ? openForm(goal) : null, loading: !opensEditor });
      void loadStrengthScreen({ force: true, rebuildCurrent: true });
    } catch (error) {
      if (isSameMember()) alerts.show('Ошибка', failureText(error, failure));
    } finally {
      store.patch({ savingGoal: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    checkins,
    loadStrengthScreen,
    close: loads.cancel,
    refresh() {
      store.patch({ refreshing: true });
      return loadStrengthScreen({ force: true });
    },
    /** Leaves the goal that is being typed, which a pull takes away. */
    retry() {
      store.patch({ refreshing: true });
      return loadStrengthScreen({ force: true, keepsEditor: true });
    },
    /** The set-up, the level check and the day's workout can be reached while this screen waits in its tab. */
    async catchUp() {
      const { goal, loading, userId, plan } = store.get();
      if (!goal || loading) return;
      const { updated_at, verified_at } = await getCachedStrengthGoal();
      const force = updated_at !== goal.updated_at || verified_at !== goal.verified_at;
      const held = getPlanStoreState({ userId }).plan;
      showPlan(held);
      // A load shortens a long history to its first page, so it needs a reason.
      if (force || resultsOf(held) !== resultsOf(plan)) await loadStrengthScreen({ force });
    },
    toggleEditor() {
      const { goal, goalForm } = store.get();
      store.patch({ goalForm: goal && !goalForm ? openForm(goal) : null });
    },
    editGoal(changes: Partial<GoalForm>) {
      const { goalForm } = store.get();
      if (goalForm) store.patch({ goalForm: { ...goalForm, ...changes } });
    },
    async submitStrengthGoalDraft() {
      const { goalForm } = store.get();
      if (!goalForm || !opened) return;
      const fields = fieldsOfForm(goalForm);
      const before = fieldsOfForm(opened);
      const objection = editorObjection(fields);
      if (objection) alerts.show('Силовая цель', objection);
      else {
        // One exercise's kilograms say nothing of another's.
        const changes = fields.exercise_id === before.exercise_id ? changedFields(fields, before) : fields;
        await saveGoal(changes, 'Не удалось сохранить силовую цель.', false);
      }
    },
    launchStrengthGoalFromDisabled: () =>
      saveGoal({ enabled: true }, 'Не удалось включить силовую цель.', true),
  };
}
