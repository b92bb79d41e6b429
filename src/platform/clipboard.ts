/*
 * Writes through expo-clipboard, loaded on demand, and turns a false answer into a rejection.
 */
import type { Clipboard } from './clipboard.types';

export const clipboard = {
  async write(text: string) {
    const { setStringAsync } = await import('expo-clipboard');
    if (!(await setStringAsync(text))) throw new Error('The clipboard refused the text');
  },
} satisfies Clipboard;
