/*
 * Loads templates into a store one page at a time. Each `load` or `leave` raises a shared counter,
 * and an answer is stored only if the counter hasn't moved since its request began. Requests are
 * not cancelled, their answers are just ignored.
 */
import type { WorkoutClient } from '@/coaching/clients/createWorkoutClient';
import type { WorkoutTemplate } from '@/coaching/clients/records/coachingWorkout';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';

/** A trainer's templates, page by page. Only the latest load counts. */
export function createTemplatePages(
  client: Pick<WorkoutClient, 'templates'>,
  { keepsEarlier }: { keepsEarlier: boolean },
) {
  const store = createStore({
    items: [] as WorkoutTemplate[],
    nextOffset: null as number | null,
    isLoading: false,
    message: '',
  });
  // If load 2 starts while load 1 waits, this is 2: the answer to 1 is dropped, and its `finally`
  // leaves `isLoading` on for load 2.
  let latest = 0;

  async function load(offset = 0) {
    const mine = ++latest;
    store.patch({ isLoading: true, message: '' });
    try {
      const page = await client.templates(offset);
      if (mine !== latest) return;
      // Offset 0 starts the list afresh even with `keepsEarlier`.
      const kept = keepsEarlier && offset > 0 ? store.get().items : [];
      store.patch({ items: [...kept, ...page.items], nextOffset: page.next_offset });
    } catch (error) {
      if (mine === latest) store.patch({ message: failureText(error, 'Шаблоны недоступны.') });
    } finally {
      if (mine === latest) store.patch({ isLoading: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    load,
    /** Drops an answer on its way. */
    leave: () => void (latest += 1),
  };
}
