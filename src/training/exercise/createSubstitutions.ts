import { createStore } from '@/lib/createStore';
import { watchMember } from '@/lib/session/memberTurn';
import { type AlertButton, alerts } from '@/platform/alerts';
import {
  applyTrainingExerciseSubstitution,
  deleteTrainingPlanPatch,
  type PlanOwner,
  previewTrainingExerciseSubstitution,
  refreshPlanAfterTrainingPatch,
  type SubstitutionCheck,
} from '../insightsClient';
import { itemReplacedFromText, itemReplacementPatchId } from '../workout/items';
import type { SubstitutionCandidate } from './candidates';
import type { ExerciseDetail } from './exerciseDetail';

/** One at a time: two substitutions of one place would race. */
export type Work = { kind: 'check' | 'apply' | 'cancel'; candidateKey?: string; refreshingPlan?: boolean };

type Outcome = [title: string, message: string, buttons?: AlertButton[]];

const NO_ANSWER: Outcome = ['Ответ не пришёл', 'Проверь связь и попробуй ещё раз.'];
const NOT_CANCELLED: Outcome = [
  'Не удалось отменить',
  'Backend не подтвердил отмену patch. Обнови план и попробуй ещё раз.',
];
const CANCELLED_WITHOUT_PLAN: Outcome = [
  'Замена отменена',
  'Patch мягко отключён на backend. Если экран не обновился сразу, открой план ещё раз.',
];

/** Never fails. Somebody who has signed in meanwhile is told nothing. */
async function outcomeOf(act: () => Promise<Outcome | null>): Promise<Outcome | null> {
  const isSameMember = watchMember();
  const outcome = await act().catch(() => NO_ANSWER);
  return isSameMember() ? outcome : null;
}

/** From the day's list, where success shows by itself: speaks only when the list stays as it was. */
export async function cancelTrainingPatch(patchId: string, owner: PlanOwner) {
  const outcome = await outcomeOf(async () => {
    if (!(await deleteTrainingPlanPatch(patchId, owner))) return NOT_CANCELLED;
    return (await refreshPlanAfterTrainingPatch(owner)) ? null : CANCELLED_WITHOUT_PLAN;
  });
  if (outcome) alerts.show(...outcome);
}

export type Substitutions = ReturnType<typeof createSubstitutions>;

/** Checks, applies and takes back a substitution of the page's exercise, and tells the member how it went. */
export function createSubstitutions(detail: ExerciseDetail, leave: () => void) {
  const store = createStore<Work | null>(null);
  const patchId = itemReplacementPatchId(detail.item);

  async function run(work: Work, act: () => Promise<Outcome>) {
    if (store.get()) return;
    store.set(work);
    const outcome = await outcomeOf(act);
    store.set(null);
    if (outcome) alerts.show(...outcome);
  }

  const checkOf = ({ key }: SubstitutionCandidate): SubstitutionCheck => ({
    source_exercise_id: detail.exerciseId,
    candidate_exercise_id: key,
    source_item: detail.item,
    workout: detail.workout,
    context: detail.context,
  });

  async function refreshPlanCacheAndReturn([title, withoutPlan]: Outcome): Promise<Outcome> {
    store.patch({ refreshingPlan: true });
    return (await refreshPlanAfterTrainingPatch(detail.owner))
      ? [title, 'План обновлён. Возвращаю к активности.', [{ text: 'Ок', onPress: leave }]]
      : [title, withoutPlan];
  }

  async function previewCandidate(candidate: SubstitutionCandidate) {
    if (!candidate.key) return;
    await run({ kind: 'check', candidateKey: candidate.key }, async () => {
      const preview = await previewTrainingExerciseSubstitution(checkOf(candidate));
      if (!preview) return ['Проверка замены', 'Не удалось проверить замену. Попробуй ещё раз.'];
      const verdict =
        preview.blockers.length > 0
          ? `Блокеры: ${preview.blockers.join(', ')}`
          : 'Можно готовить patch-слой применения, но план пока не меняем.';
      const summary = preview.summary || 'Проверили замену по каталогу и контексту тренировки.';
      return [preview.headline || 'Проверка замены', `${summary}\n\n${verdict}`];
    });
  }

  async function applyCandidate(candidate: SubstitutionCandidate) {
    if (!detail.canApply)
      return alerts.show(
        'Это только разбор',
        'Ты открыл карточку кандидата замены. Чтобы применить замену, вернись к исходному упражнению в плане.',
      );
    if (!patchId) return applyCandidateConfirmed(candidate);
    const former = itemReplacedFromText(detail.item);
    const paragraphs = [
      former && `Изначально было: ${former}.`,
      `Сейчас в плане стоит: ${detail.title}.`,
      `Новая замена: ${candidate.title}.`,
      'Старый patch будет заменён новым после подтверждения backend.',
    ];
    alerts.show('Заменить уже применённую замену?', paragraphs.filter(Boolean).join('\n\n'), [
      { text: 'Оставить', style: 'cancel' },
      { text: 'Заменить', style: 'destructive', onPress: () => void applyCandidateConfirmed(candidate) },
    ]);
  }

  function applyCandidateConfirmed(candidate: SubstitutionCandidate) {
    return run({ kind: 'apply', candidateKey: candidate.key }, async () => {
      const { weekKey, weekIndex, dayIndex, exerciseId } = detail;
      if (!weekKey || !candidate.key)
        return [
          'Не хватает контекста',
          'Открой упражнение из актуальной недели плана: тогда система увидит неделю, день и точное место упражнения.',
        ];
      const index = detail.index ?? 0;
      const substitution = {
        week_key: weekKey,
        week_index: weekIndex,
        day_index: dayIndex,
        workout_index: 0,
        exercise_index: index,
        ...checkOf(candidate),
        idempotency_key: [weekKey, dayIndex, 0, index, exerciseId, candidate.key].join(':'),
      };
      const patch = await applyTrainingExerciseSubstitution(substitution, detail.owner);
      return patch
        ? refreshPlanCacheAndReturn([
            'Замена сохранена',
            'Patch записан на backend. Если экран не обновился сразу, открой план ещё раз.',
          ])
        : [
            'Замена не применена',
            'Backend не подтвердил patch. Лучше выбрать другой вариант или обновить план.',
          ];
    });
  }

  function deleteAppliedPatch() {
    return run({ kind: 'cancel' }, async () =>
      (await deleteTrainingPlanPatch(patchId, detail.owner))
        ? refreshPlanCacheAndReturn(CANCELLED_WITHOUT_PLAN)
        : NOT_CANCELLED,
    );
  }

  return { get: store.get, subscribe: store.subscribe, previewCandidate, applyCandidate, deleteAppliedPatch };
}
