import { firstText, readText } from '@/lib/read';
import type { ShoppingSource } from '@/lib/shopping/shoppingWeek';
import { RESTRICTION_REASONS, RESTRICTION_SCOPES } from '../edits/positions';

/** Whether the position stands in for a food that the viewer can't eat. On their own list only those can be edited. */
export function isViewerRestrictionSource(source: ShoppingSource, viewerId: string): boolean {
  return (
    readText(viewerId) !== '' &&
    readText(viewerId) === firstText(source.portion_user_id, source.user_id) &&
    source.member_restriction_editable_by_viewer === true &&
    RESTRICTION_SCOPES.includes(firstText(source.family_item_scope, source.replacement_scope)) &&
    RESTRICTION_REASONS.includes(readText(source.replacement_reason)) &&
    readText(source.replaced_from_food_id) !== ''
  );
}
