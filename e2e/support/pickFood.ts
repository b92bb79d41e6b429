import { expect, type Page } from '@playwright/test';

/** Taps the first food that a search has found. One of several kinds stands in a group, which has to be opened first. */
export async function pickFirstFood(page: Page) {
  const found = page.getByLabel('Найденные продукты');
  const foods = found.getByRole('radio');
  const first = found.getByRole('button').or(foods).first();
  await expect(first).toBeVisible();
  if ((await first.getAttribute('aria-expanded')) !== null) await first.tap();
  await foods.first().tap();
}
