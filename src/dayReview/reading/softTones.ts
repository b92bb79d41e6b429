import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const { champagne, red, green, violet } = vmPremiumTheme.colors;

interface SoftTone {
  color: string;
  /** Red is kept for small marks: what is large stays champagne. */
  title: string;
  border: string;
  badge: string;
}

const OTHER: SoftTone = {
  color: violet,
  title: violet,
  border: 'rgba(183,140,255,0.26)',
  badge: 'rgba(183,140,255,0.14)',
};

const SOFT_TONES = new Map<string, SoftTone>([
  ['hot', { color: red, title: champagne, border: 'rgba(231,210,168,0.22)', badge: 'rgba(255,48,56,0.14)' }],
  ['good', { color: green, title: green, border: 'rgba(61,218,120,0.26)', badge: 'rgba(61,218,120,0.14)' }],
  [
    'warn',
    {
      color: champagne,
      title: champagne,
      border: 'rgba(231,210,168,0.28)',
      badge: 'rgba(231,210,168,0.18)',
    },
  ],
]);

/** The colours of what the service calls hot, good or warn. Any other word is violet. */
export const softTone = (tone: string): SoftTone => SOFT_TONES.get(tone) ?? OTHER;
