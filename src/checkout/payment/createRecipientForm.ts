import { createStore } from '@/lib/createStore';
import { fetchMembershipReadiness } from '@/lib/membership/membershipClient';
import { formatRussianPhoneInput, normalizeRussianPhoneE164 } from '@/lib/phone';
import { watchMember } from '@/lib/session/memberTurn';
import type { TypedRecipient } from './deliveryRecipient';

export interface InitialRecipient {
  initialFullName?: string | null;
  initialPhone?: string | null;
}

/** Who receives one order. It begins with what is known of the order, and takes the rest from the member's profile. */
export function createRecipientForm({ initialFullName, initialPhone }: InitialRecipient) {
  const name = (initialFullName ?? '').trim();
  const hasPhone = normalizeRussianPhoneE164(initialPhone) !== '';
  const form = createStore<TypedRecipient>({ fullName: name, phone: formatRussianPhoneInput(initialPhone) });
  let isTouched = false;

  /** Never fails: without the profile the member types. */
  async function loadDefaults() {
    if (name && hasPhone) return;
    const isSameMember = watchMember();
    const readiness = await fetchMembershipReadiness().catch(() => null);
    if (!readiness || isTouched || !isSameMember()) return;
    const { full_name, phone } = readiness.profile;
    form.patch({
      ...(!name && full_name && { fullName: full_name }),
      ...(!hasPhone && { phone: formatRussianPhoneInput(phone) }),
    });
  }

  function type(changes: Partial<TypedRecipient>) {
    isTouched = true;
    form.patch(changes);
  }

  return {
    get: form.get,
    subscribe: form.subscribe,
    loadDefaults,
    typeFullName: (fullName: string) => type({ fullName }),
    typePhone: (phone: string) => type({ phone: formatRussianPhoneInput(phone) }),
  };
}
