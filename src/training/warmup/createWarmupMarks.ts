/*
 * Holds one day's ticks in memory for the screen and writes each change through to the phone's
 * storage. load has to finish first, because toggles are ignored until the state is ready. A
 * toggle then changes the visible mark, flags its key as saving, and waits for the write, undoing
 * the mark if that fails.
 */
import { createStore } from '@/lib/createStore';
import { alerts } from '@/platform/alerts';
import { isCooldownTrainingItem, warmupCompletionExerciseKey, type WorkoutItem } from '../workout/items';
import {
  loadWarmupCompletionSnapshot,
  scopeIsComplete,
  setWarmupCompleted,
  type WarmupCompletionScope,
} from './warmupCompletionStore';

type MarksState = { kind: 'unavailable' | 'loading' | 'ready'; marked: string[]; saving: string[] };

export type WarmupMarks = ReturnType<typeof createWarmupMarks>;

/** One day's ticks. Each shows at once, and none waits for another to be stored. */
export function createWarmupMarks(scope: WarmupCompletionScope) {
  // An incomplete scope stays unavailable for good, since load acts only on the loading state.
  const kind = scopeIsComplete(scope) ? 'loading' : 'unavailable';
  const store = createStore<MarksState>({ kind, marked: [], saving: [] });

  function list(name: 'marked' | 'saving', key: string, isListed: boolean) {
    // Works from the current list at each call, so toggles that overlap keep each other's changes;
    // removing the key first prevents duplicates.
    const others = store.get()[name].filter((other) => other !== key);
    store.patch({ [name]: isListed ? [...others, key] : others });
  }

  async function load() {
    if (store.get().kind !== 'loading') return;
    // A failed read opens the day with no ticks instead of leaving it loading.
    const snapshot = await loadWarmupCompletionSnapshot(scope).catch(() => null);
    store.patch({ kind: 'ready', marked: snapshot?.completed_keys ?? [] });
  }

  async function toggleWarmupCompleted(item: WorkoutItem, index: number) {
    const exerciseKey = warmupCompletionExerciseKey(item, index);
    // One write per key at a time, so the rollback below can rely on the opposite value being the
    // one before the press.
    if (store.get().kind !== 'ready' || store.get().saving.includes(exerciseKey)) return;
    const completed = !store.get().marked.includes(exerciseKey);
    list('marked', exerciseKey, completed);
    list('saving', exerciseKey, true);
    try {
      await setWarmupCompleted({ scope, exerciseKey, completed });
    } catch {
      // Only this key is turned back; restoring the earlier list would lose ticks made during the
      // write.
      list('marked', exerciseKey, !completed);
      const title = isCooldownTrainingItem(item) ? 'Заминка' : 'Разминка';
      alerts.show(title, 'Не удалось сохранить отметку. Попробуй ещё раз.');
    }
    list('saving', exerciseKey, false);
  }

  return { get: store.get, subscribe: store.subscribe, load, toggleWarmupCompleted };
}
