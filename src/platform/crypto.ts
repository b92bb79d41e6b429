/*
 * Passes both calls to expo-crypto, whose digests are hexadecimal unless asked otherwise.
 */
import { CryptoDigestAlgorithm, digestStringAsync, randomUUID } from 'expo-crypto';
import type { Crypto } from './crypto.types';

export const crypto = {
  randomUuid: () => randomUUID(),
  sha256: (text: string) => digestStringAsync(CryptoDigestAlgorithm.SHA256, text),
} satisfies Crypto;
