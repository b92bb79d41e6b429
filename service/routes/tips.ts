/*
 * Chooses one tip for the day from the figures that the app sends with its request, and accepts
 * clicks on tips. The stored member matters only for the diet, which decides whether a protein tip
 * may lead to a supply. The checks run from the most pressing state of the day to the plain good
 * one, and the first that fits ends the choice.
 */
import { z } from 'zod';
import { text, ymd } from '../frame/fields';
import { route, type Area } from '../frame/route';
import { dietOf } from '../world/family/familyMeal';
import type { Member } from '../world/member';
import { macrosSchema } from '../world/ownFoods';

const HIGH_SUGAR_G = 50;
const PROTEIN_GAP_G = 30;
const LATE_SHARE_OF_DAY = 0.6;

const request = z.strictObject({ request_id: text, ymd, surface: z.literal('ration_builder') });
const flag = z.boolean();

/**
 * Strict at each level: a key that is not listed here makes the whole request invalid. Nutrients
 * that may be unknown are sent as null, not left out.
 */
const contextSchema = z.strictObject({
  goal: z.string(),
  strategy: z.string(),
  totals: macrosSchema,
  targets: macrosSchema,
  remaining: macrosSchema,
  over: macrosSchema,
  active_meal_slot: z.enum(['breakfast', 'lunch', 'dinner', 'snack']),
  tip_placement: z.literal('manual_ration_meal_tab'),
  first_tip_of_day_candidate: flag,
  active_quotas: z.strictObject({
    protein_active: flag,
    carb_active: flag,
    mass_active: flag,
    creatine_active: flag,
  }),
  items: z.array(
    z.strictObject({
      ...macrosSchema.shape,
      id: z.string().nullable(),
      food_id: z.string().nullable(),
      name: z.string(),
      grams: z.number(),
      meal_slot: z.string().nullable(),
      fiber_g: z.number().nullable(),
      sugar_g: z.number().nullable(),
    }),
  ),
});

/**
 * Without a cta of its own, a tip gets the button that opens the food log. That button carries an
 * action, while one passed in carries a route.
 */
function tip(id: string, tone: string, title: string, words: string, cta?: { label: string; route: string }) {
  return {
    tip_id: id,
    tone,
    title,
    text: words,
    cta: cta ?? { label: 'Записать еду', action: 'open_food_log' },
  };
}

function tipFor(member: Member, { items, totals, targets, remaining, over }: z.output<typeof contextSchema>) {
  if (items.length === 0) {
    return tip(
      'empty_day',
      'info',
      'Начни с первого приёма',
      'Запиши еду и подтверди приём: он войдёт в итог дня.',
    );
  }
  // The app's own hint says what to leave out.
  if (over.kcal > 0) return null;

  // Unknown sugar counts as zero. Rounding comes before the comparison, so 50.4 g gives no warning
  // and 50.5 g becomes 51 and does.
  const sugar = Math.round(items.reduce((sum, item) => sum + (item.sugar_g ?? 0), 0));
  if (sugar > HIGH_SUGAR_G) {
    return tip(
      'sugar',
      'warning',
      'Сахара уже много',
      `За день набралось ${sugar} г. Дальше лучше без сладкого.`,
    );
  }
  // Both conditions are needed: with a target of 2000 kcal, more than 1200 must be eaten and at
  // least 30 g of protein still be open. Early in the day a large gap is normal.
  if (totals.kcal > LATE_SHARE_OF_DAY * targets.kcal && remaining.protein >= PROTEIN_GAP_G) {
    const gap = `Осталось ${Math.round(remaining.protein)} г белка.`;
    const supply = { label: 'Открыть белковый модуль', route: '/supply/protein_module' };
    // When dairy is among the ingredients of the member's diet entry, the tip speaks of food only
    // and keeps the default button.
    return dietOf(member).ingredients.includes('dairy')
      ? tip('protein_food', 'info', 'Белок отстаёт', `${gap} Построй следующий приём вокруг него.`)
      : tip(
          'protein_module',
          'soft_sale',
          'Белок отстаёт',
          `${gap} Добери его едой или порцией протеина.`,
          supply,
        );
  }
  return tip('on_track', 'success', 'День идёт по плану', `В запасе ещё ${Math.round(remaining.kcal)} ккал.`);
}

/**
 * The tip may be null, which is a regular answer and not an error.
 */
const nextTip = route(
  'POST /nutrition/tips/next',
  { body: request.extend({ context: contextSchema }) },
  ({ member, body }) => ({ tip: tipFor(member, body.context) }),
);

const takeEvent = route(
  'POST /nutrition/tips/events',
  {
    body: request.extend({
      tip_id: text,
      event: z.literal('clicked'),
      metadata_json: z.strictObject({ source: z.literal('ration_builder') }),
    }),
  },
  () => ({ ok: true }),
);

export const tipsArea: Area = { routes: [nextTip, takeEvent] };
