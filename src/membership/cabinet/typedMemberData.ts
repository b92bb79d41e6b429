import { DAY_MS } from '@/lib/clock';
import { readRecord } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import { EDITED_FIELDS, type MemberForm } from './memberForm';

/** What a member has changed in their data and not saved. It holds no field that they left alone. */
export type TypedMemberData = {
  changes: Partial<MemberForm>;
  /** What was stored of each of them by then. */
  replaced: Partial<MemberForm>;
};

function readTexts(value: unknown): Partial<MemberForm> {
  const fields = readRecord(value);
  const texts = EDITED_FIELDS.filter((name) => typeof fields[name] === 'string');
  return Object.fromEntries(texts.map((name) => [name, fields[name]]));
}

export const typedMemberData = createTypedForm<TypedMemberData>('typedMemberData', {
  version: 1,
  maxChars: 10_000,
  maxAgeMs: 21 * DAY_MS,
  decode: ({ changes, replaced }) => ({ changes: readTexts(changes), replaced: readTexts(replaced) }),
});
