import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { text, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { refuseStale } from '../../world/coaching/access';
import { DIARY_MEALS, diaryDay, ownEntries, slotOfMeal } from '../../world/coaching/diary';
import { dayLogOf, isMealConfirmed } from '../../world/foodLog';
import { dayLogRecord } from '../../world/foodLogRecords';
import { needsCooking } from '../../world/foods/food';
import { foodPayload } from '../../world/foods/foodPayload';
import { findFood, searchFoodGroups } from '../../world/foods/foods';
import { newLogItem } from '../../world/logPortions';
import { eatItems, markEaten } from '../../world/mealConfirmation';
import type { Member } from '../../world/member';
import { macrosSchema } from '../../world/ownFoods';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const LIST = 'ration_builder';
const MOST_FOODS = 30;

const common = {
  request_id: requestId,
  day: ymd,
  base_revision: z.string(),
  meal: z.enum(DIARY_MEALS),
};
const added = { ...common, action: z.literal('add'), grams: z.number() };

const commandSchema = z.union([
  z.strictObject({ ...added, food_id: text }),
  z.strictObject({ ...added, name: text, per100_override: z.strictObject(macrosSchema.shape) }),
  z.strictObject({ ...common, action: z.literal('remove'), item_id: text }),
  z.strictObject({ ...common, action: z.literal('confirm') }),
]);

type Command = z.output<typeof commandSchema>;

function add(member: Member, command: Extract<Command, { action: 'add' }>) {
  const { day, meal, grams } = command;
  if (grams <= 0 || grams > 5000) throw refusal(422, 'coaching_diary_amount_invalid');
  const food =
    'food_id' in command
      ? { food_id: command.food_id, name: findFood(command.food_id)?.name ?? '' }
      : { food_id: null, name: command.name, per100_override: command.per100_override };
  if (!food.name) throw refusal(422, 'food_not_found');
  const slot = slotOfMeal(member, meal);
  const placed = { source: 'coaching_diary', note: null, grams, meal_slot: slot, list_scope: LIST } as const;
  const item = newLogItem(member, { ...food, ...placed });
  if (isMealConfirmed(member, day, slot, LIST)) markEaten(item, slot);
  dayLogOf(member, day).items.push(item);
}

function apply(member: Member, command: Command) {
  const { day } = command;
  refuseStale(command.base_revision, dayLogRecord(member, day).revision);
  if (!diaryDay(member, day).can_edit) throw refusal(409, 'coaching_diary_day_closed');
  if (command.action === 'add') return add(member, command);
  const entries = ownEntries(member, day, command.meal);
  if (command.action === 'confirm') return void eatItems(member, day, entries);
  const entry = entries.find(({ id, confirmed }) => id === command.item_id && !confirmed);
  if (!entry) throw refusal(409, 'coaching_diary_item_not_found');
  const log = dayLogOf(member, day);
  log.items = log.items.filter((item) => item !== entry);
}

const readDay = route('GET /coaching/nutrition/day', { query: { day: ymd } }, ({ member, query }) =>
  diaryDay(member, query.day),
);

const searchFoods = route('GET /coaching/nutrition/foods', { query: { q: z.string() } }, ({ query }) => ({
  items: searchFoodGroups(query.q)
    .flatMap(({ variants }) => variants)
    .filter((food) => !needsCooking(food))
    .slice(0, MOST_FOODS)
    .map(foodPayload),
}));

const sendCommand = route('POST /coaching/nutrition/command', { body: commandSchema }, ({ member, body }) =>
  applyOnce(member, body, () => {
    apply(member, body);
    return { revision: dayLogRecord(member, body.day).revision, replayed: false };
  }),
);

export const coachingDiaryArea: Area = { routes: coachingRoutes([readDay, searchFoods, sendCommand]) };
