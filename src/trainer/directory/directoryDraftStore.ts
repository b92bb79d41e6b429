/*
 * Keeps one draft of a trainer's card per owner on the phone. Reads, saves and removals go through
 * one queue in the order they were called, and what is read is checked before a form gets it.
 */
import { parseJson, readRecord } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { onClear } from '@/lib/session/memberData';
import { keyValueStore } from '@/platform/keyValueStore';

const PREFIX = 'coaching.directory.profile.draft.v1:';
export const MOST_NAME_CHARS = 60;
export const MOST_BIO_CHARS = 1200;

/** A trainer's card as it is being written. */
export interface DirectoryProfileDraft {
  name: string;
  bio: string;
  avatar: string | null;
}

const isText = (value: unknown, mostChars: number): value is string =>
  typeof value === 'string' && value.length <= mostChars;

function decode(text: string | null): DirectoryProfileDraft | null {
  const { name, bio, avatar } = readRecord(parseJson(text));
  // A draft counts as a whole or not at all: a bio of 1201 characters makes the result null even
  // if the name is fine. Missing fields fail the same way, so an empty slot gives null.
  if (!isText(name, MOST_NAME_CHARS) || !isText(bio, MOST_BIO_CHARS)) return null;
  return avatar === null || typeof avatar === 'string' ? { name, bio, avatar } : null;
}

export function createDirectoryDraftStore(store: typeof keyValueStore) {
  /** A read then finds what was typed before it. */
  const calls = createSerialQueue();
  onClear('trainerCardDraft', calls.settled);

  return {
    read: (owner: string) => calls.run(async () => decode(await store.get(PREFIX + owner))),
    save: (owner: string, { name, bio, avatar }: DirectoryProfileDraft) =>
      calls.run(() => store.set(PREFIX + owner, JSON.stringify({ name, bio, avatar }))),
    clear: (owner: string) => calls.run(() => store.remove(PREFIX + owner)),
  };
}

export const directoryDrafts = createDirectoryDraftStore(keyValueStore);
