/*
 * Keeps the last text written where a test can read it.
 */
import type { Clipboard } from './clipboard.types';
import { phonePart } from './memoryPhone';

export const copied = phonePart('copied', () => ({ text: '' }));

export const clipboard = { write: async (text: string) => void (copied.text = text) } satisfies Clipboard;
