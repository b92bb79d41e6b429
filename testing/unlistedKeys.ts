import { matchesKey, memberStores } from '@/lib/memberStores';

const PLACES = ['keys', 'secrets'] as const;

export type WrittenKeys = Record<(typeof PLACES)[number], Set<string>>;

/** A complaint for every written key of which nobody has said when it is cleared. */
export function unlistedKeys(written: WrittenKeys): string[] {
  return PLACES.flatMap((place) => {
    const patterns = Object.values(memberStores).flatMap((store) => store[place] ?? []);
    return [...written[place]]
      .filter((key) => !patterns.some((pattern) => matchesKey(pattern, key)))
      .map((key) => `"${key}" is missing among the ${place} of src/lib/memberStores.ts`);
  });
}
