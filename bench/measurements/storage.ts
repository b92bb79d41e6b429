/*
 * Times a read, a long write and a read of the written text on one key of the key-value store,
 * inside the page. Each round closes the app and loads the storage module without it.
 */
import type { Measurement } from '../createBench';

type StorageModule = typeof import('@/platform/keyValueStore');

async function timeStorage({ keyValueStore }: StorageModule) {
  async function time(action: () => Promise<unknown>) {
    const start = performance.now();
    await action();
    return performance.now() - start;
  }
  const text = 'творог 200'.repeat(20_000);
  // The awaits run in the order of the properties, so `read` finds what `write` has just stored.
  return {
    first: await time(() => keyValueStore.get('plan')),
    write: await time(() => keyValueStore.set('plan', text)),
    read: await time(() => keyValueStore.get('plan')),
  };
}

export const measure: Measurement = (bench) =>
  bench.rounds({
    subject: 'none',
    async round({ app, slowly }) {
      await app.close();
      const module = await app.load<StorageModule>('src/platform/keyValueStore');
      const { first, write, read } = await slowly(() => module.evaluate(timeStorage));
      return [
        { name: 'Storage: first read of a start', unit: 'ms', value: first },
        { name: 'Storage: write 200,000 letters', unit: 'ms', value: write },
        { name: 'Storage: read them', unit: 'ms', value: read },
      ];
    },
  });
