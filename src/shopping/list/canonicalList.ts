/*
 * Decides which family lists may be relied on and how their revisions compare, so that an older
 * answer does not displace a newer one. A list counts as canonical only when it is marked ok and
 * has contract version 1. The rest build on that check, except the plain age comparison.
 */
import { familyMutationRevisionKind } from '@/lib/mutationOutbox/familyStreams';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import { readRecord, readText, readWholeNumber } from '@/lib/read';
import { type FamilyShoppingWeek, shoppingWeekKey } from '@/lib/shopping/shoppingWeek';

const isCanonical = (list: FamilyShoppingWeek) =>
  list.ok === true && Number(list.mutation_contract_version) === 1;

/**
 * A missing revision becomes NaN, and comparisons with NaN are false: a list is older only when
 * both revisions are known, as 4 against 5.
 */
export function isOlderList(list: FamilyShoppingWeek, other: FamilyShoppingWeek | null): boolean {
  return (
    (readWholeNumber(list.family_plan_revision) ?? NaN) <
    (readWholeNumber(other?.family_plan_revision) ?? NaN)
  );
}

/** Names one revision of one family week; empty for a list that has none. */
export function persistedFamilyCanonicalSnapshotKey(list: FamilyShoppingWeek): string {
  const parts = [
    readText(list.family_id),
    shoppingWeekKey(list),
    readWholeNumber(list.week_index) ?? '',
    readWholeNumber(list.family_plan_revision) ?? '',
    readWholeNumber(list.member_projection_revision) ?? 'na',
  ];
  // One empty part voids the whole key. A missing projection revision does not, since it reads
  // 'na'.
  return isCanonical(list) && !parts.includes('') ? parts.join('|') : '';
}

/** Where the list stands on the operation's own stream. */
export function familyMutationCanonicalRevision(
  list: FamilyShoppingWeek | null,
  operation: MutationOperation,
) {
  if (!list || !isCanonical(list)) return null;
  // Shared plan changes and a member's own changes count on separate revisions, which must not be
  // compared with each other.
  const isShared = familyMutationRevisionKind(operation) === 'family_plan';
  return readWholeNumber(isShared ? list.family_plan_revision : list.member_projection_revision);
}

/** The family's list that an acknowledgement brings, if it contains the acknowledged change. */
export function familyReplacementCanonicalShopping(response: unknown): FamilyShoppingWeek | null {
  const { canonical_shopping, canonical_revision, new_revision } = readRecord(response);
  const list = readRecord(canonical_shopping);
  const revision = readWholeNumber(canonical_revision) ?? NaN;
  // With new_revision 7, a canonical_revision of 7 or 8 contains the change and 6 does not; a
  // missing number fails too.
  const containsChange = revision >= (readWholeNumber(new_revision) ?? NaN);
  return isCanonical(list) && containsChange && readWholeNumber(list.family_plan_revision) === revision
    ? list
    : null;
}
