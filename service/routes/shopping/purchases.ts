/*
 * Ticks and unticks shopping list rows, singly or many at once, for a member or a family. All four
 * routes run inside once, resolve a shelf, whose checks come before any row is touched, and pass
 * their rows to the same marking step. Single marks echo the row they changed; batches answer only
 * that they are done.
 */
import { z } from 'zod';
import { DONE } from '../../frame/controls';
import { text } from '../../frame/fields';
import { once } from '../../frame/once';
import { route, type Area } from '../../frame/route';
import { neededGrams } from '../../world/shopping/shoppingWeek';
import { weekWrite } from '../weekFields';
import { familyShelf, personalShelf, type Shelf } from './shelves';

/**
 * Planned grams may be unknown (null) but not zero, so a tick never records an explicit purchase
 * of nothing.
 */
const row = z.object({
  item_key: text.max(120),
  food_id: text.nullable(),
  planned_grams: z.number().positive().nullable(),
});
const personalMark = z.object({ ...weekWrite, user_id: text, is_purchased: z.boolean() });
const familyMark = z.object({ ...weekWrite, expected_family_id: text, is_purchased: z.boolean() });

/** A key without a row is marked all the same: the row may have left the list while the mark waited. */
function mark({ stock, sources }: Shelf, rows: z.output<typeof row>[], isPurchased: boolean) {
  for (const { item_key: key, planned_grams: grams } of rows) {
    // Grams sent by the client win. Only a null makes the week's need be worked out, and with it
    // the sources, so a batch with all its grams filled in never asks for the menu.
    if (isPurchased) stock.tick(key, grams ?? neededGrams(sources(), key));
    else stock.set(key, 0);
  }
  return DONE;
}

const markPersonal = route(
  'PUT /nutrition/shopping-list/week/item',
  { body: personalMark.extend(row.shape) },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      const { user_id, week_key, item_key, is_purchased } = body;
      // The body has all the fields of a row, so it serves as a batch of one.
      mark(personalShelf(member, body), [body], is_purchased);
      return { ok: true, user_id, week_key, item_key, is_purchased };
    }),
);

const markFamily = route(
  'PUT /family/nutrition/shopping-list/week/item',
  { body: familyMark.extend(row.shape) },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      const { expected_family_id: family_id, week_key, item_key, is_purchased } = body;
      // The body also carries expected_family_id, which the shelf uses to find the family.
      mark(familyShelf(member, body), [body], is_purchased);
      return { ok: true, family_id, week_key, item_key, is_purchased };
    }),
);

const markManyPersonal = route(
  'PUT /nutrition/shopping-list/week/items',
  { body: personalMark.extend({ items: z.array(row) }) },
  ({ member, body }) =>
    once(member, body.request_id, body, () =>
      mark(personalShelf(member, body), body.items, body.is_purchased),
    ),
);

/**
 * One is_purchased holds for the whole batch. An empty list of items still goes through the
 * shelf's checks and then marks nothing.
 */
const markManyFamily = route(
  'PUT /family/nutrition/shopping-list/week/items',
  { body: familyMark.extend({ items: z.array(row) }) },
  ({ member, body }) =>
    once(member, body.request_id, body, () => mark(familyShelf(member, body), body.items, body.is_purchased)),
);

export const purchasesArea: Area = { routes: [markPersonal, markFamily, markManyPersonal, markManyFamily] };
