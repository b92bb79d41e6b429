/** The trainers' own table: whose wards have ordered most in a period, and what that adds to the share. */
import { addDays, type LocalDay } from '@/lib/localDay';
import { findMemberById } from '../accounts';
import type { Member } from '../member';
import { worldPart } from '../world';
import { cardsOf } from './directory/directory';

export const PERIOD_STATES = ['open', 'closed', 'not_configured', 'awaiting_close', 'paused'] as const;

/**
 * Rows must run from the highest amount to the lowest, because `rowsOf` derives the place from the
 * position.
 */
type Sales = [trainer: string, kopecks: number][];

/** By place. The third is the seeded trainer. */
const PRIZES_BPS = [500, 300, 150];

/** Periods last 30 days; the newest one runs. */
const PERIODS: { startsDaysAgo: number; sales: Sales }[] = [
  {
    startsDaysAgo: 42,
    sales: [
      ['trainer', 4_120_000],
      ['trainer8', 3_980_050],
      ['trainer2', 2_150_000],
      ['trainer14', 760_000],
    ],
  },
  {
    startsDaysAgo: 12,
    sales: [
      ['trainer8', 2_864_000],
      ['trainer2', 2_410_500],
      ['trainer', 1_935_000],
      ['trainer14', 1_120_000],
      ['trainer5', 1_120_000],
      ['trainer17', 642_000],
      ['trainer3', 98_050],
      ['trainer20', 0],
    ],
  },
];
/**
 * The seeded periods adjoin: the one that began 42 days ago ends 12 days ago, where the next
 * begins.
 */
const PERIOD_DAYS = 30;
const CURRENT = PERIODS.length - 1;

export const leadersOf = worldPart('leaders', () => ({
  state: 'open' as (typeof PERIOD_STATES)[number],
}));

/**
 * A time without an offset is read in the server's local zone, so this is local midnight written
 * in UTC.
 */
const startOf = (day: LocalDay) => new Date(`${day}T00:00:00`).toISOString();

function rowsOf(viewer: Member, sales: Sales) {
  return sales.map(([trainer, amount]) => {
    // Equal amounts share the place of the first of them: the two trainers with 1_120_000 are both
    // fourth, and the next one is sixth. A bonus needs sales above 0 and one of the first three
    // places.
    const place = 1 + sales.findIndex(([, other]) => other === amount);
    const userId = `usr_${trainer}`;
    return {
      place,
      member_label: cardsOf(viewer.world).get(userId)?.display_name ?? 'Тренер',
      is_me: userId === viewer.userId,
      sales_minor: amount,
      bonus_bps: amount > 0 ? PRIZES_BPS[place - 1] : undefined,
    };
  });
}

/** None for a period that has not been. */
export function leadersTable(viewer: Member, number = CURRENT) {
  const { world } = viewer;
  const period = PERIODS[number];
  if (!period) return undefined;
  const { state } = leadersOf(world);
  const isCurrent = number === CURRENT;
  const history = PERIODS.slice(0, CURRENT).map((_, at) => at);
  if (isCurrent && state === 'not_configured') return { state, items: [], history };
  // Trainers whose accounts are gone are dropped before the places are counted, so those below
  // them move up.
  const stillHere = period.sales.filter(([trainer]) => findMemberById(world, `usr_${trainer}`));
  const starts = addDays(world.firstDay, -period.startsDaysAgo);
  // Awards come from the period before the current one, whichever period is asked for. With the
  // seeded sales the first three rows carry 500, 300 and 150, and the fourth is left out.
  const lastWinners = rowsOf(viewer, PERIODS[CURRENT - 1]?.sales ?? []).filter((row) => row.bonus_bps);
  return {
    state: isCurrent ? state : 'closed',
    starts_at: startOf(starts),
    ends_at: startOf(addDays(starts, PERIOD_DAYS)),
    items: rowsOf(viewer, stillHere),
    active_awards: lastWinners.map(({ is_me, bonus_bps }) => ({ is_me, bonus_bps })),
    prizes: PRIZES_BPS.map((bonus, at) => ({ place: at + 1, bonus_bps: bonus })),
    history,
  };
}
