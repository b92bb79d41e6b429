/*
 * Holds the state of a level check and carries it through loading, typing, resting, moving and
 * sending. A load first shows the check held on the device, then the service's answer, without
 * clearing what was typed for the same check. Loads and actions share one sequence of runs, and a
 * load makes sure it is still current before it shows an answer. Typed sets are kept on each edit
 * and dropped once the service has answered their sending.
 */
import { createCountdown } from '@/lib/countdown';
import { createStore } from '@/lib/createStore';
import { messageOf } from '@/lib/failureText';
import { localToday } from '@/lib/localDay';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { ownIdentity } from '@/lib/session/authSession';
import type { StrengthAssessment } from '@/lib/strength/strengthAssessment';
import { strengthGoalAction, strengthGoalRoute } from '@/lib/strength/strengthEntry';
import {
  completeStrengthAssessment,
  getActiveStrengthAssessment,
  getCachedStrengthGoal,
  getStrengthGoal,
  rescheduleStrengthAssessment,
} from '@/lib/strength/strengthGoalStore';
import { refreshStrengthTrainingProjection } from '@/lib/training/trainingProjectionRefresh';
import { alerts } from '@/platform/alerts';
import { attemptId } from '../attemptId';
import { DEFAULT_REST_SECONDS } from '../day/strengthRest';
import { formatYmdShort } from '../journal/journalFormats';
import { lackOf, loadLabelOf, restSecondsOf, type SetEntry, setsAsSent } from './assessmentSets';
import { dropTypedSets, keepTypedSets, readTypedSets } from './typedSets';

const SHORTEST_REST_SECONDS = 30;
const TICK_MS = 250;
const REPEAT_AT_OPENING =
  'Подходы различались слишком сильно. Повтори проверку спокойно, без предельного усилия.';
const REPEAT_AFTER_SENDING =
  'Результаты подходов слишком различаются. Отдохни и повтори несколько ровных рабочих подходов.';
/**
 * Has no full stop, because the alert may add the earliest day and then closes the sentence
 * itself.
 */
const CONFIRMED =
  'Проверка учтена. Сегодня дополнительных силовых подходов не будет. Первая рабочая тренировка появится в следующем доступном дне календаря';

export interface LevelCheckState {
  loading: boolean;
  busy: boolean;
  check: StrengthAssessment | null;
  /** The check is the device's, and the service could not be asked. */
  isStale: boolean;
  /**
   * The service's day, or the device's own while only the held check has been shown. moveToToday
   * sends this value as the new date.
   */
  serverToday: string;
  sets: SetEntry[];
  notice: string;
  /** The position of the set after which the rest runs. */
  afterSetIndex: number | null;
}

export type LevelCheck = ReturnType<typeof createLevelCheck>;

export function createLevelCheck(open: (route: ReturnType<typeof strengthGoalRoute> | '/profile') => void) {
  const store = createStore<LevelCheckState>({
    loading: true,
    busy: false,
    check: null,
    isStale: false,
    serverToday: '',
    sets: [],
    notice: '',
    afterSetIndex: null,
  });
  const countdown = createCountdown(DEFAULT_REST_SECONDS, TICK_MS);
  const runs = createNewestRun();
  // Set by load before a check is shown; typed sets are read, kept and dropped under it.
  let userId = '';

  /** What has been typed for this check stays. */
  async function show(run: Run, check: StrengthAssessment, serverToday: string) {
    // When the service answers with the check already on screen, nothing is read and the store's
    // sets stay, so repetitions typed since the held check appeared are not overwritten.
    const isShown = store.get().check?.assessment_id === check.assessment_id;
    const kept = isShown ? null : await readTypedSets(userId, check);
    // Reading the typed sets takes time, and a newer run may have begun meanwhile.
    if (!run.isCurrent()) return;
    const notice = check.status === 'needs_repeat' ? REPEAT_AT_OPENING : '';
    store.patch({ check, serverToday, notice, sets: kept ?? store.get().sets });
  }

  async function load() {
    const run = runs.begin();
    store.patch({ loading: true });
    userId = await ownIdentity();
    // A gym often has no reception, and the device's goal knows its check.
    const goal = await getCachedStrengthGoal();
    const held = strengthGoalAction(goal) === 'assessment' ? goal.active_assessment : null;
    if (held) await show(run, held, localToday());
    try {
      const { assessment, serverTodayYmd } = await getActiveStrengthAssessment();
      if (!assessment) {
        const route = strengthGoalRoute(await getStrengthGoal());
        // A goal that points back to this screen goes to the setup instead, since opening
        // '/strength-assessment' again would find no check and circle.
        if (run.isCurrent()) open(route === '/strength-assessment' ? '/strength-setup' : route);
        return;
      }
      await show(run, assessment, serverTodayYmd);
      if (run.isCurrent()) store.patch({ loading: false, isStale: false });
    } catch (error) {
      // An overtaken load is silent about its failure too, or its notice would cover the newer
      // run's state.
      if (!run.isCurrent()) return;
      // Only a failure that speaks of 'auth' leaves the screen. With a held check the rest merely
      // mark it stale, so the sets can still be filled in; with none, the notice explains the
      // empty screen.
      if (messageOf(error).includes('auth')) open('/profile');
      else if (held) store.patch({ loading: false, isStale: true });
      else store.patch({ loading: false, notice: 'Не удалось загрузить проверку. Попробуй ещё раз.' });
    }
  }

  // Rest starts only after a set that counts. Missing repetitions are reported before a missing
  // load, and a position without a set is ignored.
  function startRest(position: number) {
    const { check, sets } = store.get();
    const set = sets[position];
    if (!check || !set) return;
    const lack = lackOf(check, set);
    if (lack === 'reps') {
      return alerts.show('Сначала закончи подход', 'Укажи выполненные повторы, затем запускай отдых.');
    }
    if (lack) return alerts.show('Укажи нагрузку', `Заполни поле «${loadLabelOf(check)}» для этого подхода.`);
    // The floor applies after rounding: 20 seconds start a rest of 30, and 89.6 start one of 90.
    countdown.start(Math.max(SHORTEST_REST_SECONDS, Math.round(restSecondsOf(check))));
    store.patch({ afterSetIndex: position });
  }

  /** A load on its way may have been answered before the action, and would undo it here. */
  function beginAction() {
    // Loading is switched off here because the overtaken load returns at its isCurrent test and
    // would leave it on.
    store.patch({ busy: true, loading: false });
    return runs.begin();
  }

  // The busy test keeps a second press from sending a second request.
  async function moveToToday() {
    const { check, serverToday, busy } = store.get();
    if (!check || !serverToday || busy) return;
    beginAction();
    try {
      // The request is awaited inside the argument, so a failure skips the whole patch and leaves
      // the check's date and the notice as they were.
      store.patch({
        check: await rescheduleStrengthAssessment(check.assessment_id, serverToday),
        notice: '',
      });
      void notePlanChanged({ userId });
    } catch {
      alerts.show('Не удалось перенести', 'Попробуй ещё раз.');
    }
    store.patch({ busy: false });
  }

  async function send(check: StrengthAssessment, sets: SetEntry[]) {
    const run = beginAction();
    const outcome = await completeStrengthAssessment({
      assessmentId: check.assessment_id,
      sets: setsAsSent(check, sets),
      requestId: attemptId('assessment'),
    });
    // Reached for a confirmed check and for one to repeat alike. A failed request throws before
    // this line, so the kept text survives for another try.
    dropTypedSets(userId);
    // The sets on screen stay as typed; only the check and the notice change.
    if (!outcome.confirmed) return store.patch({ check: outcome.assessment, notice: REPEAT_AFTER_SENDING });

    void notePlanChanged({ userId });
    // Not awaited, and its failure is swallowed: the check is already confirmed by then.
    refreshStrengthTrainingProjection({ userId, strengthGoal: outcome.goal }).catch(() => null);
    store.patch({ afterSetIndex: null, notice: '' });
    // The plan has been told either way; a run that is no longer current only loses the alert and
    // its link to the calendar.
    if (!run.isCurrent()) return;
    const nextDay = formatYmdShort(outcome.nextStrengthNotBeforeYmd ?? '');
    alerts.show('Уровень подтверждён', `${CONFIRMED}${nextDay && ` не раньше ${nextDay}`}.`, [
      { text: 'Открыть календарь', onPress: () => open('/plan/strength') },
    ]);
  }

  async function submit() {
    const { check, sets, busy } = store.get();
    if (!check || busy) return;
    // Incomplete rows don't block sending once enough others count: with min_valid_sets at 2, two
    // complete sets of three pass, and the third is sent as it stands.
    if (sets.filter((set) => !lackOf(check, set)).length < check.min_valid_sets) {
      return alerts.show('Нужно больше подходов', `Заполни минимум ${check.min_valid_sets} рабочих подхода.`);
    }
    await send(check, sets).catch((error: unknown) =>
      messageOf(error).includes('future')
        ? alerts.show('Проверка назначена на завтра', 'Перенеси её на сегодня кнопкой выше.')
        : alerts.show('Не удалось сохранить', 'Результаты остались на экране. Попробуй ещё раз.'),
    );
    // Runs after success and failure alike, since the catch above turns a failure into an alert.
    store.patch({ busy: false });
  }

  // Only the edited set becomes a new object, but the whole list is kept for the check each time.
  function editSet(position: number, changes: Partial<SetEntry>) {
    const { check, sets: before } = store.get();
    const sets = before.map((set, at) => (at === position ? { ...set, ...changes } : set));
    store.patch({ sets });
    if (check) keepTypedSets(userId, check, sets);
  }

  const { get, subscribe } = store;
  return { get, subscribe, countdown, load, close: runs.cancel, editSet, startRest, moveToToday, submit };
}
