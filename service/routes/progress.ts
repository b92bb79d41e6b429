import { z } from 'zod';
import { text, wholeText } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { planCycleId } from '../world/baseline';
import { eveningsOf } from '../world/evenings';
import type { Member } from '../world/member';

/** Nobody posts these: each saved evening review is one. Newest first. */
function dailyCheckins(member: Member) {
  return [...eveningsOf(member)]
    .sort(([a], [b]) => b.localeCompare(a))
    .map(([date, answers]) => ({
      date,
      kind: 'daily',
      plan_cycle_id: planCycleId(member),
      sleep_1_5: answers.sleep_1_5,
      mood_1_5: answers.mood_1_5,
      energy_1_5: answers.energy_1_5,
      hunger_1_5: answers.hunger_1_5,
      adherence_1_5: answers.day_control_1_5,
      steps: answers.steps ?? undefined,
      notes: answers.comment || undefined,
    }));
}

const listCheckins = route(
  'GET /progress/:user_id/checkins',
  { params: { user_id: text }, query: { limit: wholeText(1, 200), client: z.string().optional() } },
  ({ member, query }) => ({ checkins: dailyCheckins(member).slice(0, query.limit) }),
);

export const progressArea: Area = { routes: [listCheckins] };
