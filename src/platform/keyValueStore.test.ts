/*
 * Checks that the store queues its calls, using a mocked database that logs when each call begins
 * and ends.
 */
import { keyValueStore } from './keyValueStore';

const mockSteps: string[] = [];

jest.mock('expo-sqlite/kv-store', () => {
  const call = (name: string, durationMs: number, failure?: Error) => async () => {
    mockSteps.push(`${name} begins`);
    await new Promise((resolve) => setTimeout(resolve, durationMs));
    mockSteps.push(`${name} ends`);
    if (failure) throw failure;
  };
  return { multiRemove: call('removal', 30, new Error('I/O error')), setItem: call('write', 10) };
});

test("the phone's database gets one call at a time, and a failed one does not hold up the next", async () => {
  jest.useFakeTimers();
  // Both calls are made at once. Overlapping, the 10 ms write would end before the 30 ms removal;
  // in turn, it begins only after the removal has failed.
  const results = Promise.allSettled([keyValueStore.removeMany(['a']), keyValueStore.set('a', 'text')]);
  await jest.runAllTimersAsync();

  expect((await results).map(({ status }) => status)).toEqual(['rejected', 'fulfilled']);
  expect(mockSteps).toEqual(['removal begins', 'removal ends', 'write begins', 'write ends']);
});
