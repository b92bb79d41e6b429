/*
 * Lists and adds a member's delivery addresses, which are kept in the order of adding in a list of
 * the member's own.
 */
import { z } from 'zod';
import { text } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { memberPart } from '../../world/member';

const line = z.string().nullable();

/**
 * A nullable line must still be sent, as null, and an unknown field is refused.
 */
const addressSchema = z.strictObject({
  user_id: text,
  title: text,
  country: text,
  region: line,
  city: text,
  postal_code: line,
  address_line: text,
  recipient_name: line,
  recipient_phone: line,
  is_default: z.boolean(),
});

const addressesOf = memberPart(
  'deliveryAddresses',
  (): (z.output<typeof addressSchema> & { address_id: string })[] => [],
);

export const deliveryAddressesArea: Area = {
  routes: [
    route('GET /supply/profile/delivery-addresses', { query: { user_id: text } }, ({ member }) => ({
      ok: true,
      items: addressesOf(member),
    })),
    route('POST /supply/profile/delivery-addresses', { body: addressSchema }, ({ member, body }) => {
      // The service gives the id; the client cannot send one, because the schema is strict.
      const item = { ...body, address_id: member.world.newId('adr_') };
      addressesOf(member).push(item);
      return { ok: true, item };
    }),
  ],
};
