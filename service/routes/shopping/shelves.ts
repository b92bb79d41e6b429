import { activeFamilyOf, familyToWrite, refuseAllButOwner } from '../../world/family/family';
import type { Member } from '../../world/member';
import { isWeekOf, refuseUnknownWeek, type NamedWeek } from '../../world/plan/planCalendar';
import { familySources, personalSources } from '../../world/shopping/shoppingLists';
import type { ShoppingSource } from '../../world/shopping/shoppingWeek';
import { familyStock, personalStock, type Stock } from '../../world/shopping/stock';

/** The stock that a write may change, and the plan positions it is measured against. */
export interface Shelf {
  stock: Stock;
  /** Asked for only when needed: a week's menu is composed on first use. */
  sources: () => ShoppingSource[];
}

/** In a family the personal address serves the member's own list, whose weeks are the family's. */
export function personalShelf(member: Member, week: NamedWeek): Shelf {
  const family = activeFamilyOf(member);
  const isOwnList = family && isWeekOf(family.owner, week);
  if (!isOwnList) refuseUnknownWeek(member, week);
  return {
    stock: personalStock(member, week.week_key),
    sources: () =>
      isOwnList
        ? familySources(family, member, week.week_index, 'own')
        : personalSources(member, week.week_index),
  };
}

export function familyShelf(member: Member, week: NamedWeek & { expected_family_id?: string }): Shelf {
  const family = familyToWrite(member, week.expected_family_id);
  refuseAllButOwner(family, member);
  refuseUnknownWeek(family.owner, week);
  return {
    stock: familyStock(family, week.week_key),
    sources: () => familySources(family, member, week.week_index, 'family'),
  };
}
