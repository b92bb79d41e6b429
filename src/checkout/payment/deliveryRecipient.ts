import { normalizeRussianPhoneE164 } from '@/lib/phone';

/** As it stands in the two fields. */
export interface TypedRecipient {
  fullName: string;
  phone: string;
}

/** As the service takes it. */
export interface DeliveryRecipient {
  recipient_full_name: string;
  recipient_phone_e164: string;
}

/** Null while the name or the number can't be one. */
export function deliveryRecipientRequest({
  fullName,
  phone,
}: Partial<TypedRecipient>): DeliveryRecipient | null {
  const name = (fullName ?? '').trim().replace(/\s+/g, ' ');
  const phoneE164 = normalizeRussianPhoneE164(phone);
  if (name.length < 2 || !/[a-zа-яё]/i.test(name) || !phoneE164) return null;
  return { recipient_full_name: name, recipient_phone_e164: phoneE164 };
}
