/*
 * Saves training check-ins and lists them in pages. A saved check-in gets the server's time, goes
 * to the plan through resultFromCheckin and is then stored, and what saveCheckin returns decides
 * the name of the goal field in the answer. Pages are cut by day, each answer giving the day to
 * ask from next.
 */
import { z } from 'zod';
import { textRefusal } from '../frame/answer';
import { text, wholeText, ymd } from '../frame/fields';
import { route } from '../frame/route';
import { resultFromCheckin } from '../world/plan/workoutCheckin';
import { checkinSchema, newestCheckins } from '../world/strengthJournal';
import { saveCheckin } from '../world/strengthProgress';
import { goalRecord, resolvedState } from '../world/strengthRecords';

/** Leaves the personal revision alone, as every training write does. */
const save = route('POST /strength/checkin', { body: checkinSchema }, ({ member, world, body }) => {
  // Looks at every field of a set, its number included; null and zero pass.
  if (body.sets.some((set) => Object.values(set).some((figure) => figure !== null && figure < 0))) {
    throw textRefusal(422, 'Вес и повторы не могут быть меньше нуля.');
  }
  const checkin = { ...body, saved_at: world.clock.iso() };
  resultFromCheckin(member, checkin);
  const name = saveCheckin(member, checkin) ? 'goal_achievement' : 'goal_progress';
  return {
    strength_checkin: checkin,
    [name]: { ...goalRecord(member), resolved_state: resolvedState(member) },
  };
});

const listQuery = {
  user_id: text,
  limit: wholeText(1, 100),
  history: z.literal('true').optional(),
  before: ymd.optional(),
};

const list = route('GET /strength/checkins', { query: listQuery }, ({ member, query: { limit, before } }) => {
  // The day itself is left out, as the previous page ended with it.
  const older = newestCheckins(member).filter(({ day_ymd }) => !before || day_ymd < before);
  const items = older.slice(0, limit);
  // With a limit of 20, 21 matches give the day of the twentieth, while 20 matches give null:
  // nothing is left.
  return { items, next_before: older.length > limit ? items.at(-1)?.day_ymd : null };
});

export const checkinRoutes = [save, list];
