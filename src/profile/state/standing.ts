import type { MembershipProfile } from '@/lib/membership/membershipRecords';

const NOT_REGISTERED = 'Не зарегистрирован';

export type Standing = ReturnType<typeof standingOf>;

/** Where somebody stands with the cooperative. Without a record they are its guest. */
export function standingOf(record: MembershipProfile | null) {
  const isMember = record?.membership.membership_status === 'member';
  const applicationStatus = record?.application.status ?? '';
  return {
    isMember,
    applicationStatus,
    /** Name and birth date stand in a filed application, and no longer change here. */
    isFiled: isMember || applicationStatus === 'submitted',
    summary: record ? summaryOf(record, isMember) : NOT_REGISTERED,
  };
}

function summaryOf({ membership, application, profile, summary }: MembershipProfile, isMember: boolean) {
  if (isMember) return membership.member_id ? `Пайщик ${membership.member_id}` : 'Членство активно';
  if (!application.status) return NOT_REGISTERED;
  if (application.status === 'submitted') return 'Заявка на рассмотрении';
  if (profile.phone_verified) return 'Телефон подтверждён, регистрация не завершена';
  return summary.status_title || NOT_REGISTERED;
}
