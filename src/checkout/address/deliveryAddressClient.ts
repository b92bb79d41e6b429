/*
 * Lists a member's delivery addresses and adds new ones, both through the same path. In each
 * request accept decides whether the answer counts, and refusal words the error when it does not.
 * Addresses in the list are reduced to known fields before they leave.
 */
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { firstTextAt, type JsonRecord, readRecords, readText } from '@/lib/read';

const PATH = '/supply/profile/delivery-addresses';

/** Where a courier finds the member. */
export type SavedDeliveryAddress = ReturnType<typeof readAddress>;

/**
 * Optional fields turn from empty text to null, while the others stay as text. Only a literal true
 * makes an address the default; 1 or 'true' does not.
 */
const readAddress = (address: JsonRecord) => ({
  address_id: readText(address.address_id),
  user_id: readText(address.user_id),
  title: readText(address.title),
  country: readText(address.country),
  region: readText(address.region) || null,
  city: readText(address.city),
  postal_code: readText(address.postal_code) || null,
  address_line: readText(address.address_line),
  recipient_name: readText(address.recipient_name) || null,
  /** As the member wrote it. */
  recipient_phone: readText(address.recipient_phone) || null,
  is_default: address.is_default === true,
});

export async function fetchDeliveryAddresses(
  userId: string,
  signal?: AbortSignal,
): Promise<SavedDeliveryAddress[]> {
  const { items } = await requestJson(PATH, {
    userId,
    signal,
    query: { user_id: userId, t: clock.now() },
    accept: (answer) => answer.ok === true && Array.isArray(answer.items),
    // An answer that is ok but has no list gets the message about its form; any other refusal
    // shows the HTTP status.
    refusal: ({ ok, status }) => (ok ? 'Некорректный ответ списка адресов' : `HTTP ${status}`),
  });
  // An entry without an id is dropped, since nothing could refer to it.
  return readRecords(items)
    .map(readAddress)
    .filter((address) => address.address_id);
}

/** Gives the new address's id. */
export async function saveDeliveryAddress(
  userId: string,
  address: Omit<SavedDeliveryAddress, 'address_id' | 'user_id'>,
): Promise<string> {
  const answer = await requestJson(PATH, {
    userId,
    body: { user_id: userId, ...address },
    // The id is required here, so the return below cannot be empty.
    accept: (saved) => saved.ok === true && firstTextAt(saved, 'item.address_id'),
    refusal: () => 'Не удалось сохранить адрес',
  });
  return firstTextAt(answer, 'item.address_id');
}
