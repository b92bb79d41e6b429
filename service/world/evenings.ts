import { z } from 'zod';
import type { LocalDay } from '@/lib/localDay';
import { memberPart } from './member';

const scale = z.int().min(1).max(5).default(4);

export const eveningAnswersSchema = z.object({
  sleep_1_5: scale,
  mood_1_5: scale,
  energy_1_5: scale,
  hunger_1_5: scale,
  nutrition_logged_1_5: scale,
  day_control_1_5: scale,
  steps: z.int().min(0).nullable().default(null),
  comment: z.string().default(''),
});

/** The saved answers of the evening review, by day. */
export const eveningsOf = memberPart(
  'evenings',
  () => new Map<LocalDay, z.output<typeof eveningAnswersSchema>>(),
);
