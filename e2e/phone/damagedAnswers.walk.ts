import { exampleOf, ROUTES } from '../support/routes';
import { createPick, damage, type Pick } from './support/damage';
import { expect, test } from './support/walk';

interface Place {
  who: string;
  address: string;
  /** What is tapped there, for the answers that are asked for only then. */
  taps?: RegExp[];
}

const PEOPLE = ['solo', 'ward', 'trainer', 'family', 'guest', 'newcomer@velmolab.example'];
const ITEM = exampleOf('/supply/[id]/item/[itemId]');
const WARD = [/^Открыть профиль: Вероника Лапина$/];

const BEHIND_TAPS: Place[] = [
  { who: 'solo', address: '/', taps: [/^Тренировка.*Открыть$/s, /^Активность.*Открыть$/s, /^Замена$/] },
  { who: 'solo', address: '/plan/food-library', taps: [/^Супы$/] },
  { who: 'solo', address: '/more/trainers', taps: [/^Вера Соколова\./] },
  { who: 'solo', address: '/more/coaching', taps: [/^Таблица лидеров/] },
  { who: 'solo', address: ITEM, taps: [/^Изменить ПВЗ 5Post$/] },
  { who: 'solo', address: ITEM, taps: [/^Изменить ПВЗ Ozon$/] },
  { who: 'family', address: '/plan', taps: [/^Закупка/] },
  { who: 'ward', address: '/progress', taps: [/^Недельный отчёт · фото и замеры/] },
  { who: 'trainer', address: '/more/coaching', taps: [/^▸ Раскрыть день/] },
  { who: 'trainer', address: '/more/coaching', taps: WARD },
  { who: 'trainer', address: '/more/coaching', taps: [...WARD, /^Питание$/] },
  {
    who: 'trainer',
    address: '/more/coaching',
    taps: [...WARD, /^Тренировки$/, /^＋ Добавить тренировку$/, /^＋ Упражнение$/],
  },
];

// `npm run histories -- answers` sets these two.
const seed = Number(process.env.HISTORIES_SEED ?? 1);
/** More would hide each other, fewer would cost more visits. */
const AT_ONCE = 3;
const turnsPerPlace = Math.ceil(Number(process.env.HISTORIES ?? 0) / ROUTES.length / AT_ONCE) || 1;

/** Each route is opened by one of them; which one, the seed decides. */
const places: Place[] = [
  ...ROUTES.map((route, index) => ({
    who: PEOPLE[(index + seed) % PEOPLE.length]!,
    address: exampleOf(route),
  })),
  ...BEHIND_TAPS,
];

const QUIET_MS = 100;
/** For pages that wait a moment before they ask. */
const LONG_QUIET_MS = 1_000;
const NONSENSE = /undefined|null|NaN|Infinity|Invalid|\[object|\de\+\d|Что-то пошло не так/;
const FIELD = /^\.body[.[]/;
/** Bare pages, on which a missing answer leaves one line. */
const LEFT_BY_BACK_BUTTON = /^\/screens\//;
/**
 * Such pages heal when they are opened anew. While it is open, a supply item keeps what it chose from the options it
 * had, as it keeps a member's own choice; the editor of meals takes a plan that is less than a minute old as it is.
 */
const HEALS_ON_OPENING = /^\/supply\/\w+\/item\/|^\/plan\/auto-plan/;
/** What the app writes about a lost connection; half an answer counts as one. */
const REPORT_OF_LOSS = /name: 'TypeError'/;

for (const person of PEOPLE) {
  test(`no damaged answer breaks a screen of ${person}, and the next good one heals it`, async ({
    phone,
    service,
  }) => {
    const own = places.filter(({ who }) => who === person);
    test.setTimeout(60_000 + 20_000 * turnsPerPlace * own.length);
    await phone.signInAs(person);
    // The sign-in has loaded a plan, and no page asks for the whole of it again so soon.
    phone.forget(/plan-store/);
    const justSignedIn = phone.remember();
    const faults: string[] = [];
    const damages = new Map<string, number>();
    const fates = { 'changed what was shown': 0, 'changed nothing': 0, 'was not asked for': 0 };

    /** The one damaged least often so far: every page reads the session, and few read a catalogue. */
    function next(reads: string[], pick: Pick): string {
      const countOf = (path: string) => damages.get(path) ?? 0;
      const fewest = Math.min(...reads.map(countOf));
      const path = pick(reads.filter((read) => countOf(read) === fewest));
      damages.set(path, fewest + 1);
      return path;
    }

    const allReads = () => service.requests('GET /').map(({ path }) => path);

    let quietMs = QUIET_MS;
    async function look(): Promise<string> {
      await phone.settle(quietMs);
      return phone.texts().join(' | ');
    }

    async function visit({ address, taps = [] }: Place): Promise<string> {
      phone.open(address);
      let shown = await look();
      for (const name of taps) {
        // What failed to load can't be tapped.
        if (phone.buttons().some((button) => name.test(button))) await phone.tap(name);
        shown = await look();
      }
      return shown;
    }

    async function comeBack({ address }: Place): Promise<string> {
      if (phone.buttons().includes('Понятно')) await phone.tap(/^Понятно$/);
      phone.follow('/welcome');
      await look();
      phone.lookAway();
      phone.follow(address);
      return look();
    }

    /** Some pages keep what they have until they are told to ask again. */
    async function refresh(): Promise<string> {
      phone.pullDown();
      return look();
    }

    for (const place of own) {
      const name = [place.address, ...(place.taps ?? [])].join(' ');
      justSignedIn();
      const countBefore = allReads().length;
      const sound = await visit(place);
      const reads = [...new Set(allReads().slice(countBefore))];
      const withStoredAnswers = phone.remember();
      const leadsOn = phone.buttons().length > 0 && !LEFT_BY_BACK_BUTTON.test(place.address);

      for (let turn = 0; turn < turnsPerPlace && reads.length > 0; turn++) {
        const pick = createPick(`${seed} ${name} ${turn}`);
        const paths = new Set(Array.from({ length: AT_ONCE }, () => next(reads, pick)));
        const heal = pick(place.taps ? [visit] : [comeBack, visit]);
        const damagedAnswers: { path: string; how: string }[] = [];
        service.intercept(
          'GET /',
          async (proceed, request) => {
            const answer = proceed();
            const isJson = /json/.test(answer.headers.get('Content-Type') ?? '');
            if (!paths.has(request.path) || answer.status !== 200 || !isJson) return answer;
            const ownPick = createPick(`${seed} ${name} ${turn} ${request.path}`);
            const damaged = damage(await answer.text(), ownPick);
            damagedAnswers.push({ path: request.path, how: damaged.how });
            // The tag is that of the sound answer: who names it again is told to keep what they have.
            answer.headers.delete('ETag');
            return new Response(damaged.text, answer);
          },
          { times: Infinity },
        );
        pick([justSignedIn, withStoredAnswers])();
        const damaged = await visit(place);
        const isStuck = leadsOn && phone.buttons().length === 0;
        service.clearFaults();
        const countDamaged = allReads().length;
        await heal(place);
        const healed = await refresh();
        const askedAgain = allReads().slice(countDamaged);
        const isAnswered = damagedAnswers.every(({ path }) => askedAgain.includes(path));

        const hitCount = new Set(damagedAnswers.map(({ path }) => path)).size;
        fates[damaged === sound ? 'changed nothing' : 'changed what was shown'] += hitCount;
        fates['was not asked for'] += paths.size - hitCount;
        const isLossy = damagedAnswers.some(({ how }) => !FIELD.test(how));
        const problems = [
          ...phone.errors.splice(0).filter((error) => !(isLossy && REPORT_OF_LOSS.test(error))),
          ...service.takeViolations().map(({ problem }) => problem),
        ];
        if (isStuck || NONSENSE.test(damaged)) problems.push(`It showed: ${damaged}`);
        if (isAnswered && healed !== sound) {
          // Late, a notice that the next return to the app takes away, or a page that always looks so to who comes back?
          quietMs = LONG_QUIET_MS;
          phone.lookAway();
          const openAnew = async () => {
            await visit(place);
            await heal(place);
            return refresh();
          };
          const shown = await (HEALS_ON_OPENING.test(place.address) ? openAnew() : look());
          justSignedIn();
          const expected = await openAnew();
          quietMs = QUIET_MS;
          if (shown !== expected) problems.push(`It should have healed to: ${expected}\nIt became: ${shown}`);
        }
        const answers = damagedAnswers.map(({ path, how }) => `GET ${path}: ${how}`);
        if (problems.length > 0) faults.push([name, ...answers, ...problems].join('\n'));
      }
    }
    if (process.env.HISTORIES) console.log(`Fates: ${JSON.stringify(fates)}`);
    expect(faults.join('\n\n')).toBe('');
  });
}
