/*
 * Finds out which supply modules the member has a quota for and how much is left. The request
 * needs an id from the full profile; its rows then go through a derivation that makes no request
 * and depends only on them and today's date. That derivation first drops rows that aren't active,
 * then sorts the rest by words in their names, then adds up what remains.
 */
import { requestList } from '@/lib/api/requestJson';
import { localDayAt, localToday, isLocalDay } from '@/lib/localDay';
import { numFood } from '@/lib/nutrition/macros';
import { getFullProfile } from '@/lib/profile/profileStore';
import { firstPresentAt, type JsonRecord, readRecord, readRecords, readText, valuesAt } from '@/lib/read';

const ACTIVE_STATUSES = ['active', 'paid', 'confirmed', 'open', 'available'];
const NAMING_FIELDS = ['program_id', 'program_title', 'item_id', 'item_title', 'tier_id', 'tier_title'];

/** Which supply modules the member holds a quota for, and what is left of each in the service's own units. */
export type SupplyQuotaState = ReturnType<typeof deriveSupplyQuotaState>;

type SupplyQuotaRow = JsonRecord;

/**
 * The order is the preference: an e-mail address serves only when no id is present.
 */
const getUserIdFromProfile = (profile: object) =>
  readText(firstPresentAt(profile, ['basic.user_id', 'user_id', 'id', 'email', 'basic.email']));

export async function getActiveSupplyQuotaState(): Promise<SupplyQuotaState> {
  const userId = getUserIdFromProfile(await getFullProfile());
  // Without an id nothing is requested, and the caller still gets the full shape, with every flag
  // false and every remainder 0.
  if (!userId) return deriveSupplyQuotaState([]);
  const rows = await requestList('/connections/quotas', {
    query: { user_id: userId },
    refusal: ({ status }) => `connections quotas ${status}`,
  });
  return deriveSupplyQuotaState(rows);
}

export function deriveSupplyQuotaState(rows: unknown) {
  const allRaw = readRecords(rows);
  const raw = allRaw.filter(isActiveQuota);
  // The naming fields are searched as one text, and a row may match several modules, as
  // "Протеин-гейнер" does protein and mass.
  const named = (words: RegExp) =>
    raw.filter((row) => words.test(valuesAt(row, NAMING_FIELDS).join(' ').toLowerCase()));
  const protein = named(/protein|протеин|белков|whey|casein|казеин|сывороточ|многокомпонент/);
  const carb = named(/carb|углевод|amilo|amylo|амило/);
  const creatine = named(/creatine|креатин/);
  const mass = named(/mass_module|gainer|гейнер|zelvoro|масс|набор/);
  return {
    allRaw,
    raw,
    proteinActive: protein.length > 0,
    carbActive: carb.length > 0,
    creatineActive: creatine.length > 0,
    massActive: mass.length > 0,
    proteinRemain: sumMetric(protein, ['protein_eq_g', 'protein_eq', 'protein_g', 'protein', 'p']),
    carbRemain: sumMetric(carb, ['carb_eq_g', 'carb_eq', 'carbs_g', 'carbs', 'c']),
    creatineRemain: sumMetric(creatine, [
      'creatine_eq_g',
      'creatine_eq',
      'creatine_g',
      'creatine',
      'servings',
    ]),
    kcalRemain: sumMetric(mass, ['kcal_eq', 'kcal', 'calories']),
  };
}

/** Through the whole of its last day. An end that is no date is no end. */
function isActiveQuota({ status, period_end }: SupplyQuotaRow): boolean {
  if (!ACTIVE_STATUSES.includes(readText(status).toLowerCase())) return false;
  const end = readText(period_end);
  // Days written as year, month and day sort as text in the order of time. Equality keeps the last
  // day in.
  if (isLocalDay(end)) return end >= localToday();
  const endMs = Date.parse(end);
  // An end with a time is first moved to its local day, so a quota ending at noon lasts until
  // midnight. A missing end gives NaN and sets no limit.
  return Number.isNaN(endMs) || localDayAt(endMs) >= localToday();
}

function sumMetric(rows: SupplyQuotaRow[], names: string[]): number {
  // Every listed name adds to the sum, not just the first one found: 300 in `protein_g` and 300 in
  // `protein` make 600.
  const amounts = rows.flatMap(({ remain }) => names.map((name) => numFood(readRecord(remain)[name])));
  return amounts.reduce((sum, amount) => sum + amount, 0);
}
