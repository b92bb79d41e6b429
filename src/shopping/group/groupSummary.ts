/*
 * Puts a group's state into words for the shopping screen: one line with a tag for the closed row,
 * and a row for each active member. Both take the members from the family state, while the
 * viewer's rights come from `context`.
 */
import { activeNutritionFamilyMembersFromState } from '@/lib/family/nutritionFamily';
import { firstText, firstTextAt, type JsonRecord, readText } from '@/lib/read';
import type { ListState } from '../list/listState';

export type GroupFacts = Pick<ListState, 'family' | 'mode' | 'context'>;

export type MemberRow = { id: string; name: string; role: string; isRemovable: boolean };

export const inviteCodeOf = (family: unknown) => firstTextAt(family, 'family.group.invite_code');

/** The closed row's line and tag. What the phone doesn't know yet, it leaves unsaid. */
export function groupSummary({ family, mode, context }: GroupFacts): { line: string; tag: string } {
  if (context.hasActiveFamily) {
    // The count can be 0 while the family is active, as when only the address has told of it; the
    // line then gives neither number nor role.
    const count = activeNutritionFamilyMembersFromState(family).length;
    return {
      line: count ? `${count} участн. · ${context.isHead ? 'вы глава' : 'участник'}` : 'закупка группы',
      tag: mode === 'family' ? 'общая' : 'мой рацион',
    };
  }
  if (family?.has_family === true) return { line: 'код главы создан', tag: 'код главы' };
  // Null `family` means nothing has been loaded, so the tag stays empty.
  return { line: 'личная закупка', tag: family ? 'нет группы' : '' };
}

export function memberRows({ family, context }: GroupFacts): MemberRow[] {
  const ownerId = firstTextAt(family, 'family.group.owner_user_id');
  return activeNutritionFamilyMembersFromState(family).map((member) => {
    // Without the empty check, a missing owner id would match a member without a user id.
    const is = (userId: string) => userId !== '' && userId === readText(member.user_id);
    let role = is(ownerId) ? 'Глава группы' : 'Участник';
    // Comes last, so a head who looks at the group reads "Вы".
    if (is(context.viewerId)) role = 'Вы';
    return {
      id: firstText(member.id, member.member_id),
      name: familyMemberDisplayName(member) || role,
      role,
      isRemovable: context.isHead && !is(ownerId),
    };
  });
}

function familyMemberDisplayName(member: JsonRecord): string {
  return firstTextAt(
    member,
    'display_name',
    'name',
    'profile.display_name',
    'profile.name',
    'user_name',
    'email',
  );
}
