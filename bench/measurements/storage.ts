import type { Measurement } from '../createBench';

export const measure: Measurement = async (bench) => {
  const { first, write, read } = await bench.repeat('none', async ({ app }) => {
    const module = await app.load<typeof import('@/platform/keyValueStore')>('src/platform/keyValueStore');
    return module.evaluate(async ({ keyValueStore }) => {
      async function time(action: () => Promise<unknown>) {
        const start = performance.now();
        await action();
        return performance.now() - start;
      }
      const text = 'творог 200'.repeat(20_000);
      return {
        first: await time(() => keyValueStore.get('plan')),
        write: await time(() => keyValueStore.set('plan', text)),
        read: await time(() => keyValueStore.get('plan')),
      };
    });
  });
  return [
    { name: 'Storage: first read ever', unit: 'ms', value: first },
    { name: 'Storage: write 200,000 letters', unit: 'ms', value: write },
    { name: 'Storage: read them', unit: 'ms', value: read },
  ];
};
