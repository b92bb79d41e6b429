import type { LocalDay } from '@/lib/localDay';
import { memberPart } from './member';

export type QuotaMetrics = Partial<
  Record<'protein_eq_g' | 'carb_eq_g' | 'creatine_eq_g' | 'kcal_eq', number>
>;

/** What a supply programme grants a member for a period. The app tells its kind by the words in its ids and titles. */
export interface SupplyQuota {
  enrollment_id: string;
  program_id: string;
  program_title: string;
  item_id: string;
  item_title: string;
  tier_id?: string;
  tier_title: string;
  status: string;
  joined_at?: string;
  /** The last day, included. */
  period_end?: LocalDay;
  total: QuotaMetrics;
  used: QuotaMetrics;
  remain: QuotaMetrics;
}

/** In the order to show. */
export const quotasOf = memberPart('quotas', (): SupplyQuota[] => []);
