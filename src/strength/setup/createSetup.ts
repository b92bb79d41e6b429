/*
 * Holds the state of the goal set-up from opening to saving. Loading fills the form from the
 * cached goal first and then from the service, unless the member has begun to change it. Saving
 * checks the fields, sends them over the goal held here, and opens the route that the saved goal
 * calls for. Loads and saves share one sequence of runs, so a newer one or a close makes the
 * earlier one stale.
 */
import { clock } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { messageOf } from '@/lib/failureText';
import { addDays, localToday } from '@/lib/localDay';
import { createNewestRun } from '@/lib/newestRun';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { authHeadersOf, getAuthSession, signedInUserId } from '@/lib/session/authSession';
import { strengthGoalRoute } from '@/lib/strength/strengthEntry';
import type { StrengthExerciseId } from '@/lib/strength/strengthExercises';
import { defaultStrengthGoal, type StrengthGoal } from '@/lib/strength/strengthGoal';
import { getCachedStrengthGoal, getStrengthGoal, saveStrengthSetup } from '@/lib/strength/strengthGoalStore';
import { alerts } from '@/platform/alerts';
import { attemptId } from '../attemptId';
import { formOfGoal, type GoalForm } from '../goal/goalForm';
import { setupFields, setupObjection } from './setupForm';

export interface SetupState {
  view: 'loading' | 'signedOut' | 'form';
  form: GoalForm;
  /** A goal always names an exercise, also one that nobody has chosen. */
  isChosen: boolean;
  checkDay: 'today' | 'tomorrow';
  saving: boolean;
}

export type Setup = ReturnType<typeof createSetup>;

export function createSetup(open: (route: ReturnType<typeof strengthGoalRoute>) => void) {
  let goal = defaultStrengthGoal();
  let userId = '';
  // Set by the first change and not reset afterwards; from then on the service's goal may not
  // replace the form.
  let isTouched = false;
  const store = createStore<SetupState>({
    view: 'loading',
    form: formOfGoal(goal),
    isChosen: false,
    checkDay: 'tomorrow',
    saving: false,
  });
  const runs = createNewestRun();

  function fill(given: StrengthGoal) {
    goal = given;
    // Having an exercise id proves no choice, so a goal counts as chosen when it is past
    // 'setup_required' and has a non-zero number of reps.
    const isChosen = goal.resolved_state?.entry?.state !== 'setup_required' && !!goal.goal_reps;
    store.patch({ view: 'form', form: formOfGoal(goal), isChosen });
  }

  async function load() {
    const run = runs.begin();
    const session = await getAuthSession();
    userId = signedInUserId(session);
    if (!userId || !authHeadersOf(session).Authorization) return store.patch({ view: 'signedOut' });
    // The cached goal opens the form without waiting for the network. The view is still 'loading'
    // until then, so there is no typing to overwrite.
    fill(await getCachedStrengthGoal(userId));
    const fresh = await getStrengthGoal();
    if (run.isCurrent() && !isTouched) fill(fresh);
  }

  function touch(changes: Partial<SetupState>) {
    isTouched = true;
    store.patch(changes);
  }

  const edit = (changes: Partial<GoalForm>) => touch({ form: { ...store.get().form, ...changes } });

  async function save() {
    const { form, isChosen, checkDay, saving } = store.get();
    if (saving) return;
    const fields = setupFields(form);
    const objection = setupObjection(fields, isChosen);
    if (objection) return alerts.show(...objection);

    // Beginning a run also outdates a load still under way, whose answer could otherwise refill
    // the form during the save.
    const run = runs.begin();
    store.patch({ saving: true });
    // The form's fields come after the held goal and win over it. A known level sends null as the
    // check day; otherwise 'today' adds 0 days to the local date and 'tomorrow' adds 1.
    try {
      // The held week would pass for fresh, and the calendar open without the goal: also when only the answer is lost.
      const saved = await saveStrengthSetup({
        goal: { ...goal, ...fields, configured: true, status: 'active', updated_at: clock.nowIso() },
        assessmentYmd: form.knowsLevel ? null : addDays(localToday(), checkDay === 'today' ? 0 : 1),
        requestId: attemptId('setup'),
      }).finally(() => void notePlanChanged({ userId }));
      if (run.isCurrent()) open(strengthGoalRoute(saved));
    } catch (error) {
      // An error that mentions 'auth' leads to the sign-in view; after any other the form stays
      // filled in for another try.
      if (messageOf(error).includes('auth')) store.patch({ view: 'signedOut' });
      else alerts.show('Не удалось сохранить', 'Проверь соединение и попробуй ещё раз.');
    }
    store.patch({ saving: false });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    load,
    close: runs.cancel,
    edit,
    save,
    chooseCheckDay: (checkDay: SetupState['checkDay']) => touch({ checkDay }),
    /** One exercise's kilograms say nothing of another's. */
    chooseExercise(exerciseId: StrengthExerciseId) {
      // Weights are cleared but reps are kept: with 6 goal reps typed for a squat, a switch to
      // dips still has 6.
      edit({ exerciseId, currentWeight: '', currentExtraWeight: '', goalWeight: '', goalExtraWeight: '' });
      touch({ isChosen: true });
    },
  };
}
