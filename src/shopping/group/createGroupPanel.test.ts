import { getKnownFamily, onFamilyChanged } from '@/lib/family/knownFamily';
import { copied } from '@/platform/clipboard.memory';
import { network } from '@/platform/http.memory';
import {
  answerAlert,
  openShopping,
  type OpenShopping,
  pass,
  startShopping,
  visitShopping,
} from '../shopping.fixture';
import { groupSummary, inviteCodeOf, memberRows } from './groupSummary';

const CODE = 'FAM-7K2M9Q';
const OFFLINE = 'Нет связи с сервером. Проверь подключение к интернету.';

/** Long enough for a failed read to be tried again. */
const done = (action: unknown) => Promise.all([action, pass(2000)]);
const rowOf = ({ list }: Pick<OpenShopping, 'list'>) => Object.values(groupSummary(list.get())).join(' | ');

test('a member founds a group, copies and renews its code, and deletes it after a question', async () => {
  const shopping = await openShopping();
  const { group, list, service } = shopping;
  expect(rowOf(shopping)).toBe('личная закупка | нет группы');

  await done([group.create(), group.create()]);
  expect(service.requests('POST /family/groups')).toHaveLength(1);
  expect(rowOf(shopping)).toBe('код главы создан | код главы');

  await group.copyCode();
  expect([copied.text, group.get().message]).toEqual([expect.stringMatching(/^FAM-/), 'Код скопирован.']);
  await done(group.renewCode());
  expect(inviteCodeOf(list.get().family)).toMatch(/^FAM-/);
  expect(inviteCodeOf(list.get().family)).not.toBe(copied.text);

  group.confirmHeadCodeDeletion();
  await answerAlert('Отмена');
  expect(service.requests('POST /family/leave')).toEqual([]);
  group.confirmHeadCodeDeletion();
  await answerAlert('Удалить код');
  expect(rowOf(shopping)).toBe('личная закупка | нет группы');
});

test('a member checks a code, joins and leaves; the list follows, and the other screens are told', async () => {
  const shopping = await openShopping();
  const { group, list } = shopping;
  const told = jest.fn();
  const stop = onFamilyChanged(told);

  group.setCode(` ${CODE} `);
  await done(group.checkCode());
  expect(group.get().preview).toEqual({ activeCount: 2 });
  await done(group.join());
  expect(group.get()).toMatchObject({ code: '', preview: null, busy: null, message: '' });
  expect(rowOf(shopping)).toBe('3 участн. · участник | мой рацион');
  expect(list.get().list?.family_id).toBe('fam_1');
  expect(await getKnownFamily('usr_solo')).toMatchObject({ has_family: true });
  expect(told).toHaveBeenCalledTimes(1);

  await done(group.leave());
  expect(rowOf(shopping)).toBe('личная закупка | нет группы');
  expect(await getKnownFamily('usr_solo')).toEqual({ has_family: false });
  expect(told).toHaveBeenCalledTimes(2);
  stop();
});

test('the head who removes the last member gets the personal list', async () => {
  const shopping = await openShopping('family');
  expect(rowOf(shopping)).toBe('2 участн. · вы глава | общая');
  const [head, partner] = memberRows(shopping.list.get());
  expect([head?.isRemovable, partner?.isRemovable]).toEqual([false, true]);

  await done(shopping.group.removeMember(partner?.id ?? ''));

  expect(rowOf(shopping)).toBe('код главы создан | код главы');
  expect(shopping.list.get()).toMatchObject({ mode: 'mine', list: { user_id: 'usr_family' } });
});

test('members go by the first name they have, else by their role, and only active ones count', async () => {
  const service = await startShopping('family2');
  service.tamper<{ family: { members: object[] } }>('GET /family/me', ({ family }) => {
    family.members = [
      { id: 'a', user_id: 'usr_family', status: 'active', display_name: ' ', profile: { name: ' Анна ' } },
      { id: 'b', user_id: 'usr_gone', status: 'removed', name: 'Борис' },
      { member_id: 'c', user_id: 'usr_family2', status: 'active', email: 'c@velmolab.example' },
      { status: 'active' },
    ];
  });
  expect(memberRows((await visitShopping()).list.get())).toEqual([
    { id: 'a', name: 'Анна', role: 'Глава группы', isRemovable: false },
    { id: 'c', name: 'c@velmolab.example', role: 'Вы', isRemovable: false },
    { id: '', name: 'Участник', role: 'Участник', isRemovable: false },
  ]);
});

test('what lacks a code or a member sends nothing and says so', async () => {
  const { group, service } = await openShopping();
  group.setCode('  ');
  const messages = [];
  for (const act of [group.checkCode, group.copyCode, group.join, () => group.removeMember('')]) {
    await done(act());
    messages.push(group.get().message);
  }
  expect(messages).toEqual([
    'Введи код группы.',
    'Код группы пока недоступен.',
    'Введи код группы.',
    'Не удалось определить участника.',
  ]);
  expect(service.attempts('POST /family')).toEqual([]);
});

test('a found group belongs to its code: typing takes it away, also while the check is under way', async () => {
  const { group, service } = await openShopping();
  group.setCode(CODE);
  await done(group.checkCode());
  group.setCode('FAM-');
  expect(group.get().preview).toBeNull();

  const check = service.hold('POST /family/invite/preview');
  group.setCode(CODE);
  void group.checkCode();
  await pass();
  group.setCode('FAM-OTHER');
  await done(check.release());
  expect(group.get()).toMatchObject({ preview: null, busy: null });
});

test.each<[string, (shopping: OpenShopping) => unknown, string]>([
  ['an unknown code', ({ group }) => group.setCode('FAM-NONE'), 'Такого кода нет. Уточни его у главы семьи.'],
  [
    'a bare failure',
    ({ service }) => service.fault('POST /family/join', { status: 500, body: '' }),
    'Не удалось войти в группу.',
  ],
  ['no connection', () => (network.online = false), OFFLINE],
])('%s is told in words, and the code and the list stay', async (_name, spoil, message) => {
  const shopping = await openShopping();
  const { group, list } = shopping;
  const shown = list.get().list;
  group.setCode(CODE);
  spoil(shopping);

  await done(group.join());

  expect(group.get()).toMatchObject({ message, busy: null, code: expect.stringMatching(/^FAM-/) });
  expect(list.get().list).toBe(shown);
});

test('a group that was founded although the answer was lost is shown', async () => {
  const shopping = await openShopping();
  shopping.service.fault('POST /family/groups', { lose: 'answer' });
  await done(shopping.group.create());
  expect(rowOf(shopping)).toBe('код главы создан | код главы');
});

test('a leave whose reload fails is not called a failed leave, and the phone forgets the family', async () => {
  const { group, service } = await openShopping('family2');
  service.fault('GET /family/me', { status: 500, body: '' });
  await done(group.leave());
  expect(group.get().message).toBe('Не удалось загрузить семейную группу.');
  expect(await getKnownFamily('usr_family2')).toBeNull();
});

test('offline, a member of a group is not told that they have none, and can load it later', async () => {
  (await openShopping('family')).close();
  network.online = false;
  const shopping = await visitShopping();
  await done(shopping.group.load());
  expect([rowOf(shopping), shopping.group.get().message]).toEqual(['закупка группы | общая', OFFLINE]);

  network.online = true;
  await done(shopping.group.load());
  expect(rowOf(shopping)).toBe('2 участн. · вы глава | общая');
});
