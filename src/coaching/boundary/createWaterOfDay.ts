/*
 * Keeps one day's water total in a store that a screen can subscribe to. A press changes the store
 * at once and its write follows through a queue shared by every store made here, while a read
 * first waits for that queue to settle. Presses count only after a read has succeeded.
 */
import { createStore } from '@/lib/createStore';
import { createSerialQueue } from '@/lib/serialQueue';
import { getWaterMlForDay, setWaterMlForDay, storableWaterMl } from '@/lib/nutrition/waterLog';

interface WaterState {
  /** Null until it has been read. */
  ml: number | null;
  message: string;
}

/** In the order of the presses, also when the screen is opened anew meanwhile. */
const writes = createSerialQueue();

export function createWaterOfDay(day: string) {
  const store = createStore<WaterState>({ ml: null, message: '' });
  return {
    get: store.get,
    subscribe: store.subscribe,

    async read() {
      try {
        await writes.settled();
        const ml = await getWaterMlForDay(day);
        // Reads may overlap: a later one mustn't overwrite a total that presses have changed
        // since.
        if (store.get().ml === null) store.set({ ml, message: '' });
      } catch {
        store.patch({ message: 'Не удалось прочитать воду за день.' });
      }
    },

    async add(deltaMl: number) {
      const { ml } = store.get();
      if (ml === null) return;
      // The whole total is written, not the difference, so writes must land in order.
      const total = storableWaterMl(ml + deltaMl);
      store.set({ ml: total, message: '' });
      await writes
        .run(() => setWaterMlForDay(day, total))
        .catch(() => store.patch({ message: 'Вода не сохранена. Повторите отметку.' }));
    },
  };
}
