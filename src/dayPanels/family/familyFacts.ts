/*
 * Boils the loosely typed family state down to what the panel shows: flags, status, code, member
 * count and ready-made rows. It is computed afresh from its argument and changes nothing.
 */
import type { FamilyState } from '@/lib/family/familyGroupClient';
import { activeNutritionFamilyMembersFromState } from '@/lib/family/nutritionFamily';
import { firstText, firstTextAt, isRecord, type JsonRecord, readPath, readText } from '@/lib/read';

const SHOWN_MEMBERS = 4;

interface FamilyMemberRow {
  key: string;
  name: string;
  /** Empty when it stands in for the name. */
  role: string;
  isRemovable: boolean;
  member: JsonRecord;
}

export function familyFacts(state: FamilyState | null) {
  // Both are required, as the flag can be true while the family is null.
  const hasFamily = state?.has_family === true && isRecord(state.family);
  const isHead = readPath(state, 'family.viewer.is_owner') === true;
  const members = activeNutritionFamilyMembersFromState(state);
  // Shared meals need two: a family with one active member has the status "код создан", with two
  // "включено".
  const isNutritionOn = hasFamily && members.length > 1;
  const viewerId = firstTextAt(state, 'family.viewer.user_id');
  const headId = firstTextAt(state, 'family.group.owner_user_id');

  function rowOf(member: JsonRecord): FamilyMemberRow {
    const userId = readText(member.user_id);
    // Without the first test, a member with no user id would match a viewer id that is missing too
    // and be labelled "Вы".
    const is = (id: string) => userId !== '' && userId === id;
    const name = familyMemberDisplayName(member);
    // The viewer is tested first, so a head looking at their own row reads "Вы". A nameless member
    // gets the role as the name and an empty role, so the word does not appear twice.
    const role = is(viewerId) ? 'Вы' : is(headId) ? 'Глава группы' : 'Участник';
    return {
      key: firstText(member.id, userId),
      name: name || role,
      role: name && role,
      isRemovable: isHead && !is(headId),
      member,
    };
  }

  return {
    hasFamily,
    isHead,
    isNutritionOn,
    statusText: isNutritionOn ? 'включено' : hasFamily ? 'код создан' : 'выкл',
    code: firstTextAt(state, 'family.group.invite_code'),
    activeCount: members.length,
    rows: members.slice(0, SHOWN_MEMBERS).map(rowOf),
  };
}

function familyMemberDisplayName(member: JsonRecord): string {
  return firstTextAt(member, 'member_name', 'display_name', 'name', 'profile.basic.name', 'basic.name');
}
