import { DAY_MS } from '@/lib/clock';
import { readRecord } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import { EDITED_FIELDS, type MemberForm } from './memberForm';

/** What a member has changed in their data and not saved. It holds no field that they left alone. */
export const typedMemberData = createTypedForm<{ changes: Partial<MemberForm> }>('typedMemberData', {
  version: 1,
  maxChars: 10_000,
  maxAgeMs: 21 * DAY_MS,
  decode(stored) {
    const changes = readRecord(stored.changes);
    const texts = EDITED_FIELDS.filter((name) => typeof changes[name] === 'string');
    return {
      changes: {
        ...Object.fromEntries(texts.map((name) => [name, changes[name]])),
        ...(changes.isBirthDateGuessed === false && { isBirthDateGuessed: false }),
      },
    };
  },
});
