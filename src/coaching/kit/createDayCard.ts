import { createStore } from '@/lib/createStore';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { appState } from '@/platform/appState';

export interface DayCardState<Value> {
  /** Null while it is read for the first time, couldn't be, or the app is out of sight. */
  value: Value | null;
  message: string;
  /** The message says why the value has to be read again. */
  isOutdated: boolean;
  isLoading: boolean;
}

/**
 * What a card shows of somebody's day. It is read anew at every return to the app, and older only while the service
 * can't be reached.
 */
export function createDayCard<Value>(read: () => Promise<Value>, wordFailure: (error: unknown) => string) {
  const store = createStore<DayCardState<Value>>({
    value: null,
    message: '',
    isOutdated: false,
    isLoading: false,
  });
  const loads = createNewestRun();
  let isInView = false;
  /** As it was when the member left the app. */
  let lastValue: Value | null = null;

  /** Afterwards the card shows the message, such as how a save has ended. */
  async function load(message = ''): Promise<void> {
    const { isCurrent } = loads.begin();
    store.patch({ isLoading: true });
    try {
      const value = await read();
      if (isCurrent()) store.set({ value, message, isOutdated: false, isLoading: false });
    } catch (error) {
      if (!isCurrent()) return;
      if (!isOutage(error)) lastValue = null;
      const value = store.get().value ?? lastValue;
      const failure = [message, wordFailure(error)].filter(Boolean).join(' ');
      store.set({ value, message: failure, isOutdated: true, isLoading: false });
    }
  }

  const loadInView = () => void (isInView && load());

  /** For as long as the card exists. */
  function open(): () => void {
    const stops = [
      appState.subscribe((isActive) => {
        loads.cancel();
        lastValue = store.get().value ?? lastValue;
        store.patch({ value: null });
        if (isActive) loadInView();
      }),
      appState.onConnectionBack(() => void (store.get().isOutdated && loadInView())),
    ];
    return () => {
      loads.cancel();
      stops.forEach((stop) => stop());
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

/** It says nothing against what was read before. */
const isOutage = (error: unknown) => !(Number(readRecord(error).status) < 500);

export type DayCard<Value> = ReturnType<typeof createDayCard<Value>>;
