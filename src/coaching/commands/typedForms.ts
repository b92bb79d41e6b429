/** Forms that take long or send the member out of the app. The phone may close ours meanwhile. */
import { DAY_MS } from '@/lib/clock';
import type { StoreName } from '@/lib/memberStores';
import { type JsonRecord, readRecord, readText } from '@/lib/read';
import type { RecordRules } from '@/lib/storedRecord';
import { createTypedForm } from '@/lib/typedForm';

type Room = Partial<Pick<RecordRules<object>, 'maxChars' | 'maxAgeMs' | 'maxRecords'>>;

/** The newest form of its kind, or with `maxRecords` one for each object. Of the entries it holds the named ones. */
function typedForms(name: StoreName, fields: readonly string[], room: Room = {}) {
  const scopeOf = (object: string) => (room.maxRecords ? [object] : []);
  const typedIn = (entered: object): JsonRecord =>
    Object.fromEntries(Object.entries(entered).filter(([field]) => fields.includes(field)));
  const form = createTypedForm<{ object: string; revision: string; entered: JsonRecord }>(name, {
    version: 1,
    maxChars: 5000,
    maxAgeMs: DAY_MS,
    ...room,
    decode: ({ object, revision, entered }) => ({
      object: readText(object),
      revision: readText(revision),
      entered: typedIn(readRecord(entered)),
    }),
  });

  return {
    async read(owner: string, object: string, revision: string): Promise<JsonRecord | null> {
      const typed = await form.read(owner, ...scopeOf(object));
      return typed?.object === object && typed.revision === revision ? typed.entered : null;
    },
    keep: (owner: string, object: string, revision: string, entered: object) =>
      form.keep(owner, { object, revision, entered: typedIn(entered) }, ...scopeOf(object)),
    drop: (owner: string, object: string) =>
      form.dropIf(owner, (typed) => typed.object === object, ...scopeOf(object)),
  };
}

export type TypedForms = ReturnType<typeof typedForms>;

const BODY = ['weight_kg', 'waist_cm', 'neck_cm', 'hip_cm', 'chest_cm', 'biceps_cm'];

export const typedMeasurements = typedForms('typedMeasurements', ['isOpen', 'day', ...BODY]);
export const typedBankProfile = typedForms('typedBankProfile', ['isOpen', 'details']);
export const typedShareReturn = typedForms('typedShareReturn', ['isOpen', 'amount', 'details']);

const REVIEW = ['stars', 'display_name', 'comment'];
const SUCCESS = ['display_name', 'title', 'story', 'before_photo_id', 'after_photo_id'];
const REPLY = ['isOpen', 'message', 'channel', 'include_code'];
const EXERCISE = ['name', 'description', 'chosen'];
/** What is written in sentences. Nobody's contact is among it. */
export const typedTexts = typedForms(
  'typedTexts',
  [...REVIEW, ...SUCCESS, ...REPLY, ...EXERCISE, 'reaction', 'reason'],
  { maxChars: 10_000, maxAgeMs: 7 * DAY_MS, maxRecords: 10 },
);

/** A workout takes an hour, most of it with the phone locked. */
export const workoutMarks = typedForms('workoutMarks', ['edits', 'note', 'isSkipped'], {
  maxChars: 300_000,
  maxAgeMs: 7 * DAY_MS,
  maxRecords: 7,
});
