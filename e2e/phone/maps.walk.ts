/*
 * Plays the web view of a pickup map by sending its native events by hand. Two messages differ
 * only in sender and point, and the address at the end tells which of them was obeyed.
 */
import { SERVICE_PLACEHOLDER } from '../../scripts/exportApp';
import { test } from './support/walk';

test("a tap on the map's page reaches the app, and one from another page doesn't", async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open(
    '/supply/pickup-points?returnProgramId=protein_module&returnItemId=whey_flavored_protein&city=Ростов',
  );
  await phone.sees(/на Лесной/);
  await phone.send('RNCWebView', 'topLoadingStart', {});
  await phone.send('RNCWebView', 'topLoadingFinish', {});
  // Android names the sender by its origin.
  const say = (url: string, pickupPointId: string) =>
    phone.send('RNCWebView', 'topMessage', {
      url,
      data: JSON.stringify({ type: 'select', generation: 1, pickupPointId }),
    });
  await say(SERVICE_PLACEHOLDER, 'fp-4001');
  // The stranger speaks last, so a message of its that counted would replace the point chosen just
  // before.
  await say('https://stranger.example', 'fp-4002');
  await phone.tap(/^Выбрать этот ПВЗ$/);
  await phone.sees(/· ул\. Лесная, д\. \d+$/);
});
