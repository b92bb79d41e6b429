/*
 * Uses Node's own crypto module, so tests get real UUIDs and digests.
 */
import { createHash, randomUUID } from 'node:crypto';
import type { Crypto } from './crypto.types';

export const crypto = {
  randomUuid: (): string => randomUUID(),
  sha256: async (text: string) => createHash('sha256').update(text).digest('hex'),
} satisfies Crypto;
