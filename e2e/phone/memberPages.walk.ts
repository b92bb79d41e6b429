import { test } from './support/walk';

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
