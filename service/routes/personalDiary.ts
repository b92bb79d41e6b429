/** The food log as a coached member writes it: by commands, each based on a revision of the day. */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { text, ymd } from '../frame/fields';
import { once } from '../frame/once';
import { route, type Area } from '../frame/route';
import { dayLogOf, isMealConfirmed, listScopeSchema, slotSchema } from '../world/foodLog';
import { dayLogRecord } from '../world/foodLogRecords';
import { newLogItem, portionSchema } from '../world/logPortions';
import { confirmMeal, markEaten } from '../world/mealConfirmation';
import type { Member } from '../world/member';

/**
 * Commands reach this list alone: an item of another list on the same day counts as not found.
 */
const LIST = 'ration_builder';

const common = z.strictObject({
  meal: slotSchema,
  request_id: z.uuidv4(),
  user_id: text,
  day: ymd,
  base_revision: z.string().regex(/^[0-9a-f]{64}$/),
});
const portion = z.strictObject(portionSchema.shape);

const commandSchema = z.discriminatedUnion('action', [
  common.extend({ action: z.literal('add'), portion }),
  common.extend({ action: z.literal('replace'), item_id: text, portion }),
  common.extend({ action: z.literal('remove'), item_id: text }),
  common.extend({ action: z.literal('confirm') }),
]);

/**
 * Checks the revision before touching the day, so a command based on an older state of the day
 * changes nothing. Items are edited in place in the array that dayLogOf returns.
 */
function apply(member: Member, command: z.output<typeof commandSchema>) {
  const { day, meal } = command;
  if (command.base_revision !== dayLogRecord(member, day).revision) {
    throw refusal(409, 'personal_diary_revision_conflict');
  }
  if (command.action === 'confirm') return void confirmMeal(member, { day, scope: LIST, slot: meal });

  const { items } = dayLogOf(member, day);
  // The place is where the new item goes. With three items an add gets 3, so the assignment below
  // appends; a replace of the second gets 1 and keeps its position; an unknown id gets -1 and is
  // refused.
  const place =
    command.action === 'add'
      ? items.length
      : items.findIndex(({ id, list_scope: list }) => id === command.item_id && list === LIST);
  if (place < 0) throw refusal(404, 'personal_diary_item_not_found');
  if (command.action === 'remove') return void items.splice(place, 1);

  const item = newLogItem(member, { ...command.portion, meal_slot: meal, list_scope: LIST });
  // An item that joins a meal already confirmed is marked as eaten before it is stored.
  if (isMealConfirmed(member, day, meal, LIST)) markEaten(item, meal);
  items[place] = item;
}

const readDay = route(
  'GET /nutrition/personal/day',
  { query: { user_id: text, day: ymd, list_scope: listScopeSchema.optional() } },
  ({ member, query }) => dayLogRecord(member, query.day, query.list_scope),
);

/** A repeat changes nothing, and is answered with the day as it is now. */
const sendCommand = route('POST /nutrition/personal/command', { body: commandSchema }, ({ member, body }) => {
  // The revision check must run inside once: a repeat carries the old base_revision, which the
  // first run may have outdated, and would otherwise be refused with 409.
  once(member, body.request_id, body, () => {
    apply(member, body);
    return {};
  });
  const dayLog = dayLogRecord(member, body.day, LIST);
  return { ok: true, request_id: body.request_id, revision: dayLog.revision, day_log: dayLog };
});

export const personalDiaryArea: Area = { routes: [readDay, sendCommand] };
