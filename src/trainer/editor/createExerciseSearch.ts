/*
 * Keeps the query, filters and results of the exercise picker in one store that a view can
 * subscribe to. Typing only stores the query and clears the results; `search` then reads the query
 * from the store and fetches one page from the catalogue or from the trainer's own exercises.
 * `open` starts the first search and returns the function that stops later answers from being
 * stored.
 */
import type { WorkoutClient } from '@/coaching/clients/createWorkoutClient';
import type { CoachingExercise, ExercisePage } from '@/coaching/clients/records/coachingExercise';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';

export type ExerciseMode = 'catalogue' | 'own';

interface Search {
  mode: ExerciseMode;
  /** Empty for all. */
  group: string;
  /**
   * 0 begins a new list; a higher one adds its page to the items already there.
   */
  offset: number;
}

const NOTHING = {
  items: [] as CoachingExercise[],
  facets: [] as ExercisePage['facets'],
  nextOffset: null as number | null,
};

/** What the exercise picker has found. One search runs at a time. */
export function createExerciseSearch(client: Pick<WorkoutClient, 'catalog' | 'searchOwn'>) {
  const store = createStore({
    ...NOTHING,
    query: '',
    mode: 'catalogue' as ExerciseMode,
    group: '',
    isSearching: false,
    message: '',
  });
  let isOpen = true;

  /** Whatever isn't given is that of the last search; the offset is 0. */
  async function search(changes: Partial<Search> = {}) {
    const state = store.get();
    // A call during a running search is dropped, not queued, so the same page can't be added twice
    // by a double press.
    if (state.isSearching) return;
    // `changes` comes last and wins: { mode: 'own' } keeps the group and starts at 0.
    const { mode, group, offset } = { mode: state.mode, group: state.group, offset: 0, ...changes };
    const kept = offset === 0 ? [] : state.items;
    // `mode` and `group` are not stored yet. They go in with the page, so after a failure the
    // store still has those of the last search that succeeded.
    store.patch({ isSearching: true, message: '', items: kept, nextOffset: null });
    try {
      // The method is called apart from its client, so neither of the two may rely on `this`.
      const find = mode === 'own' ? client.searchOwn : client.catalog;
      const page = await find(state.query, offset, group);
      if (!isOpen) return;
      store.patch({
        mode,
        group,
        items: [...kept, ...page.items],
        facets: page.facets,
        nextOffset: page.next_offset,
        message: messageOf(page),
      });
    } catch (error) {
      if (isOpen) store.patch({ message: failureText(error, 'Список недоступен.') });
    } finally {
      if (isOpen) store.patch({ isSearching: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    search,
    /** Nothing is searched before it is asked for. */
    type: (query: string) => store.patch({ ...NOTHING, query }),
    open() {
      isOpen = true;
      void search();
      return () => void (isOpen = false);
    },
  };
}

function messageOf({ items, truncated }: ExercisePage): string {
  if (truncated) return 'Показаны первые 200 своих упражнений.';
  return items.length === 0 ? 'Упражнения не найдены. Можно создать своё.' : '';
}
