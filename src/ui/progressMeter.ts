import { clamp } from '@/lib/numbers';

export interface MeterProps {
  value: number;
  max: number;
  /** The spoken form, whole: "Белки: 50 из 150 г". */
  label: string;
  color?: string;
}

/** How full a bar or a ring is, from 0 to 1, and what a screen reader is told about it. */
export function progressMeter({ value, max, label }: MeterProps) {
  const share = max > 0 ? clamp(value / max, 0, 1) || 0 : 0;
  const spoken = {
    accessible: true,
    role: 'progressbar',
    'aria-label': label,
    'aria-valuemin': 0,
    'aria-valuemax': 100,
    'aria-valuenow': Math.round(share * 100),
  } as const;
  return { share, spoken };
}
