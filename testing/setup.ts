import { disk } from '@/platform/keyValueStore.memory';
import { resetPhone } from '@/platform/memoryPhone';
import { vault } from '@/platform/secureStore.memory';
import { contractViolations } from './contractViolations';
import { unlistedKeys } from './unlistedKeys';

beforeEach(() => {
  resetPhone();
  // Background work reports what it survives, and most tests make something fail on purpose.
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  jest.spyOn(console, 'info').mockImplementation(() => {});
});

afterEach(() => {
  jest.restoreAllMocks();
  jest.useRealTimers();
  expect(contractViolations.found).toEqual([]);
  expect(unlistedKeys({ keys: disk.written, secrets: vault.written })).toEqual([]);
});
