/*
 * Builds the one-line texts for a food's macros and for its name with the weight.
 */
import { formatNumber } from '@/lib/numbers';
import type { KnownMacros } from '../clients/records/figures';

/**
 * Only null becomes a dash; a real 0 is printed as a number.
 */
const figure = (value: number | null) => (value === null ? '—' : formatNumber(value));

export const macroLine = ({ kcal, protein, fat, carbs }: KnownMacros) =>
  `${figure(kcal)} ккал · Б ${figure(protein)} · Ж ${figure(fat)} · У ${figure(carbs)}`;

export const foodTitle = ({ name, grams }: { name: string; grams: number | null }) =>
  `${name} · ${figure(grams)} г`;
