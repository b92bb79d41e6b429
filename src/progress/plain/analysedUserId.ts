import { readText } from '@/lib/read';
import { SIGN_IN_TEXT } from '@/lib/session/signInText';

/** Whose photo analysis the plain pages are about: the member whom the build names, else the one signed in. */
export function analysedUserId(signedInId: string): string {
  if (!signedInId) throw new Error(SIGN_IN_TEXT);
  return readText(process.env.EXPO_PUBLIC_ANALYSED_ID) || signedInId;
}
