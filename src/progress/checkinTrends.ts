import type { CheckinTrends, ProgressCheckin } from './records/progressCheckin';

const EVENINGS = 8;

/** The averages of the last evenings; what nobody answered is left out of them. */
export function buildProgressTrendsFromCheckins(newestFirst: readonly ProgressCheckin[]): CheckinTrends {
  const evenings = newestFirst.filter(isEvening).slice(0, EVENINGS);
  const mean = (field: keyof CheckinTrends['avg']) => {
    const answers = evenings.flatMap(({ [field]: answer }) => (answer === null ? [] : [answer]));
    return answers.length > 0 ? answers.reduce((sum, answer) => sum + answer, 0) / answers.length : null;
  };
  return {
    avg: {
      sleep_1_5: mean('sleep_1_5'),
      adherence_1_5: mean('adherence_1_5'),
      hunger_1_5: mean('hunger_1_5'),
      mood_1_5: mean('mood_1_5'),
      energy_1_5: mean('energy_1_5'),
      steps: mean('steps'),
    },
    last: evenings[0] ?? null,
  };
}

/** Old records don't say what they are; one with all four figures is a weekly report. */
function isEvening({ kind, weight_kg, waist_cm, neck_cm, hip_cm }: ProgressCheckin): boolean {
  if (kind === 'daily' || kind === 'weekly') return kind === 'daily';
  return [weight_kg, waist_cm, neck_cm, hip_cm].includes(null);
}
