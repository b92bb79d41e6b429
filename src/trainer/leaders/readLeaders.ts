import { requestAnswer } from '@/lib/api/requestJson';
import { SECOND_MS } from '@/lib/clock';
import { type JsonRecord, readRecords, readText, readWholeNumber } from '@/lib/read';
import { directoryHeaders } from '../directory/directoryRequest';

const TIME_LIMIT_MS = 15 * SECOND_MS;

/** The trainers' places in one period. Amounts are in kopecks, bonuses in hundredths of a percent. */
export interface LeadersTable {
  /** "open", "closed", "not_configured", "awaiting_close" or "paused"; of any other there is nothing to say. */
  state: string;
  /** Empty when the period has none. */
  starts_at: string;
  ends_at: string;
  /** The first place comes first. */
  items: { place: number; member_label: string; sales_minor: number; bonus_bps: number; is_me: boolean }[];
  /** In force now. */
  active_awards: { is_me: boolean; bonus_bps: number }[];
  /** Of the next period. */
  prizes: { place: number; bonus_bps: number }[];
  /** Past periods that can be asked for, numbered from 0. */
  history: number[];
}

/** Of the current period unless one is given. */
export async function readLeaders(owner: string, period: number | null): Promise<LeadersTable> {
  const headers = await directoryHeaders(owner);
  const path = `/coaching/leaders${period === null ? '' : `?period=${period}`}`;
  const { ok, status, payload } = await requestAnswer(path, { headers, timeoutMs: TIME_LIMIT_MS });
  if (!ok) {
    throw new Error(status === 403 ? 'Раздел временно недоступен.' : `Рейтинг не загружен (${status}).`);
  }
  await directoryHeaders(owner);
  return {
    state: readText(payload.state),
    starts_at: readText(payload.starts_at),
    ends_at: readText(payload.ends_at),
    items: readRecords(payload.items).map((row) => ({
      ...readBonus(row),
      member_label: readText(row.member_label),
      sales_minor: readWholeNumber(row.sales_minor) ?? 0,
    })),
    active_awards: readRecords(payload.active_awards).map(readBonus),
    prizes: readRecords(payload.prizes).map(readBonus),
    history: Array.isArray(payload.history) ? payload.history.filter(Number.isSafeInteger) : [],
  };
}

const readBonus = ({ place, bonus_bps, is_me }: JsonRecord) => ({
  place: readWholeNumber(place) ?? 0,
  bonus_bps: readWholeNumber(bonus_bps) ?? 0,
  is_me: is_me === true,
});
