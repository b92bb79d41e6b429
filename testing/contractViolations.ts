import { phonePart } from '@/platform/memoryPhone';
import type { Violation } from '@service/createService';

/** What the local service has held against the running test; any entry fails it. */
export const contractViolations = phonePart('contractViolations', () => ({ found: [] as Violation[] }));
