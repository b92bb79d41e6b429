import { formatKopecks } from '@/lib/money';
import { readMoment } from '@/lib/moments';
import {
  isFigure,
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readRecord,
  readRecords,
  readText,
} from '@/lib/read';

/** Amounts in `_minor` are kopecks, shares in `_bps` are hundredths of a percent. */
export interface ReferralSummary {
  share_code?: string;
  rewards?: Rewards;
  member_activity?: MemberActivity;
}

export interface Rewards {
  available_units: number;
  reserved_units?: number;
  /** Owed by the member, and paid off by the next accruals. */
  recovery_units?: number;
  expired_units?: number;
  next_expiry?: string;
  redemption_enabled?: boolean;
  as_of: string;
  history: { id: string; units: number; available_at: string; expires_at: string; cancelled_at?: string }[];
  returns?: { order_id: string; units: number; returned_at: string }[];
}

export interface MemberActivity {
  benefit_bps: number;
  fresh_minor: number;
  cycle_weight_bps: number | null;
  tiers: BenefitTier[];
  freshness_buckets: {
    age_from_days_inclusive: number;
    age_to_days_exclusive?: number | null;
    weight_bps: number;
  }[];
  next_decay_at?: string;
}

export interface BenefitTier {
  level: number | string;
  benefit_bps: number;
  /** The fresh accumulation from which the level applies. */
  threshold_minor: number;
}

/** The answer itself once it holds what the page can't do without; the errors are meant for the member. */
export function parseSummary(answer: unknown): ReferralSummary {
  const { state, rewards, member_activity: activity } = readRecord(answer);
  if (!isRecord(answer) || state !== 'summary') {
    throw new Error('Получен неполный ответ. Повторите запрос.');
  }
  const { available_units, history } = readRecord(rewards);
  if (rewards && !(isFigure(available_units) && Array.isArray(history))) {
    throw new Error('Данные бонусов пока недоступны.');
  }
  const { benefit_bps, tiers, freshness_buckets } = readRecord(activity);
  if (activity && !(isFigure(benefit_bps) && Array.isArray(tiers) && Array.isArray(freshness_buckets))) {
    throw new Error('Данные льготы пока недоступны.');
  }
  return answer;
}

const hasFigures = (record: JsonRecord, ...names: string[]) => names.every((name) => isFigure(record[name]));

/** An accepted answer without whatever else in it the page could not draw. */
export function readSummary(answer: unknown): ReferralSummary {
  const { share_code, rewards, member_activity: activity } = parseSummary(answer);
  const entries = <Entry>(list: unknown, ...figures: string[]) =>
    readRecords(list).filter((entry) => hasFigures(entry, ...figures)) as unknown as Entry[];
  return {
    share_code: readText(share_code),
    rewards: rewards && {
      ...rewards,
      reserved_units: readLenientNumber(rewards.reserved_units) ?? 0,
      recovery_units: readLenientNumber(rewards.recovery_units) ?? 0,
      expired_units: readLenientNumber(rewards.expired_units) ?? 0,
      history: entries(rewards.history, 'units'),
      returns: entries(rewards.returns, 'units'),
    },
    member_activity:
      activity && isFigure(activity.fresh_minor)
        ? {
            ...activity,
            cycle_weight_bps: readLenientNumber(activity.cycle_weight_bps),
            tiers: entries(activity.tiers, 'benefit_bps', 'threshold_minor'),
            freshness_buckets: entries(activity.freshness_buckets, 'age_from_days_inclusive', 'weight_bps'),
          }
        : undefined,
  };
}

export const money = formatKopecks;
export const date = (moment: string) => readMoment(moment)?.day ?? '—';
/** With a decimal point: "2.5%". */
export const percent = (bps: number | null) => (bps === null ? '—' : `${bps / 100}%`);
