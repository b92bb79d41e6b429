import { createStore } from '@/lib/createStore';
import { createSerialQueue } from '@/lib/serialQueue';
import { onClear } from '@/lib/session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';
import type { KeyValueStore } from '@/platform/keyValueStore.types';

/** What a coached member wants to see on Today, Plan and Progress: the trainer's screens or their own. */
export type CoachingViewPreference = 'coached' | 'personal';

const keyOf = (userId: string) => `coaching-view:v1:${userId}`;

export function createViewPreferenceStore(texts: Pick<KeyValueStore, 'get' | 'set'>) {
  const views = createStore<ReadonlyMap<string, CoachingViewPreference>>(new Map());
  const loads = new Map<string, Promise<void>>();
  const writes = createSerialQueue();

  const hold = (userId: string, view: CoachingViewPreference) =>
    views.set(new Map(views.get()).set(userId, view));

  async function read(userId: string) {
    const stored = await texts.get(keyOf(userId));
    // What was chosen meanwhile is newer.
    if (!views.get().has(userId)) hold(userId, stored === 'personal' ? 'personal' : 'coached');
  }

  return {
    get: (userId: string): CoachingViewPreference => views.get().get(userId) ?? 'coached',
    subscribe: views.subscribe,

    /** Fails as the reading does; the next call then tries again. */
    async load(userId: string): Promise<void> {
      if (!userId || views.get().has(userId)) return;
      const load = loads.get(userId) ?? read(userId).finally(() => loads.delete(userId));
      loads.set(userId, load);
      return load;
    },

    /** Holds at once; fails when it couldn't be stored. */
    async select(userId: string, view: CoachingViewPreference): Promise<void> {
      if (!userId) return;
      hold(userId, view);
      return writes.run(() => texts.set(keyOf(userId), view));
    },

    /** Once whatever is being written has arrived. */
    forget(): Promise<void> {
      views.set(new Map());
      return writes.settled();
    },
  };
}

export const coachingViews = createViewPreferenceStore(keyValueStore);
onClear('coachingViews', coachingViews.forget);
