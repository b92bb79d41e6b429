import { clock } from './clock';
import { fnv1a } from './hash';
import { randomDigits } from './random';
import { readText } from './read';

const MAX_ID_LENGTH = 128;
const MAX_PREFIX_LENGTH = 24;
const SECOND_HASH_START = 0x9e3779b9;

function cleanPrefix(prefix: string): string {
  return (
    readText(prefix)
      .replace(/[^\w-]+/g, '_')
      .slice(0, MAX_PREFIX_LENGTH) || 'mutation'
  );
}

function digest(text: string): string {
  return [fnv1a(text), fnv1a(text, SECOND_HASH_START)]
    .map((hash) => hash.toString(36).padStart(7, '0'))
    .join('');
}

/** The id itself if the service can take it; a longer one keeps its end, and a digest stands for the whole. */
export function boundedMutationRequestId(prefix: string, id: string): string {
  const whole = readText(id);
  if (!whole) throw new Error('mutation_request_id_required');
  if (whole.length <= MAX_ID_LENGTH) return whole;
  const head = `${cleanPrefix(prefix)}:${digest(whole)}:`;
  return head + whole.slice(head.length - MAX_ID_LENGTH);
}

/** A new id at every call, also for the same change: the parts only make it readable. */
export function makeMutationRequestId(prefix: string, parts: readonly unknown[]): string {
  const stamp = `${clock.now().toString(36)}_${randomDigits(10, 36)}`;
  return boundedMutationRequestId(prefix, [cleanPrefix(prefix), stamp, ...parts.map(readText)].join(':'));
}

export function givenOrNewRequestId(
  prefix: string,
  given: string | null | undefined,
  parts: readonly unknown[],
): string {
  return given ? boundedMutationRequestId(prefix, given) : makeMutationRequestId(prefix, parts);
}
