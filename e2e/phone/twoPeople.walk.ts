/*
 * Hands one phone from one member to another, and looks for traces of the first in all that is
 * drawn, sent and stored. For that, each person's texts, ids, address and weight can be told
 * apart. The first leaves with requests still hanging; their answers arrive only once the second
 * is signed in, when a late one could do harm. The second then leaves work hanging too and erases
 * everything, after which the phone may hold nothing of either.
 */
import { MINUTE_MS } from '@/lib/clock';
import { type Lifetime, matchesKey, memberStores, type StoreName } from '@/lib/memberStores';
import { parseJson, readList, readRecord } from '@/lib/read';
import type { Incoming } from '@service/frame/route';
import { emailOf } from '@service/world/accounts';
import type { TestService } from '@testing/startService';
import { exampleOf, ROUTES } from '../support/routes';
import type { View } from './native/views';
import type { Phone } from './support/createPhone';
import { expect, test } from './support/walk';

/** In the evening the day's review can be filled in as well. */
test.use({ now: '2026-03-11T21:00:00+03:00' });

type Person = keyof typeof PEOPLE;
type Entry = [key: string, text: string];

const PEOPLE = {
  solo: {
    /** Nobody else's, and no figure of a food or a price. */
    weightKg: 81.3,
    /** What they do last, so that it is still unanswered when they go, and the stores in which it then waits. */
    async work(phone: Phone) {
      phone.open('/plan/shopping-week');
      await phone.tap(/Овсяные хлопья/);
      phone.follow('/');
      await phone.tap(/^Тренировка.*Открыть$/s);
      await phone.tap(/^Активность.*Открыть$/s);
      await phone.tap(/^Отметить разминку/);
      await phone.tap(/сек .*отдых/);
      await phone.type(/Подход 1, повторения/, '8');
      await phone.tap(/^Сохранить$/);
    },
    waitsIn: ['outbox', 'unsentSets', 'warmupMarks'],
  },
  ward: {
    weightKg: 67.3,
    async work(phone: Phone) {
      phone.open('/coached-ration');
      await phone.tap(/^Добавить продукт$/);
      await phone.type(/Найти продукт/, 'яйцо');
      await phone.tap(/^Яйцо куриное/);
      await phone.tap(/^Яйцо куриное.*варёное/);
      await phone.type(/Штуки/, '2');
      await phone.tap(/^Добавить$/);
    },
    waitsIn: ['personalDiaryCommand'],
  },
  trainer: {
    weightKg: 88.3,
    async work(phone: Phone) {
      phone.open('/more/coaching');
      await phone.tap(/^Открыть профиль: Вероника Лапина/);
      await phone.tap(/^Тренировки$/);
      await phone.tap(/^＋ Добавить тренировку$/);
      await phone.sees(/^Черновик сохраняется/);
      await phone.type(/^Название тренировки$/, 'Ноги');
      await phone.tap(/^＋ Упражнение$/);
      await phone.tap(/^Добавить: Жим ногами/);
      await phone.tap(/^Готово/);
      await phone.tap(/^Сохранить тренировку$/);
    },
    waitsIn: ['coachingCommands', 'workoutDrafts'],
  },
} satisfies Record<string, { weightKg: number; work: (phone: Phone) => Promise<void>; waitsIn: StoreName[] }>;

/**
 * What each end has to empty at once. A sign-out clears the stores of an ended session as well as
 * its own; an expired token clears only the former.
 */
const ENDS: Record<
  'a sign-out' | 'an expired token',
  { empties: Lifetime[]; run: (phone: Phone, service: TestService, who: Person) => Promise<void> }
> = {
  'a sign-out': {
    empties: ['session_end', 'sign_out'],
    async run(phone) {
      phone.follow('/profile');
      await phone.tap(/^Аккаунт и доступ/);
      await phone.tap(/^Выйти$/);
      await phone.tap(/^Понятно$/);
    },
  },
  'an expired token': {
    empties: ['session_end'],
    // Refused tokens change nothing on the phone by themselves, so the app is sent to the
    // background and back to make it notice.
    async run(phone, service, who) {
      service.refuseTokens(who, 'token_expired');
      phone.lookAway();
    },
  },
};

/** Stands behind every text that the service tells that person, and in all that they type. */
const markOf = (who: Person) => `‡${who}`;

function createTest(who: Person) {
  // A weight may be shown with a point or a comma: 81.3 becomes 81[.,]3 and finds both, but not
  // 181.3.
  const weight = String(PEOPLE[who].weightKg).replace('.', '[.,]');
  const mark = new RegExp(`${markOf(who)}|(usr|acc)_${who}\\b|\\b${emailOf(who)}|\\b${weight}\\b`);
  return (thing: unknown) => mark.test(typeof thing === 'string' ? thing : JSON.stringify(thing));
}

function mark(value: unknown, words: string): unknown {
  // Three Cyrillic letters in a row count as words. Ids, dates and short units such as "шт" stay
  // as they are, since the app may need them unchanged.
  if (typeof value === 'string') return /[а-яё]{3}/i.test(value) ? `${value} ${words}` : value;
  if (Array.isArray(value)) return value.map((item) => mark(item, words));
  if (value === null || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, mark(item, words)]));
}

/** Marks every answer with its member's name, and keeps those back whose method is held. */
function markAnswers(service: TestService) {
  // While a method matches held, its answers queue up in waiting. The two are independent: to stop
  // holding lets new answers through, but those already queued hang on until letArrive.
  let held: RegExp | undefined;
  let waiting: (() => void)[] = [];
  const memberBehind = ({ headers }: Incoming) =>
    service.world.sessions.get(headers.authorization?.replace('Bearer ', '') ?? '')?.member;

  for (const method of ['GET', 'POST', 'PUT', 'DELETE'] as const) {
    service.intercept(
      `${method} /`,
      async (proceed, request) => {
        // The service does its work at once, and only the answer is kept back. The member is
        // looked up before the wait, so the answer is marked for them even if their session ends
        // meanwhile.
        const response = proceed();
        const member = memberBehind(request);
        // A later check of the session would wait for the one that hangs.
        if (held?.test(method) && !request.path.startsWith('/auth/'))
          await new Promise<void>((arrive) => waiting.push(arrive));
        const isJson = response.headers.get('content-type')?.includes('json');
        // The profile's texts are choices from lists, and no others would be understood.
        if (!member || !response.ok || !isJson || request.path.startsWith('/profile')) return response;
        // The old response serves as the settings of the new one, which keeps its status and
        // headers.
        return new Response(JSON.stringify(mark(await response.json(), `‡${member.role}`)), response);
      },
      { times: Infinity },
    );
  }
  return {
    isFrom: (who: Person, request: Incoming) => memberBehind(request)?.role === who,
    hold: (methods?: RegExp) => void (held = methods),
    letArrive() {
      waiting.forEach((arrive) => arrive());
      waiting = [];
    },
  };
}

const KEEPS = /^(Сохранить|Подтвердить|Отметить|Готово|Выбрать|Отправить|Продолжить|Больше|\+250|🔔)/;
const CLOSES = /^(Понятно|Отмена|Закрыть)$/;
/**
 * Shorter than the phone's usual 400 ms, as it is spent twice on every route.
 */
const QUIET_MS = 60;

/** Opens every route, fills in what it asks for, and presses what keeps or sends it. */
async function useEveryScreen(phone: Phone, who: Person) {
  // The weight and the words lead back to the person. The 61 for other number fields doesn't, and
  // is there only to fill them.
  const fill = ({ props: { keyboardType } }: View) => {
    if (keyboardType === 'decimal-pad') return String(PEOPLE[who].weightKg);
    return /num|phone/.test(String(keyboardType)) ? '61' : `Слова ${markOf(who)}`;
  };
  phone.open();
  await phone.settle();
  for (const route of ROUTES) {
    // Follows links in the running app instead of opening it anew, so that what one screen leaves
    // in memory is still there on the next.
    phone.follow(exampleOf(route));
    await phone.settle(QUIET_MS);
    phone.fillIn(fill);
    phone.press(KEEPS);
    await phone.settle(QUIET_MS);
    // What has come up would lie over the next screen as well.
    phone.press(CLOSES);
    phone.dismiss();
  }
}

/** Some stores keep the answers to several members side by side, each under its owner's name. */
function partsOf([key, text]: Entry): Entry[] {
  // Without this split, a store with entries of both members would count as a mixture of the two.
  // Text without such a list stays in one piece.
  const parts = readList(readRecord(parseJson(text)).entries);
  return parts.length > 0 ? parts.map((part) => [key, JSON.stringify(part)]) : [[key, text]];
}

const storeOf = (key: string) =>
  (Object.keys(memberStores) as StoreName[]).find((name) => {
    const { keys, secrets = [] } = memberStores[name];
    return [...keys, ...secrets].some((pattern) => matchesKey(pattern, key));
  });

/**
 * Gives undefined for a key that no store claims. Such a key is never excused: with a trace of the
 * first member in it, it fails the check of what is stored.
 */
function staysUntil(key: string): Lifetime | undefined {
  const store = storeOf(key);
  return store && memberStores[store].until;
}

const HANDOVERS = [
  { first: 'solo', end: 'a sign-out', second: 'trainer' },
  { first: 'ward', end: 'an expired token', second: 'solo' },
] as const;

for (const { first, end, second } of HANDOVERS) {
  test(`after ${end} of ${first}, ${second} meets nothing of theirs, and leaves nothing after an erasure`, async ({
    phone,
    service,
  }) => {
    // Every route is visited four times, twice by each member.
    test.setTimeout(400_000);
    const isOfFirst = createTest(first);
    const isOfSecond = createTest(second);
    // Has to come before the first sign-in, or the earliest answers would be kept without a mark.
    const answers = markAnswers(service);
    const kept = () => phone.kept().flatMap(partsOf);
    const session = () => phone.kept().find(([key]) => key === 'velmo.auth.session')?.[1];
    // The answers under /profile aren't marked on their way, so the name and weight are put into
    // the profiles themselves.
    for (const who of [first, second]) {
      Object.assign(service.member(who).profile!.basic, {
        name: `Имя ${markOf(who)}`,
        weight: PEOPLE[who].weightKg,
      });
    }

    /** The member's last work is sent, and every screen asks once more. */
    async function leaveUnanswered(who: Person) {
      // What was told a moment ago isn't asked for again.
      service.world.clock.set(new Date(service.world.clock.now() + 10 * MINUTE_MS).toISOString());
      // The requests made from here on must not time out, or nothing would be left to arrive late.
      phone.bePatient(true);
      // At first only the answers to changes hang, since the screens have to load for the work to
      // be done.
      answers.hold(/PUT|POST|DELETE/);
      await PEOPLE[who].work(phone);
      const filled = () => phone.kept().map(([key]) => storeOf(key));
      // Holding everything has to wait until the work is seen in its stores. Other stores may be
      // filled as well.
      await expect.poll(filled).toEqual(expect.arrayContaining(PEOPLE[who].waitsIn));
      answers.hold(/./);
      for (const route of ROUTES) {
        phone.follow(exampleOf(route));
        await phone.settle(20);
      }
      // New requests are answered again, which the end of the session needs; the ones caught so
      // far keep hanging.
      answers.hold();
      phone.bePatient(false);
      phone.dismiss();
    }

    await phone.signInAs(first);
    await useEveryScreen(phone, first);
    await leaveUnanswered(first);
    await ENDS[end].run(phone, service, first);
    await expect.poll(session).toBeUndefined();
    await phone.settle();
    const shouldBeGone = ([key]: Entry) => ENDS[end].empties.some((lifetime) => lifetime === staysUntil(key));
    // Soft, so that a failure here doesn't hide what the later checks would find.
    expect.soft(kept().filter(shouldBeGone).filter(isOfFirst), 'outlived the end').toEqual([]);

    const drawn = new Set<string>();
    // Set before the second member signs in, so that a text of the first is caught even if it
    // stands for one frame only.
    phone.watch(() => {
      for (const text of phone.texts()) if (isOfFirst(text)) drawn.add(text);
    });
    phone.follow('/auth/email');
    await phone.enterEmailAndCode(second);
    // The late answers may come only when the new session is stored; any earlier, they would meet
    // a phone without a member.
    await expect.poll(session).toContain(`usr_${second}`);
    answers.letArrive();
    await phone.settle();
    await useEveryScreen(phone, second);

    expect.soft([...drawn], 'drawn').toEqual([]);
    // The first member's own requests rightly carry their marks, so only those sent with the
    // second's session count.
    const sent = service.attempts().filter((request) => answers.isFrom(second, request));
    expect.soft(sent.filter(isOfFirst), 'sent').toEqual([]);
    // What waits for its owner's return names them, and nobody else.
    const mayStay = (entry: Entry) =>
      staysUntil(entry[0]) === 'erasure' && entry.join().includes(`usr_${first}`) && !isOfSecond(entry);
    // Stricter than the check right after the end: with the second member signed in, whatever
    // belongs to the first must be of the kind that only an erasure clears, even after an expired
    // token.
    const stored = kept().filter((entry) => isOfFirst(entry) && !mayStay(entry));
    expect.soft(stored, 'stored').toEqual([]);

    await leaveUnanswered(second);
    // The welcome is shown once to a phone, not to a member.
    const isWelcome = ([key]: Entry) => key === 'has_seen_welcome';
    const before = phone
      .kept()
      .filter((entry) => !isWelcome(entry))
      .map(String);
    // Makes sure that there is a reminder to erase; without one, the last check would say nothing
    // about reminders.
    expect(before.join()).toContain('reminder');
    phone.follow('/profile');
    await phone.tap(/^Управление данными/);
    await phone.tap(/^Системные действия/);
    await phone.tap(/^Удалить все данные/);
    await phone.tap(/^Да, удалить всё$/);
    await expect.poll(session).toBeUndefined();
    await phone.settle();
    // Answers that come after the erasure could write their data back, so they are let in before
    // the last look.
    answers.letArrive();
    await phone.settle();
    // An unchanged entry counts as left over even without a mark, and so does what the first
    // member had waiting. New entries may be there if they carry no trace of the second.
    const left = phone.kept().filter((entry) => isOfSecond(entry) || before.includes(String(entry)));
    expect(left, 'left after the erasure').toEqual([]);
  });
}
