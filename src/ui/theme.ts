import { vmPremiumTheme } from './vmPremiumTheme';

const { colors, semantic } = vmPremiumTheme;

/** A "#RRGGBB" colour made translucent. */
export function withOpacity(hex: string, opacity: number): string {
  const channels = [1, 3, 5].map((at) => parseInt(hex.slice(at, at + 2), 16));
  return `rgba(${channels.join(',')},${opacity})`;
}

/** Colours of text and icons. `onAccent` belongs on the accent fill; the others read on every surface. */
export const tones = {
  text: colors.ink,
  soft: colors.silver,
  muted: colors.steel,
  accent: colors.champagne,
  accentSoft: colors.champagneSoft,
  success: semantic.success,
  warning: semantic.warning,
  danger: semantic.danger,
  onAccent: colors.surface,
} as const;

export type Tone = keyof typeof tones;

export const surfaces = {
  screen: colors.bg,
  card: colors.surface,
  raised: colors.surfaceRaised,
  /** Translucent, like the tints below: it lifts whatever it lies on. */
  control: colors.surfaceSoft,
  selected: withOpacity(colors.champagne, 0.09),
  success: withOpacity(semantic.success, 0.08),
  warning: withOpacity(semantic.warning, 0.08),
  danger: withOpacity(semantic.danger, 0.1),
} as const;

export const lines = {
  soft: colors.borderSoft,
  accent: colors.borderStrong,
  /** The outline by which a field or a checkbox is found. */
  control: colors.dim,
  track: vmPremiumTheme.rails.colors.base,
} as const;

/** The one look of a chosen segment, chip or row, whose text is `accent`. A champagne fill is the main action's. */
export const selectedLook = {
  borderColor: withOpacity(colors.champagne, 0.6),
  backgroundColor: surfaces.selected,
} as const;

export const BACKDROP = withOpacity(colors.black, 0.68);

export const space = { xxs: 2, xs: 4, sm: 8, md: 12, lg: 16, xl: 24, xxl: 32 } as const;

export const radius = { ...vmPremiumTheme.radius, control: 14 } as const;

export const TOUCH_SIZE = 48;
