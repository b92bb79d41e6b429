/*
 * Opens a ration builder for tests and adds shorthands that go through its own actions, as a
 * screen would. `openBuilder` opens the store and awaits the first load, so rows can be read as
 * soon as it returns. `loggedBy` reads the test service instead of the builder, which lets a test
 * compare the two.
 */
import { signIn } from '@testing/signIn';
import type { TestService } from '@testing/startService';
import { loggedItems } from '@service/world/foodLog';
import { localToday } from '@/lib/localDay';
import type { RationOpening } from './createRationBuilder';

/**
 * Text, as it would be typed. 170 g of such food make 255 kcal, 17 g of protein, 8.5 g of fat and
 * 25.5 g of carbs.
 */
const PER_100 = { kcal: '150', protein: '10', fat: '5', carbs: '15' };

/** Takes the app's modules anew at each call, so that it also serves after `restartApp()`. */
export async function openBuilder(opening: RationOpening = {}) {
  const { createRationBuilder } = await import('./createRationBuilder');
  const builder = createRationBuilder(opening);
  const close = builder.open();
  const { actions, get } = builder;
  await actions.load();

  function fill(name: string, amount: string, per100 = PER_100) {
    // Comes first, since it resets the form; mode and fields set earlier would be lost.
    actions.openAdd(get().meal.slot);
    actions.setAddMode('manual');
    for (const [field, text] of Object.entries({ name, amount, ...per100 }))
      actions.setField(field as 'name', text);
  }

  return {
    ...builder,
    ...actions,
    close,
    fill,
    add(name: string, amount: string) {
      fill(name, amount);
      return actions.submitFood();
    },
    plus: (index: number) => actions.changeItemAmount(get().meal.items[index]!, 1),
    rows: () => get().meal.items.map(({ name, grams }) => `${name} ${grams}`),
    error: () => get().error?.text,
  };
}

/**
 * Signs the member in and returns an opening to pass to `openBuilder`; it opens nothing itself.
 */
export async function coachedAs(service: TestService, who: string) {
  const { user_id: owner } = await signIn(service, who);
  return { openSlot: 'lunch', coached: { owner, day: localToday(), message: '', active: true } };
}

/** What the service holds for today, in a steady order. */
export const loggedBy = (service: TestService, who = 'solo') =>
  loggedItems(service.member(who), localToday())
    .map(({ name, grams, confirmed }) => `${name} ${grams}${confirmed ? ' съедено' : ''}`)
    .sort();
