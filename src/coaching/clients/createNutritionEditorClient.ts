/*
 * Reads a member's food diary, searches the catalogue for foods to add, and sends the commands
 * that change the diary. The revision that came with a day goes back as the base of the next
 * command, and the receipt brings the new one. Replies as a whole are checked strictly, whereas
 * single diary items are read leniently and single foods are filtered.
 */
import type { NutritionFood } from '@/lib/nutrition/libraryFood';
import type { Macros } from '@/lib/nutrition/per100';
import { isRawOrDryFood } from '@/lib/nutrition/readyFoods';
import { isFigure, type JsonRecord, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { type CoachingSend, SAVE_NOT_CONFIRMED, soundReply, withQuery } from './coachingSend';
import { type KnownMacros, readKnownMacros } from './records/figures';

/**
 * Both the type and the reader of items are drawn from this list, so a meal added here is known to
 * both.
 */
const DIARY_MEALS = ['breakfast', 'lunch', 'dinner', 'snack'] as const;

export type DiaryMeal = (typeof DIARY_MEALS)[number];

export interface FoodDiaryItem {
  id: string;
  meal: DiaryMeal;
  name: string;
  grams: number | null;
  macros: KnownMacros;
  /** Eaten rather than planned. */
  confirmed: boolean;
  /** "ration_builder" for what the member may remove and confirm. */
  scope: string;
}

export interface FoodDiaryDay {
  day: string;
  /** A text, unlike all other revisions of coaching. */
  revision: string;
  can_edit: boolean;
  items: FoodDiaryItem[];
}

/** With what the search found besides. */
export type CatalogFood = NutritionFood & { id: string; name: string; per100: Macros };

/**
 * `action` decides which other fields go along. An added food is either a catalogue entry given by
 * its id or one described on the spot, with a name and its own figures; both need the grams.
 */
export type FoodDiaryCommand = {
  request_id: string;
  day: string;
  /**
   * The `revision` of the day as it was read, passed on as text and not to be calculated with.
   */
  base_revision: string;
  meal: DiaryMeal;
} & (
  | { action: 'add'; grams: number; food_id: string }
  | { action: 'add'; grams: number; name: string; per100_override: Macros }
  | { action: 'remove'; item_id: string }
  | { action: 'confirm' }
);

/**
 * Separate from the workspace receipt, whose revision is a number.
 */
interface FoodDiaryReceipt {
  revision: string;
  replayed: boolean;
}

/** The food diary of a coached member. */
export function createNutritionEditorClient(send: CoachingSend) {
  return {
    async day(day: string): Promise<FoodDiaryDay> {
      // The day must match the one asked for, or another date's items would appear under this one.
      // `can_edit` must be a real boolean, so that a missing value isn't taken for a refusal.
      const { revision, can_edit, items } = soundReply(
        await send(withQuery('nutrition/day', { day })),
        (reply) =>
          reply.day === day &&
          Array.isArray(reply.items) &&
          typeof reply.revision === 'string' &&
          typeof reply.can_edit === 'boolean',
        'Дневник недоступен.',
      );
      return {
        day,
        revision: String(revision),
        can_edit: can_edit === true,
        items: readRecords(items).map(readDiaryItem),
      };
    },

    /** Foods ready to eat. */
    async search(q: string): Promise<CatalogFood[]> {
      const { items } = soundReply(
        await send(withQuery('nutrition/foods', { q })),
        (reply) => Array.isArray(reply.items),
        'Каталог недоступен.',
      );
      // The order matters: the first filter guarantees a text name and narrows the type, which the
      // second relies on. Foods that fail are dropped without an error, so a sound reply may still
      // give an empty list. What passes is kept whole, with any further fields it has.
      return readRecords(items)
        .filter(isCatalogFood)
        .filter((food) => !isRawOrDryFood(food));
    },

    async save(command: FoodDiaryCommand, owner: string): Promise<FoodDiaryReceipt> {
      // The owner goes along as the expected user, so the command can't go out under another
      // member's account.
      const { revision, replayed } = soundReply(
        await send('nutrition/command', command, owner),
        (reply) => typeof reply.revision === 'string' && typeof reply.replayed === 'boolean',
        SAVE_NOT_CONFIRMED,
      );
      return { revision: String(revision), replayed: replayed === true };
    },
  };
}

/**
 * A flawed field doesn't cost the item: an unknown meal such as "brunch" is filed under "snack",
 * and `confirmed` needs a literal true, so 1 reads as planned.
 */
const readDiaryItem = (item: JsonRecord): FoodDiaryItem => ({
  id: readText(item.id),
  meal: DIARY_MEALS.find((meal) => meal === item.meal) ?? 'snack',
  name: readText(item.name),
  grams: readLenientNumber(item.grams),
  macros: readKnownMacros(item.macros),
  confirmed: item.confirmed === true,
  scope: readText(item.scope),
});

/**
 * All four figures are needed. Text isn't a figure, so `kcal: '100'` rules a food out.
 */
function isCatalogFood(food: JsonRecord): food is CatalogFood {
  const { kcal, protein, fat, carbs } = readRecord(food.per100);
  return (
    typeof food.id === 'string' &&
    typeof food.name === 'string' &&
    [kcal, protein, fat, carbs].every(isFigure)
  );
}
