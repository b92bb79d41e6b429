import { type BankDetails, emptyBank, validBank } from './bankDetails';
import { createFinanceClient } from './createFinanceClient';
import { createScheduleClient, type ScheduleCommand } from './createScheduleClient';
import { createTrainerReviewClient } from './createTrainerReviewClient';
import { validateProgramTerms, visibleProgramTermsIntro } from './programTerms';
import { parseRub, rub } from './roubles';
import { scheduleMinute, scheduleTime } from './scheduleFormats';

const DAY = '2026-03-02';

function clientsAnswered(reply: unknown) {
  const send = jest.fn(async (_path: string, _body?: object, _expectedUser?: string) => reply);
  return {
    send,
    finance: createFinanceClient(send),
    reviews: createTrainerReviewClient(send),
    schedule: createScheduleClient(send),
    terms: { validate: async () => validateProgramTerms('anna', await send('')) },
  };
}

type Clients = ReturnType<typeof clientsAnswered>;

const command = {} as never;
const bank: BankDetails = {
  ...emptyBank,
  recipient_name: ' Лев ',
  bank_name: 'Банк',
  account_number: '4'.repeat(20),
  bik: '0'.repeat(9),
  correspondent_account: '3'.repeat(20),
  bank_inn: '7'.repeat(10),
};
const account = {
  exists: false,
  revision: 0,
  available_minor: 0,
  balance_minor: 0,
  reserved_minor: 0,
  returned_minor: 0,
  return_blocked: false,
};
const current = {
  amount_minor: 0,
  threshold_minor: 1,
  can_submit: false,
  preview_sha256: 'a'.repeat(64),
  report: {},
};
const terms = {
  user_id: 'anna',
  document: { version: '1', sha256: 'x', documents: [] },
  published: true,
  accepted: false,
  can_accept: true,
  required: true,
};

/** A request, a reply that is accepted, and what makes it unsound. */
const CHECKS: [string, (clients: Clients) => Promise<unknown>, object, object[], string][] = [
  [
    'schedule day',
    ({ schedule }) => schedule.day('anna', DAY),
    { day: DAY, items: [], free: [], hours: {} },
    [{ day: '2026-03-03' }, { free: undefined }, { hours: null }],
    'Неверный ответ расписания.',
  ],
  [
    'share',
    ({ finance }) => finance.share(),
    { account, returns: { items: [] } },
    [{ returns: {} }, { account: { ...account, balance_minor: 0.5 } }],
    'Не удалось проверить баланс.',
  ],
  [
    'bank',
    ({ finance }) => finance.bank(),
    { revision: 0, bank_details: null },
    [{ bank_details: undefined }, { bank_details: emptyBank }],
    'Не удалось прочитать реквизиты.',
  ],
  [
    'research',
    ({ finance }) => finance.research(),
    { current, history: [] },
    [
      { current: { ...current, threshold_minor: 0 } },
      { current: { ...current, preview_sha256: 'A'.repeat(64) } },
      { history: null },
    ],
    'Не удалось проверить исследовательский пакет.',
  ],
  [
    'return',
    ({ finance }) => finance.requestReturn(command, 'anna'),
    { revision: 1, return_id: 'r' },
    [{ return_id: 1 }, { revision: null }],
    'Заявка не подтверждена.',
  ],
  [
    'rating',
    ({ reviews }) => reviews.list('anna', 't1'),
    { items: [], count: 0, average: null },
    [{ average: 0 }, { average: 5.5 }, { count: -1 }],
    'Не удалось прочитать рейтинг.',
  ],
  [
    'own review',
    ({ reviews }) => reviews.mine('anna', 't1'),
    { can_publish: true, review: null },
    [{ can_publish: 1 }],
    'Не удалось прочитать отзыв.',
  ],
  [
    'review save',
    ({ reviews }) => reviews.save('anna', command),
    { revision: 1, replayed: false },
    [{ revision: 0 }, { revision: '1' }, { replayed: null }],
    'Проверьте результат публикации.',
  ],
  [
    'programme terms',
    (clients) => clients.terms.validate(),
    terms,
    [{ user_id: 'boris' }, { required: undefined }, { document: { ...terms.document, sha256: '' } }],
    'Не удалось подтвердить редакцию условий для этого аккаунта.',
  ],
];

test.each(CHECKS)('%s: an unsound reply is no success', async (_name, ask, sound, faults, message) => {
  await expect(ask(clientsAnswered(sound))).resolves.toBeDefined();
  for (const reply of [null, ...faults.map((fault) => ({ ...sound, ...fault }))]) {
    await expect(ask(clientsAnswered(reply))).rejects.toEqual(new Error(message));
  }
});

test('the schedule asks and changes for its owner alone', async () => {
  const { send, schedule } = clientsAnswered({});
  await schedule.wards('anna');
  await schedule.history('anna', 'a1');
  await schedule.save('anna', { appointment_id: '' } as ScheduleCommand);
  await schedule.save('anna', { opens: 540 } as ScheduleCommand);
  expect(send.mock.calls).toEqual([
    ['schedule/wards?q=&after=', undefined, 'anna'],
    ['schedule/history?appointment_id=a1', undefined, 'anna'],
    ['schedule/appointments', { appointment_id: '' }, 'anna'],
    ['schedule/hours', { opens: 540 }, 'anna'],
  ]);
});

test.each([
  ['00:00', 0],
  ['10:05', 605],
  ['23:59', 1439],
  ['24:00', 1440],
])('%s is minute %i', (text, minute) => {
  expect(scheduleMinute(text)).toBe(minute);
  expect(scheduleTime(minute)).toBe(text);
});

test.each(['7:05', '24:01', '12:60', '', ' 12:00', '12:00:00'])('"%s" is no time of day', (text) => {
  expect(scheduleMinute(text)).toBeNull();
});

test.each<[string, number | null]>([
  ['100', 10_000],
  ['2,5', 250],
  [' 2.50 ', 250],
  ['1.15', 115],
  ['0,01', 1],
  ['1000000000', 100_000_000_000],
  ['1000000000,01', null],
  ['0,00', null],
  ['1.234', null],
  ['1 000', null],
  ['-5', null],
  ['', null],
  ['1,2,3', null],
  ['5.', null],
])('"%s" roubles are %s kopecks', (text, kopecks) => {
  expect(parseRub(text)).toBe(kopecks);
});

test('roubles are shown with kopecks, in groups that never break', () => {
  expect([0, 5, 1_000_000].map(rub)).toEqual(['0,00\u00a0₽', '0,05\u00a0₽', '10\u00a0000,00\u00a0₽']);
});

test('bank details are whole or refused', () => {
  expect(validBank(bank)).toBe(true);
  const faults = [
    { recipient_name: 'Ян' },
    { recipient_name: 'я'.repeat(201) },
    { bank_name: 'Банк\nЮг' },
    { account_number: '4'.repeat(19) },
    { account_number: `${'4'.repeat(19)} ` },
    { bik: '٠'.repeat(9) },
    { currency: 'USD' },
  ];
  expect(faults.filter((fault) => validBank({ ...bank, ...fault }))).toEqual([]);
});

test("the terms' introduction leaves out what isn't in force", () => {
  const hidden =
    'КБЖУ и тренировки входят в пакет, но не меняют сумму. Применение этой модели требует утверждения документов и подтверждения прав и оценки.';
  expect(visibleProgramTermsIntro(`Условия. ${hidden} `)).toBe('Условия.');
});
