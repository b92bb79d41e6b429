import type { PlanBaselineMeasurementStatus } from '@/lib/profile/planBaseline';
import { recordOf } from '@/lib/profile/profileRecord';
import type { BodyPhotos } from '../photos/photoAnalysis';

/** In the order of the form. */
export const GIRTHS = [
  { key: 'chest', label: 'Грудь' },
  { key: 'waist', label: 'Талия' },
  { key: 'hips', label: 'Бёдра' },
  { key: 'neck', label: 'Шея' },
  { key: 'biceps', label: 'Бицепс' },
] as const;

export const GIRTH_KEYS = GIRTHS.map(({ key }) => key);

export type Girth = (typeof GIRTHS)[number]['key'];

/** Before the plan starts all is open. What it started from is fixed; what was missing then can be added once. */
export type Regime = 'open' | 'baselineToComplete' | 'baselineFixed';

export interface BodyInputFacts {
  isLoading: boolean;
  baseline: PlanBaselineMeasurementStatus;
  /** Only what the member has touched: the rest follows the profile. */
  typed: Partial<Record<Girth, string>>;
  photos: Partial<BodyPhotos>;
  isSaving: boolean;
  isSending: boolean;
}

export type BodyInputState = ReturnType<typeof deriveBodyInput>;

export function deriveBodyInput(facts: BodyInputFacts) {
  const { baseline, typed, photos, isSending } = facts;
  const { planLocked, complete, lockedFields, values } = baseline;
  const regime: Regime = !planLocked ? 'open' : complete ? 'baselineFixed' : 'baselineToComplete';
  const measurementEditable = (key: Girth) => regime !== 'baselineFixed' && !lockedFields[key];
  const texts = recordOf(GIRTH_KEYS, (key) => {
    const value = String(values[key] ?? '');
    return measurementEditable(key) ? (typed[key] ?? value) : value;
  });
  const numbers = recordOf(GIRTH_KEYS, (key) => parsePositiveNumber(texts[key]));
  const isMeasured = GIRTH_KEYS.every((key) => numbers[key] > 0);
  return {
    ...facts,
    regime,
    measurementEditable,
    texts,
    numbers,
    isMeasured,
    canSend: regime === 'open' && isMeasured && !!photos.front && !!photos.side && !isSending,
  };
}

/** Not a number unless it is one above 0, with a decimal point. */
export function parsePositiveNumber(text = ''): number {
  const number = /^\s*(\d+\.?\d*|\.\d+)\s*$/.test(text) ? Number(text) : NaN;
  return number > 0 ? number : NaN;
}

/** What a field keeps of a text: digits and points, of which the first may be typed as a comma. */
export const measurementOnly = (text: string) => text.replace(',', '.').replace(/[^\d.]/g, '');
