import { createStore } from '@/lib/createStore';
import { errorFields, log } from '@/lib/log';
import { parseJson, readRecord } from '@/lib/read';
import { keyValueStore } from '@/platform/keyValueStore';
import { isBlank, readWorkoutDraft, type WorkoutDraft } from './workoutDraft';

export interface DraftState {
  value: WorkoutDraft;
  /** What the phone held has been read. Only from then on changes are taken. */
  ready: boolean;
  error: string;
}

/** Writes every change to the phone at once, so that a closed or killed editor goes on where it was. */
export function createDraftKeeper(key: string, initial: WorkoutDraft) {
  const store = createStore<DraftState>({ value: initial, ready: false, error: '' });
  let isRead = false;
  let isCleared = false;

  /** The store keeps the order of calls, so the last change is the last to be written. */
  function write(value: WorkoutDraft) {
    keyValueStore.set(key, JSON.stringify({ schema: 1, value })).catch((error: unknown) => {
      log.warn('A workout draft was not stored', errorFields(error));
      store.patch({ error: 'Черновик не сохранён на устройстве. Не закрывайте редактор.' });
    });
  }

  async function read() {
    const text = await keyValueStore.get(key);
    if (text === null) return initial;
    const stored = parseJson(text);
    if (stored === undefined) {
      // Told once: the next opening begins afresh instead of being locked for good.
      void keyValueStore.remove(key).catch(() => {});
      throw new Error('unreadable_draft');
    }
    const draft = readWorkoutDraft(readRecord(stored), initial.date);
    // An editor that was opened and closed untouched has left an empty draft.
    return draft && !(isBlank(draft) && !isBlank(initial)) ? draft : initial;
  }

  return {
    key,
    get: store.get,
    subscribe: store.subscribe,

    open() {
      if (isRead) return;
      isRead = true;
      read().then(
        (value) => {
          store.patch({ value, ready: true });
          write(value);
        },
        (error: unknown) => {
          log.warn('A workout draft is out of reach', errorFields(error));
          store.patch({ error: 'Не удалось прочитать черновик. Закройте и откройте редактор.' });
        },
      );
    },

    change(changes: (value: WorkoutDraft) => Partial<WorkoutDraft>) {
      const { value, ready } = store.get();
      if (!ready || isCleared) return;
      const next = { ...value, ...changes(value) };
      store.patch({ value: next });
      write(next);
    },

    /** For good: no later change brings it back. */
    async clear() {
      isCleared = true;
      await keyValueStore.remove(key).catch((error: unknown) => {
        log.warn('A workout draft stays on the phone', errorFields(error));
      });
    },
  };
}
