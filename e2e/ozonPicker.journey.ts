/*
 * Two browser journeys choose a pickup point: one works from the list while the map assets fail,
 * the other drags the map and taps a marker. Shared helpers find controls by role and visible
 * name, so the Russian labels are part of what is checked. Each test prepares a fault or a held
 * request on the service before the page action that has to meet it, and then compares the page
 * with what the service received or stored.
 */
import type { Page } from '@playwright/test';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const ITEM = '/supply/protein_module/item/whey_flavored_protein?flavorMode=flavored&selectedTierId=m';
const NEARBY = 'POST /supply/delivery/ozon/nearby-points';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const point = (page: Page, name: RegExp) => page.getByRole('radio', { name });
const city = (page: Page) => page.getByRole('textbox', { name: 'Город' });
/**
 * The markers live in a document of their own, where the page's role queries don't reach, so they
 * are looked up through the frame.
 */
const map = (page: Page) => page.frameLocator('iframe');

/** A finger on the bare land of the map, from its left towards its middle. */
async function dragMap(page: Page) {
  // An invisible frame has no box, and the zeros would start the drag at (30, -60), off the page.
  // Wait for something inside the map before calling this.
  const { x, y, height } = (await page.locator('iframe').boundingBox()) ?? { x: 0, y: 0, height: 0 };
  const from = { x: x + 30, y: y + height - 60 };
  await page.mouse.move(from.x, from.y);
  await page.mouse.down();
  // The land follows the finger to the right, so the centre of the map moves west and its
  // longitude falls.
  await page.mouse.move(from.x + 160, from.y, { steps: 8 });
  await page.mouse.up();
}

test('of two towns of one name the member picks one, and orders to a point of its list without any map', async ({
  app,
  page,
  service,
}) => {
  // Set before the page opens and for 99 requests, so that no repeated request brings the map back
  // during the test.
  service.fault('GET /supply/map-assets', { status: 503, times: 99 });
  await app.signInAs('solo');
  await app.open(ITEM);
  await button(page, 'Изменить ПВЗ Ozon').tap();
  await expect(page.getByText('Список ПВЗ доступен ниже.')).toBeVisible();
  await city(page).fill('Пушкино');
  // The name alone fits two towns, so Enter must ask for a choice and not take one of them.
  await city(page).press('Enter');
  await expect(page.getByText('Выберите нужный из подсказок.')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, /^Пушкино Саратовская область/)] });

  await button(page, /^Пушкино Саратовская область/).tap();
  await expect(page.getByText('Найдено на странице: 3')).toBeVisible();
  // Enter on a town that is already chosen must not bring the question back: its points can still
  // be tapped and there are still 3.
  await city(page).press('Enter');
  await point(page, /Пушкино, ул. Лесная/).tap();
  await expect(page.getByText('Найдено на странице: 3')).toBeVisible();
  await checkScreen(page, { inSight: [button(page, 'Выбрать этот ПВЗ')] });

  // The fault is used up by the first save, so the same button works the second time, without the
  // point being picked again.
  service.fault('POST /supply/profile/pickup-points', { status: 503 });
  await button(page, 'Выбрать этот ПВЗ').tap();
  await expect(page.getByText('Не удалось сохранить выбранный ПВЗ Ozon')).toBeVisible();
  await button(page, 'Понятно').tap();
  await button(page, 'Выбрать этот ПВЗ').tap();

  await expect(page.getByRole('radio', { name: 'Применить доставку Ozon к оплате' })).toBeChecked();
  await expect(page.getByText(/· ул. Лесная, д. \d+$/)).toBeVisible();
  const { items } = (await service.call('solo', 'GET /supply/profile/pickup-points?user_id=usr_solo&t=1'))
    .body;
  // Only the region tells the two towns apart; the name on the page would look the same for the
  // wrong one.
  expect(items).toContainEqual(
    expect.objectContaining({ carrier_code: 'ozon', region: 'Саратовская область', is_default: true }),
  );
});

test('of a map that is moved twice only the last area counts, and a tapped marker is the selected point', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/supply/ozon-pickup-points');
  await expect(map(page).getByRole('button', { name: 'Выбрать ПВЗ Ozon' }).first()).toBeVisible();
  // Held from here on, the answer for the first drag is still missing when the second drag is
  // made.
  const slow = service.hold(NEARBY);
  await dragMap(page);
  // Without this wait both drags could end up in one request, and there would be no older answer
  // to ignore.
  await slow.arrived;
  await dragMap(page);
  // More than two means the opening, the first drag and the second drag have each sent a request.
  await expect.poll(() => service.requests(NEARBY).length).toBeGreaterThan(2);
  slow.release();

  const areas = service.requests(NEARBY).map(({ body }) => body as { lng: number });
  expect(areas.at(-1)?.lng).toBeLessThan(areas[1]?.lng ?? 0);
  // The same area is asked for again directly, to learn which point the page should list for it.
  const { items } = (await service.call(null, NEARBY, areas.at(-1))).body;
  const nearest = point(page, new RegExp(`${items[0].address}.* км`)).first();
  await expect(nearest).toBeVisible();

  const marker = map(page).getByRole('button', { name: 'Выбрать ПВЗ Ozon' }).first();
  // Its neighbours may lie over it.
  await marker.dispatchEvent('click');
  await expect(marker).toHaveAttribute('aria-pressed', 'true');
  await expect(page.getByText('Выбранный ПВЗ', { exact: true })).toBeInViewport();
  await expect(page.getByRole('radio', { checked: true, name: /км/ })).toBeVisible();
  await expect(button(page, 'Выбрать этот ПВЗ')).toBeInViewport();
});
