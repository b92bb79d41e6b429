/** What the answer of GET /family/me means for the menu. */
import { firstText, firstTextAt, type JsonRecord, readPath, readRecord, readRecords } from '../read';

const SMALLEST_FAMILY = 2;

export function activeNutritionFamilyMembersFromState(state: unknown): JsonRecord[] {
  return readRecords(readPath(state, 'family.members')).filter(({ status }) => status === 'active');
}

/** Only then does the family's menu take the place of the member's own. */
export function hasActiveNutritionFamilyFromState(state: unknown): boolean {
  return (
    readRecord(state).has_family === true &&
    activeNutritionFamilyMembersFromState(state).length >= SMALLEST_FAMILY
  );
}

/** Whose week a family week has to be. The family id is empty when the state names none. */
export function familyWeekExpectations(state: unknown, userId: string) {
  return {
    expectedFamilyId: firstTextAt(state, 'family.family_id', 'family.id', 'family.group.id'),
    expectedViewerUserId: firstTextAt(state, 'family.viewer.user_id', 'viewer.user_id') || userId,
    expectedActiveMemberUserIds: activeNutritionFamilyMembersFromState(state)
      .map(({ user_id, id }) => firstText(user_id, id))
      .filter(Boolean),
  };
}

export function familyPlanStoreQuery(userId: string, familyId: string) {
  return { userId, scope: 'family', familyId, view: 'family_viewer_compact' } as const;
}
