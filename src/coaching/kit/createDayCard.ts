import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { appState } from '@/platform/appState';

export interface DayCardState<Value> {
  /** Null while it is read for the first time, couldn't be, or the app is out of sight. */
  value: Value | null;
  message: string;
  /** The message says why the value has to be read again. */
  isOutdated: boolean;
  isLoading: boolean;
}

/** What a card shows of somebody's day, never older than the last return to the app. */
export function createDayCard<Value>(read: () => Promise<Value>, wordFailure: (error: unknown) => string) {
  const store = createStore<DayCardState<Value>>({
    value: null,
    message: '',
    isOutdated: false,
    isLoading: false,
  });
  const loads = createNewestRun();
  let isInView = false;

  /**
   * Afterwards the card shows the message, such as how a save has ended. `answer` takes the place of a reading, where
   * that save has brought the value.
   */
  async function load(message = '', answer?: Value): Promise<void> {
    const { isCurrent } = loads.begin();
    store.patch({ isLoading: true });
    try {
      const value = answer ?? (await read());
      if (isCurrent()) store.set({ value, message, isOutdated: false, isLoading: false });
    } catch (error) {
      if (!isCurrent()) return;
      const failure = [message, wordFailure(error)].filter(Boolean).join(' ');
      store.patch({ message: failure, isOutdated: true, isLoading: false });
    }
  }

  /** For as long as the card exists. */
  function open(): () => void {
    const stopWatching = appState.subscribe((isActive) => {
      loads.cancel();
      store.patch({ value: null });
      if (isActive && isInView) void load();
    });
    return () => {
      loads.cancel();
      stopWatching();
    };
  }

  return {
    get: store.get,
    patch: store.patch,
    subscribe: store.subscribe,
    load,
    open,
    focus() {
      isInView = true;
      void load();
    },
    blur() {
      isInView = false;
      loads.cancel();
    },
  };
}

export type DayCard<Value> = ReturnType<typeof createDayCard<Value>>;
