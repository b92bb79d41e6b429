import { createCountdown } from '@/lib/countdown';
import { createStore } from '@/lib/createStore';
import { messageOf } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { getAuthSession, signedInUserId } from '@/lib/session/authSession';
import type { StrengthAssessment } from '@/lib/strength/strengthAssessment';
import { strengthGoalRoute } from '@/lib/strength/strengthEntry';
import {
  completeStrengthAssessment,
  getActiveStrengthAssessment,
  getStrengthGoal,
  rescheduleStrengthAssessment,
} from '@/lib/strength/strengthGoalStore';
import { refreshStrengthTrainingProjection } from '@/lib/training/trainingProjectionRefresh';
import { alerts } from '@/platform/alerts';
import { attemptId } from '../attemptId';
import { DEFAULT_REST_SECONDS } from '../day/strengthRest';
import { formatYmdShort } from '../journal/journalFormats';
import { blankSets, lackOf, loadLabelOf, restSecondsOf, type SetEntry, setsAsSent } from './assessmentSets';

const SHORTEST_REST_SECONDS = 30;
const TICK_MS = 250;
const REPEAT_AT_OPENING =
  'Подходы различались слишком сильно. Повтори проверку спокойно, без предельного усилия.';
const REPEAT_AFTER_SENDING =
  'Результаты подходов слишком различаются. Отдохни и повтори несколько ровных рабочих подходов.';
const CONFIRMED =
  'Проверка учтена. Сегодня дополнительных силовых подходов не будет. Первая рабочая тренировка появится в следующем доступном дне календаря';

export interface LevelCheckState {
  loading: boolean;
  busy: boolean;
  check: StrengthAssessment | null;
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
    serverToday: '',
    sets: [],
    notice: '',
    afterSetIndex: null,
  });
  const countdown = createCountdown(DEFAULT_REST_SECONDS, TICK_MS);
  const runs = createNewestRun();

  async function load() {
    const run = runs.begin();
    store.patch({ loading: true });
    try {
      const { assessment: check, serverTodayYmd: serverToday } = await getActiveStrengthAssessment();
      if (!check) {
        const route = strengthGoalRoute(await getStrengthGoal());
        if (run.isCurrent()) open(route === '/strength-assessment' ? '/strength-setup' : route);
        return;
      }
      const notice = check.status === 'needs_repeat' ? REPEAT_AT_OPENING : '';
      store.patch({ loading: false, check, serverToday, sets: blankSets(check.required_sets), notice });
    } catch (error) {
      if (run.isCurrent() && messageOf(error).includes('auth')) open('/profile');
      else store.patch({ loading: false, notice: 'Не удалось загрузить проверку. Попробуй ещё раз.' });
    }
  }

  function startRest(position: number) {
    const { check, sets } = store.get();
    const set = sets[position];
    if (!check || !set) return;
    const lack = lackOf(check, set);
    if (lack === 'reps') {
      return alerts.show('Сначала закончи подход', 'Укажи выполненные повторы, затем запускай отдых.');
    }
    if (lack) return alerts.show('Укажи нагрузку', `Заполни поле «${loadLabelOf(check)}» для этого подхода.`);
    countdown.start(Math.max(SHORTEST_REST_SECONDS, Math.round(restSecondsOf(check))));
    store.patch({ afterSetIndex: position });
  }

  async function moveToToday() {
    const { check, serverToday, busy } = store.get();
    if (!check || !serverToday || busy) return;
    store.patch({ busy: true });
    try {
      const userId = signedInUserId(await getAuthSession());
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
    const run = runs.begin();
    const userId = signedInUserId(await getAuthSession());
    const outcome = await completeStrengthAssessment({
      assessmentId: check.assessment_id,
      sets: setsAsSent(check, sets),
      requestId: attemptId('assessment'),
    });
    if (!outcome.confirmed) return store.patch({ check: outcome.assessment, notice: REPEAT_AFTER_SENDING });

    void notePlanChanged({ userId });
    refreshStrengthTrainingProjection({ userId, strengthGoal: outcome.goal }).catch(() => null);
    store.patch({ afterSetIndex: null, notice: '' });
    if (!run.isCurrent()) return;
    const nextDay = formatYmdShort(outcome.nextStrengthNotBeforeYmd ?? '');
    alerts.show('Уровень подтверждён', `${CONFIRMED}${nextDay && ` не раньше ${nextDay}`}.`, [
      { text: 'Открыть календарь', onPress: () => open('/plan/strength') },
    ]);
  }

  async function submit() {
    const { check, sets, busy } = store.get();
    if (!check || busy) return;
    if (sets.filter((set) => !lackOf(check, set)).length < check.min_valid_sets) {
      return alerts.show('Нужно больше подходов', `Заполни минимум ${check.min_valid_sets} рабочих подхода.`);
    }
    store.patch({ busy: true });
    await send(check, sets).catch((error: unknown) =>
      messageOf(error).includes('future')
        ? alerts.show('Проверка назначена на завтра', 'Перенеси её на сегодня кнопкой выше.')
        : alerts.show('Не удалось сохранить', 'Результаты остались на экране. Попробуй ещё раз.'),
    );
    store.patch({ busy: false });
  }

  function editSet(position: number, changes: Partial<SetEntry>) {
    store.patch({
      sets: store.get().sets.map((set, at) => (at === position ? { ...set, ...changes } : set)),
    });
  }

  const { get, subscribe } = store;
  return { get, subscribe, countdown, load, close: runs.cancel, editSet, startRest, moveToToday, submit };
}
