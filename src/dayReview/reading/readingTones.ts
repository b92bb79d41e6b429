/*
 * Turns the service's words for tones and kinds of evidence into colours and labels, with a
 * fallback for each word that is not listed.
 */
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const { champagne, red, green, violet, steel } = vmPremiumTheme.colors;

/**
 * A Map finds only its own entries, so a word like "constructor" gets the fallback, not an
 * inherited property.
 */
const TONE_COLORS = new Map<string, string>([
  ['hot', red],
  ['risk', red],
  ['red', red],
  ['good', green],
  ['green', green],
]);

export const highlightToneColor = (tone: string) => TONE_COLORS.get(tone) ?? champagne;

/** What a piece of evidence was taken from. */
const TRAIL_KINDS = new Map<string, { label: string; color: string }>([
  ['nutrition', { label: 'еда', color: champagne }],
  ['movement', { label: 'шаги', color: green }],
  ['training', { label: 'зал', color: violet }],
  ['answers', { label: 'опрос', color: red }],
]);

export const trailKindLabel = (kind: string) => TRAIL_KINDS.get(kind)?.label ?? 'данные';
export const trailKindColor = (kind: string) => TRAIL_KINDS.get(kind)?.color ?? steel;
