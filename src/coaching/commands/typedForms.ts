/** Forms that send the member out of the app, to the gallery or their bank's app. The phone may close ours meanwhile. */
import { DAY_MS } from '@/lib/clock';
import type { StoreName } from '@/lib/memberStores';
import { type JsonRecord, readRecord, readText } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';

/** The newest form of its kind. Of the entries it holds the named ones. */
function typedForms(name: StoreName, fields: readonly string[]) {
  const typedIn = (entered: object): JsonRecord =>
    Object.fromEntries(Object.entries(entered).filter(([field]) => fields.includes(field)));
  const form = createTypedForm<{ object: string; revision: string; entered: JsonRecord }>(name, {
    version: 1,
    maxChars: 5000,
    maxAgeMs: DAY_MS,
    decode: ({ object, revision, entered }) => ({
      object: readText(object),
      revision: readText(revision),
      entered: typedIn(readRecord(entered)),
    }),
  });

  return {
    async read(owner: string, object: string, revision: string): Promise<JsonRecord | null> {
      const typed = await form.read(owner);
      return typed?.object === object && typed.revision === revision ? typed.entered : null;
    },
    keep: (owner: string, object: string, revision: string, entered: object) =>
      form.keep(owner, { object, revision, entered: typedIn(entered) }),
    drop: (owner: string, object: string) => form.dropIf(owner, (typed) => typed.object === object),
  };
}

export type TypedForms = ReturnType<typeof typedForms>;

const BODY = ['weight_kg', 'waist_cm', 'neck_cm', 'hip_cm', 'chest_cm', 'biceps_cm'];

export const typedMeasurements = typedForms('typedMeasurements', ['isOpen', 'day', ...BODY]);
export const typedBankProfile = typedForms('typedBankProfile', ['isOpen', 'details']);
export const typedShareReturn = typedForms('typedShareReturn', ['isOpen', 'amount', 'details']);
