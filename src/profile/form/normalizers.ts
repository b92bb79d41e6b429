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

/** From a list or from "0,2,4". The weekly check-in can choose day 0, and nothing on this tab must drop it. */
export function readTrainingDays(value: unknown): number[] {
  const days = (Array.isArray(value) ? value : readText(value).split(',').filter(readText)).map(Number);
  return [...new Set(days.filter((day) => day >= 0 && day <= 6))].sort((a, b) => a - b);
}

/** The empty text reads as 0, and what is no number as NaN. */
export const parseLocalizedDecimal = (value: unknown) => Number(readText(value).replace(',', '.'));
