import { z } from 'zod';
import { readLocalDay } from '@/lib/localDay';
import { DONE } from '../frame/controls';
import { iso, text, ymd } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { eveningAnswersSchema, eveningsOf } from '../world/evenings';
import { dayLogsOf } from '../world/foodLog';

const OPEN_HOUR = 20;

const readToday = route(
  'GET /day-reviews/today',
  { query: { now_iso: iso.optional(), timezone_name: text.optional() } },
  ({ world, member, query: { now_iso: moment } }) => {
    // The moment to judge comes with the phone's offset, so its text is the phone's wall clock.
    const day = readLocalDay(moment) ?? world.clock.today();
    const hour = moment ? Number(moment.slice(11, 13)) : new Date(world.clock.now()).getHours();
    const answers = eveningsOf(member).get(day);
    return {
      ymd: day,
      unlocked: hour >= OPEN_HOUR || Boolean(answers ?? dayLogsOf(member).get(day)?.lastMealWasConfirmed),
      open_hour: OPEN_HOUR,
      existing_review: answers ? { ymd: day, answers } : null,
    };
  },
);

const saveEvening = openRoute(
  'POST /__control/evening',
  { body: z.strictObject({ email: text, ymd: ymd.optional(), ...eveningAnswersSchema.shape }) },
  ({ world, body: { email, ymd: day = world.clock.today(), ...answers } }) => {
    eveningsOf(memberByEmail(world, email)).set(day, answers);
    return DONE;
  },
);

export const dayReviewArea: Area = { routes: [readToday], controls: [saveEvening] };
