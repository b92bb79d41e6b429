/** The profile form on the device. What names a person goes to the secure store, where there is one. */
import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';
import { clock } from '../clock';
import { errorFields, log } from '../log';
import { firstText, isRecord, type JsonRecord, parseJson, readList, readRecord, readText } from '../read';
import { createSerialQueue } from '../serialQueue';
import { onClear } from '../session/memberData';
import { recordOf } from './profileRecord';

const PRIVATE_KEY = 'velmo.profile.registration.private.v1';
const FITNESS_KEY = 'velmo.profile.registration.fitness.v1';

export type RegistrationDraft = ReturnType<typeof privatePart> & ReturnType<typeof fitnessPart>;

/** Of the form's fields, those that the private half holds. */
const isPrivate = (field: string) => ['name', 'phone', 'birthDate', 'correspondenceAddress'].includes(field);

const asTyped = (value: unknown, otherwise = '') => String(value || otherwise);

const privatePart = (draft: JsonRecord) =>
  recordOf(['fullName', 'phone', 'birthDate', 'correspondenceAddress'] as const, (key) =>
    asTyped(draft[key]),
  );

function fitnessPart(draft: JsonRecord) {
  const claimedUserId = readText(draft.claimedUserId);
  return {
    ...recordOf(['gender', 'age', 'height', 'weight', 'goal', 'experience'] as const, (key) =>
      asTyped(draft[key]),
    ),
    returning: asTyped(draft.returning, 'none'),
    equipmentMode: asTyped(draft.equipmentMode, 'home_basic'),
    mealsPerDay: Number(draft.mealsPerDay) || 4,
    trainingDaysPref: readList(draft.trainingDaysPref).map(Number).filter(Number.isFinite),
    ...recordOf(['lactoseFree', 'glutenFree', 'noPork', 'vegetarian'] as const, (key) => Boolean(draft[key])),
    allergies: readList(draft.allergies).map(String),
    ...recordOf(['allowDatasetUse', 'allowRawPhotos'] as const, (key) => Boolean(draft[key])),
    /** The account that the draft is for; without one it is a guest's. */
    ...(claimedUserId ? { claimedUserId } : {}),
    /** If given, only these were typed, and the other fields say nothing. */
    ...(Array.isArray(draft.editedFields) ? { editedFields: draft.editedFields.map(String) } : {}),
    updatedAt: asTyped(draft.updatedAt),
  };
}

// A slow write must not bring back a draft that was cleared after it.
const turns = createSerialQueue();
onClear('registrationDraft', turns.settled);

const secureStoreAvailable = () => secureStore.isAvailable().catch(() => false);

async function writePrivateDraft(text: string) {
  if (!(await secureStoreAvailable())) return keyValueStore.set(PRIVATE_KEY, text);
  await secureStore.set(PRIVATE_KEY, text);
  await keyValueStore.remove(PRIVATE_KEY);
}

async function readPrivateDraft(): Promise<JsonRecord | null> {
  const store = (await secureStoreAvailable()) ? secureStore : keyValueStore;
  const stored = parseJson(await store.get(PRIVATE_KEY));
  return isRecord(stored) ? stored : null;
}

export function saveProfileRegistrationDraft(draft: Partial<RegistrationDraft>): Promise<void> {
  const fitness = fitnessPart({ ...draft, updatedAt: draft.updatedAt || clock.nowIso() });
  // Either half may be cut off from the other. A name must not pass for a guest's then, nor a gap for an edit.
  const personal = {
    ...privatePart(draft),
    claimedUserId: draft.claimedUserId,
    editedFields: draft.editedFields?.filter(isPrivate),
  };
  return turns.run(async () => {
    await Promise.all([
      writePrivateDraft(JSON.stringify(personal)),
      keyValueStore.set(FITNESS_KEY, JSON.stringify(fitness)),
    ]);
  });
}

export function loadProfileRegistrationDraft(): Promise<RegistrationDraft | null> {
  return turns.run(async () => {
    const [stored, fitness] = await Promise.all([readPrivateDraft(), keyValueStore.get(FITNESS_KEY)]);
    if (!stored && !fitness) return null;
    const rest = readRecord(parseJson(fitness));
    const claimedUserId = firstText(rest.claimedUserId, stored?.claimedUserId);
    const isOfOneMember = [claimedUserId, ''].includes(readText(stored?.claimedUserId));
    const personal = (isOfOneMember && stored) || {};
    const editedFields = (personal.editedFields || rest.editedFields) && [
      ...readList(personal.editedFields),
      ...readList(rest.editedFields).filter((field) => !isPrivate(String(field))),
    ];
    return { ...privatePart(personal), ...fitnessPart({ ...rest, claimedUserId, editedFields }) };
  });
}

export function clearProfileRegistrationDraft(): Promise<void> {
  return turns.run(async () => {
    await Promise.all([
      keyValueStore.removeMany([FITNESS_KEY, PRIVATE_KEY]),
      secureStoreAvailable().then((available) => (available ? secureStore.remove(PRIVATE_KEY) : undefined)),
    ]);
  });
}

/** For a sign-in outside the profile tab. What a guest typed there goes with them into the account they create. */
export async function handOverRegistrationDraft(userId: string, isNewAccount: boolean): Promise<void> {
  try {
    const draft = await loadProfileRegistrationDraft();
    if (!draft || draft.claimedUserId === userId) return;
    await (isNewAccount && !draft.claimedUserId
      ? saveProfileRegistrationDraft({ ...draft, claimedUserId: userId })
      : clearProfileRegistrationDraft());
  } catch (error) {
    log.warn('The registration draft missed a sign-in', errorFields(error));
  }
}
