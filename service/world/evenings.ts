import { z } from 'zod';
import type { LocalDay } from '@/lib/localDay';
import { memberPart } from './member';
import { seededDays } from './seededDays';

const scale = z.int().min(1).max(5);

/** What the member says about the day. All of it comes with every save. */
export const eveningAnswersSchema = z.strictObject({
  sleep_1_5: scale,
  mood_1_5: scale,
  energy_1_5: scale,
  hunger_1_5: scale,
  nutrition_logged_1_5: scale,
  day_control_1_5: scale,
  self_hypothesis: z.enum(['resource', 'food_rhythm', 'movement_training', 'logistics', 'unsure']).nullable(),
  steps: z.int().min(0).max(200_000).nullable(),
  target_steps: z.number().min(0).nullable(),
  comment: z.string(),
});

export type EveningAnswers = z.output<typeof eveningAnswersSchema>;

export const PLAIN_ANSWERS: EveningAnswers = {
  sleep_1_5: 4,
  mood_1_5: 4,
  energy_1_5: 4,
  hunger_1_5: 4,
  nutrition_logged_1_5: 4,
  day_control_1_5: 4,
  self_hypothesis: null,
  steps: null,
  target_steps: null,
  comment: '',
};

/** The saved answers of the evening review, by day. */
export const eveningsOf = memberPart('evenings', (member) => {
  const evenings = new Map<LocalDay, EveningAnswers>();
  for (const { day, marks, steps = null, comment = '' } of seededDays(member)) {
    if (!marks) continue;
    const [sleep, mood, energy, hunger, logged, control] = marks;
    evenings.set(day, {
      ...PLAIN_ANSWERS,
      sleep_1_5: sleep,
      mood_1_5: mood,
      energy_1_5: energy,
      hunger_1_5: hunger,
      nutrition_logged_1_5: logged,
      day_control_1_5: control,
      steps,
      comment,
    });
  }
  return evenings;
});
