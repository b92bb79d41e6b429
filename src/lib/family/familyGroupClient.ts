import { text } from '../api/fields';
import { pathSegment } from '../api/pathSegment';
import type { JsonRecord } from '../read';
import { type FamilyAnswer, familyRequest } from './familyRequest';

/** As the service sent it: the type only names the fields. */
export type FamilyState = JsonRecord & {
  has_family?: unknown;
  /**
   * Null, or `group` (`id`, `owner_user_id`, `invite_code`, member counts), `members` (`id` of the membership,
   * `user_id`, `status`, `display_name`) and `viewer`.
   */
  family?: unknown;
  /** `user_id`, `is_owner`. */
  viewer?: unknown;
};

const post = (path: string, body?: object) => familyRequest(path, { method: 'POST', body });

export function getMyFamily(): Promise<FamilyState | null> {
  return familyRequest('/family/me');
}

export function createFamilyGroup(title?: string): Promise<FamilyAnswer> {
  return post('/family/groups', { title: text(title) || 'Моя семья' });
}

export function previewFamilyInvite(code: string): Promise<FamilyAnswer> {
  return post('/family/invite/preview', { invite_code: text(code) });
}

export function joinFamily(code: string): Promise<FamilyAnswer> {
  return post('/family/join', { invite_code: text(code) });
}

export function leaveFamily(): Promise<FamilyAnswer> {
  return post('/family/leave');
}

/** Takes the id of the membership, not the user's. */
export async function removeFamilyMember(memberId: string): Promise<FamilyAnswer> {
  return post(`/family/members/${pathSegment(memberId)}/remove`);
}

export function regenerateFamilyInvite(): Promise<FamilyAnswer> {
  return post('/family/invite/regenerate');
}
