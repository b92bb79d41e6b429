import { readText } from '@/lib/read';

export function normalizeTrainingReturning(value: unknown): string {
  const text = readText(value).toLowerCase();
  if (text.includes('2') && text.includes('4')) return '2_4w';
  if (text.includes('1') && text.includes('3')) return '1_3m';
  return /3m|более 3/.test(text) ? '3m_plus' : 'none';
}

export function normalizeEquipmentMode(value: unknown): string {
  const text = readText(value);
  if (text === 'none' || text === 'no_training') return 'none';
  return text === 'gym_basic' || text === 'gym' ? 'gym_basic' : 'home_basic';
}

/** From a list or from "1,3,5". Day 0 is never part of the preference. */
export function normalizeTrainingDays(value: unknown): number[] {
  const days = (Array.isArray(value) ? value : readText(value).split(',')).map(Number);
  return [...new Set(days.filter((day) => day >= 1 && day <= 6))].sort((a, b) => a - b);
}

/** The empty text reads as 0, and what is no number as NaN. */
export const parseLocalizedDecimal = (value: unknown) => Number(readText(value).replace(',', '.'));
