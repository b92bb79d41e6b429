import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';

/** New for every press of the button. */
export const attemptId = (what: 'setup' | 'assessment') =>
  `strength_${what}_${clock.now()}_${randomDigits(7, 36)}`;
