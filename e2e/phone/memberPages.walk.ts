/*
 * Both walks sign in as the same trainer. The first opens page after page and waits for a text on
 * each; the second opens the app from a notification, once addressed to the member signed in and
 * once to somebody else.
 */
import { expect, test } from './support/walk';

test('a member looks at parcels, papers, bonuses and help', async ({ phone }) => {
  await phone.signInAs('trainer');
  for (const [route, text] of [
    ['/more', /доступно/],
    ['/more/connections', /Событий: 11/],
    ['/more/history', /Банковское подтверждение платежа/],
    ['/more/documents', /Пайщик № 103/],
    ['/more/quotas', /Креатин-экв: 42/],
    ['/more/benefits', /450 бонусов/],
    ['/more/support', /support@velmolab\.example/],
    ['/more/instructions', /Что такое Velmo/],
    ['/more/delivery', /Boxberry/],
  ] as const) {
    phone.open(route);
    await phone.sees(text);
  }
});

test('a notification about a parcel opens the parcels, for its owner only', async ({ phone }) => {
  const about = (user_id: string) => ({
    event_type: 'shipment_delivered',
    source: 'velmo_backend',
    target_type: 'shipment',
    payload: { user_id, shipment_id: 's1' },
  });
  await phone.signInAs('trainer');
  phone.open(undefined, about('usr_trainer'));
  await phone.sees(/^Boxberry$/);
  phone.open(undefined, about('usr_ward'));
  await phone.sees(/^Сегодня$/);
  // A page that opens late would slip past a check made at once, so the app has to come to rest
  // before the text can be called absent.
  await phone.settle();
  expect(phone.texts()).not.toContain('Boxberry');
});
