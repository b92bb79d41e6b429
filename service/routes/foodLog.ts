import { z } from 'zod';
import { DONE } from '../frame/controls';
import { repeated, text, ymd } from '../frame/fields';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { dayLogOf, dayLogsOf, isMealConfirmed, listScopeSchema, slotSchema } from '../world/foodLog';
import { dayLogRecord } from '../world/foodLogRecords';
import { newLogItem, portionSchema } from '../world/logPortions';
import { confirmMeal, eatItems, eatPlannedMeal, snapshotItemSchema } from '../world/mealConfirmation';
import { nextDayInventoryEvent } from '../world/offers/restOfDay';

const EVENING_CARD_EVENT = {
  event_type: 'secret_room_available',
  title: 'Разбор дня открыт',
  body: 'Последний приём пищи подтверждён. Посмотрим, как прошёл день?',
};

const list = z.object({ user_id: text, ymd, list_scope: listScopeSchema });

const readDay = route(
  'GET /nutrition/log/day',
  { query: { user_id: text, ymd, list_scope: listScopeSchema.optional() } },
  ({ member, query }) => dayLogRecord(member, query.ymd, query.list_scope),
);

const readWeek = route(
  'GET /nutrition/log/week',
  { query: { user_id: text, ymds: repeated(ymd), list_scope: listScopeSchema.optional() } },
  ({ member, query }) => {
    const days = query.ymds.map((day) => ({ ymd: day, log: dayLogRecord(member, day, query.list_scope) }));
    return { user_id: member.userId, logs: Object.fromEntries(days.map((day) => [day.ymd, day.log])), days };
  },
);

const addItem = route(
  'POST /nutrition/log/item',
  { body: list.extend({ meal_slot: slotSchema, ...portionSchema.shape }) },
  ({ member, body }) => {
    const { user_id: _owner, ymd: day, ...sent } = body;
    const item = newLogItem(member, sent);
    dayLogOf(member, day).items.push(item);
    // Some screens send no second confirmation for food added to a planned meal that is already eaten.
    if (sent.list_scope === 'plan_day' && isMealConfirmed(member, day, sent.meal_slot, 'plan_day')) {
      eatItems(member, day, [item]);
    }
    return { day_log: dayLogRecord(member, day, sent.list_scope) };
  },
);

/** An item that is gone already is no error: the first answer may have been lost. */
const deleteItem = route(
  'DELETE /nutrition/log/item',
  { body: list.extend({ item_id: text }) },
  ({ member, body }) => {
    const log = dayLogOf(member, body.ymd);
    log.items = log.items.filter((item) => item.id !== body.item_id || item.list_scope !== body.list_scope);
    return { day_log: dayLogRecord(member, body.ymd, body.list_scope) };
  },
);

/** The request id is the same for every confirmation of a meal, so the state decides and nothing is replayed. */
const confirm = route(
  'POST /nutrition/log/meal/confirm',
  {
    body: list.extend({
      meal_slot: slotSchema,
      items_snapshot: z.array(snapshotItemSchema).nullish(),
      request_id: text.nullish(),
    }),
  },
  ({ world, member, body }) => {
    const { ymd: day, list_scope: scope, meal_slot: slot } = body;
    const wasTomorrowOpen = nextDayInventoryEvent(member) !== null;
    const { closesDay } = confirmMeal(member, { day, scope, slot }, body.items_snapshot);
    return {
      // The meal editor puts this in place of a log that it read without a list.
      day_log: dayLogRecord(member, day, scope === 'plan_day' ? undefined : scope),
      secret_room_event: closesDay && day === world.clock.today() ? EVENING_CARD_EVENT : null,
      next_day_inventory_event: wasTomorrowOpen ? null : nextDayInventoryEvent(member),
    };
  },
);

/** As if the meal had been confirmed on another phone. A `share` of the planned amounts makes the day drift. */
const confirmElsewhere = openRoute(
  'POST /__control/confirm-meal',
  {
    body: z.strictObject({
      email: text,
      meal_slot: slotSchema,
      ymd: ymd.optional(),
      share: z.number().positive().optional(),
    }),
  },
  ({ world, body }) => {
    const day = body.ymd ?? world.clock.today();
    eatPlannedMeal(memberByEmail(world, body.email), day, body.meal_slot, body.share);
    return DONE;
  },
);

export const foodLogArea: Area = {
  routes: [readDay, readWeek, addItem, deleteItem, confirm],
  controls: [confirmElsewhere],
  describe: (member) => ({
    log: Object.fromEntries([...dayLogsOf(member)].map(([day, log]) => [day, log.items])),
  }),
};
