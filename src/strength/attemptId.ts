import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';

/** Names a submission. Sent again after a lost answer, it keeps its name. */
export const attemptId = (what: 'setup' | 'assessment') =>
  `strength_${what}_${clock.now()}_${randomDigits(7, 36)}`;
