import { resetPhone } from '@/platform/memoryPhone';
import { contractViolations } from './contractViolations';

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
});
