/*
 * Picks the heading for a status, ignoring case.
 */
import type { MembershipStatus } from '@/lib/membership/membershipRecords';

const BY_APPLICATION = new Map([
  ['submitted', 'Заявка на рассмотрении'],
  ['rejected', 'Заявка отклонена'],
  ['approved', 'Одобрено'],
]);

export function getStatusLabel({ user, application }: MembershipStatus): string {
  // Membership outranks the application: a member whose application is "rejected" is still
  // "Пайщик". Unlisted statuses give "Гость".
  if (user.membership_status.toLowerCase() === 'member') return 'Пайщик';
  return BY_APPLICATION.get(application.status.toLowerCase()) ?? 'Гость';
}
