import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const { gold, violet, champagne, blue } = vmPremiumTheme.colors;

const ACCENTS = new Map<string, string>([
  ['protein_eq', gold],
  ['carb_eq', violet],
  ['creatine_eq', blue],
]);

/** One colour for each kind of quota, by a bar's code or a metric's id. */
export const quotaAccent = (kind: string) => ACCENTS.get(kind) ?? champagne;
