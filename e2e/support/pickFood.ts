import { expect, type Page } from '@playwright/test';

/** Taps the first food that a search has found. One of several kinds stands in a group, which has to be opened first. */
export async function pickFirstFood(page: Page) {
  const found = page.getByLabel('Найденные продукты');
  const groups = found.getByRole('button');
  const foods = found.getByRole('radio');
  await expect(groups.or(foods).first()).toBeVisible();
  if ((await foods.count()) === 0) await groups.first().tap();
  await foods.first().tap();
}
