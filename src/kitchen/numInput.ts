import { parseTypedNumber } from '@/lib/numbers';

/** An empty field is 0, and what is no number is `fallback`. */
export const numInput = (text: string, fallback = 0) =>
  text.trim() ? (parseTypedNumber(text) ?? fallback) : 0;
