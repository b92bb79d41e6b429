import { hasDecided } from '@/lib/api/hasDecided';
import { onServiceBack } from '@/lib/api/serviceBack';
import { createStore } from '@/lib/createStore';
import { createResource, type ResourceState } from '@/lib/resource';
import { appState } from '@/platform/appState';

export interface DayCardNews {
  /** How the last step has ended. */
  message: string;
  /** The message says why the value has to be read again. */
  isOutdated: boolean;
  isLoading: boolean;
}

interface Answer<Value> {
  /** Null once the service has refused to show it: no later outage may bring it back. */
  value: Value | null;
  refusal?: unknown;
}

/** What a card shows of somebody's day. It is read anew at every return to the card and to the app. */
export function createDayCard<Value>(read: () => Promise<Value>, wordFailure: (error: unknown) => string) {
  const answer = createResource<Answer<Value>>(() =>
    read().then(
      (value) => ({ value }),
      (error: unknown) => {
        if (hasDecided(error)) return { value: null, refusal: error };
        throw error;
      },
    ),
  );
  const news = createStore<DayCardNews>({ message: '', isOutdated: false, isLoading: false });

  /** Afterwards the card shows the message, such as how a save has ended. */
  async function load(message = ''): Promise<void> {
    news.patch({ isLoading: true });
    const state = await answer.load();
    if (!state) return;
    const error = errorOf(state);
    const failure = error ? wordFailure(error) : '';
    news.set({
      message: [message, failure].filter(Boolean).join(' '),
      isOutdated: !!error,
      isLoading: false,
    });
  }

  /** For as long as the card is in view. */
  function open(): () => void {
    void load();
    const stops = [
      appState.subscribe((isActive) => void (isActive && load())),
      onServiceBack(() => void (news.get().isOutdated && load())),
    ];
    return () => stops.forEach((stop) => stop());
  }

  return { answer, news, load, open };
}

function errorOf(state: ResourceState<Answer<unknown>>): unknown {
  if (state.kind === 'ready') return state.refreshError ?? state.value.refusal;
  return state.kind === 'failed' && state.error;
}

export type DayCard<Value> = ReturnType<typeof createDayCard<Value>>;
