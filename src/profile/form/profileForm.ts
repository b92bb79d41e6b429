/** The form of the profile tab, and its ways to and from the profile, the member record and the draft. */
import { ageFromBirthDate, formatBirthDateInput } from '@/lib/birthDate';
import type { MembershipProfile } from '@/lib/membership/membershipRecords';
import { formatRussianPhoneInput } from '@/lib/phone';
import {
  CONSENT_FLAGS,
  defaultProfileV2,
  normalizeMealsPerDay,
  type ProfileV2,
  recordOf,
} from '@/lib/profile/profileRecord';
import type { RegistrationDraft } from '@/lib/profile/registrationDraft';
import { firstText, readText } from '@/lib/read';
import {
  normalizeEquipmentMode,
  normalizeTrainingReturning,
  parseLocalizedDecimal,
  readTrainingDays,
} from './normalizers';

/**
 * These names serve both as form fields and as keys of the profile's `dietary` part, so the two
 * have to match.
 */
export const RESTRICTION_FLAGS = ['lactoseFree', 'glutenFree', 'noPork', 'vegetarian'] as const;
/** What the cooperative's member record holds. */
export const PERSONAL_FIELDS = ['name', 'phone', 'birthDate', 'correspondenceAddress'] as const;
/** Those of them that the profile doesn't hold, empty. */
export const NO_CONTACT = { phone: '+7', birthDate: '', correspondenceAddress: '' };

/**
 * The type follows what `formOfProfile` returns, so a field added there also joins `FormField` and
 * `FormChanges`, and the draft conversion below has to supply it.
 */
export type ProfileTabForm = ReturnType<typeof formOfProfile> & typeof NO_CONTACT;
export type FormField = keyof ProfileTabForm;
export type FormChanges = Partial<ProfileTabForm>;
export type Personal = Pick<ProfileTabForm, (typeof PERSONAL_FIELDS)[number]>;
export type Restrictions = Pick<ProfileTabForm, (typeof RESTRICTION_FLAGS)[number] | 'allergies'>;

export const emptyForm = (): ProfileTabForm => ({ ...formOfProfile(defaultProfileV2()), ...NO_CONTACT });

/**
 * `flat` collects the remaining top-level fields, which stand in where the nested ones are
 * missing. For equipment and training days `??` falls back on null or undefined only, so an empty
 * text in `goal` still wins. Age, height and weight use `||`, so a stored 0 shows as an empty
 * field instead of "0".
 */
export function formOfProfile({ basic, goal, dietary, nutrition_preferences, consent, ...flat }: ProfileV2) {
  return {
    name: firstText(basic.name, flat.name),
    gender: readText(basic.gender),
    ...recordOf(['age', 'height', 'weight'] as const, (key) => readText(basic[key] || '')),
    goal: readText(goal.goal),
    experience: readText(goal.experience),
    returning: normalizeTrainingReturning(goal.returning),
    equipmentMode: normalizeEquipmentMode(goal.equipment ?? flat.equipment),
    mealsPerDay: nutrition_preferences.meals_per_day,
    trainingDaysPref: readTrainingDays(goal.training_days_pref ?? flat.training_days_pref),
    ...recordOf(RESTRICTION_FLAGS, (flag) => Boolean(dietary[flag])),
    allergies: dietary.allergies,
    ...recordOf(CONSENT_FLAGS, (flag) => Boolean(consent[flag])),
  };
}

export const ageText = (birthDate: string) => readText(ageFromBirthDate(birthDate));

export function personalOfRecord({ profile }: MembershipProfile): Personal {
  return {
    name: profile.full_name,
    phone: formatRussianPhoneInput(profile.phone),
    birthDate: formatBirthDateInput(profile.birth_date),
    correspondenceAddress: profile.correspondence_address,
  };
}

/** A personal field that is empty in one source must not wipe what another knows. */
export function withoutEmptyPersonal(values: FormChanges): FormChanges {
  // Works on a copy, as the keys are deleted and the caller's object must stay whole.
  const kept = { ...values };
  // A bare "+7" is how the form spells an empty phone, so it is dropped like an empty text. The
  // key is deleted, not blanked, because a spread of '' would still overwrite a known value.
  for (const field of PERSONAL_FIELDS)
    if (!kept[field] || kept[field] === NO_CONTACT.phone) delete kept[field];
  return kept;
}

/**
 * The result has no `editedFields`, so `applyRegistrationDraft` treats it as a full set of values.
 */
export function draftOfForm({ name, ...form }: ProfileTabForm, claimedUserId = ''): RegistrationDraft {
  return { ...form, fullName: name, claimedUserId, updatedAt: '' };
}

/** What the draft puts into the form. */
export function applyRegistrationDraft(draft: RegistrationDraft): FormChanges {
  // The owner and the time are taken out here so that they don't travel on in `fields` as if they
  // belonged to the form.
  const { fullName, editedFields, claimedUserId: _owner, updatedAt: _time, ...fields } = draft;
  // The cleaned values come after the spread and so replace the draft's raw ones. The annotation
  // makes the compiler demand every field of the form.
  const form: ProfileTabForm = {
    ...fields,
    name: fullName,
    phone: formatRussianPhoneInput(draft.phone),
    birthDate: formatBirthDateInput(draft.birthDate),
    returning: normalizeTrainingReturning(draft.returning),
    equipmentMode: normalizeEquipmentMode(draft.equipmentMode),
    mealsPerDay: normalizeMealsPerDay(draft.mealsPerDay),
    trainingDaysPref: readTrainingDays(draft.trainingDaysPref),
  };
  // Without a list of edits an empty personal field is no proof that the member cleared it, so it
  // is left out.
  if (!editedFields) return withoutEmptyPersonal(form);
  // With a list, only the named fields pass, and a personal field cleared on purpose stays in as
  // empty. The filter runs after the renaming, so the list must say `name`, not `fullName`.
  return Object.fromEntries(Object.entries(form).filter(([field]) => editedFields.includes(field)));
}

/**
 * Picks the fields one by one because callers may hand over a wider object, as `dietaryPatch` does
 * with a whole draft, and its other keys must not reach the patch.
 */
export function restrictionsOf(form: Restrictions): Restrictions {
  return { ...recordOf(RESTRICTION_FLAGS, (flag) => form[flag]), allergies: form.allergies };
}

/** Halal and kosher have no switch, so they are cleared: nobody could turn them off otherwise. */
export const dietaryPatch = (form: Restrictions) => ({
  ...restrictionsOf(form),
  halal: false,
  kosher: false,
});

/** For the draft of a form that has passed `findFault`. */
export function profilePatchFromRegistrationDraft({ fullName, ...form }: RegistrationDraft) {
  // Height can go through plain `Number` because `findFault` has refused one with a comma, while a
  // weight of "64,5" has to be parsed into 64.5. The age is worked out anew from the birth date.
  // Days [0, 1, 3] are stored as "0,1,3", which `readTrainingDays` reads back.
  return {
    basic: {
      name: fullName.trim(),
      gender: form.gender,
      age: ageFromBirthDate(form.birthDate),
      height: Number(form.height),
      weight: parseLocalizedDecimal(form.weight),
    },
    goal: {
      goal: form.goal,
      experience: form.experience,
      returning: form.returning,
      equipment: form.equipmentMode,
      training_days_pref: form.trainingDaysPref.join(','),
    },
    dietary: dietaryPatch(form),
    nutrition_preferences: { meals_per_day: form.mealsPerDay },
    consent: recordOf(CONSENT_FLAGS, (flag) => form[flag]),
  };
}

/** Equal for two forms that mean the same profile, however they were typed. */
export function profileFormFingerprint(form: ReturnType<typeof formOfProfile>): string {
  // Weights "64,5" and "64.5" both enter as 64.5, and allergies are trimmed of blanks and repeats,
  // then sorted. Training days enter as they are, relying on the ascending order
  // `readTrainingDays` gives. Phone, birth date and address have no part in it, so a change to
  // those must be noticed elsewhere.
  return JSON.stringify([
    form.name.trim(),
    form.gender,
    [form.age, form.height, form.weight].map(parseLocalizedDecimal),
    [form.goal, form.experience, form.returning, form.equipmentMode, form.mealsPerDay, form.trainingDaysPref],
    [...RESTRICTION_FLAGS, ...CONSENT_FLAGS].map((flag) => form[flag]),
    [...new Set(form.allergies.map(readText).filter(Boolean))].sort(),
  ]);
}

export const storedProfileFingerprint = (profile: ProfileV2) =>
  profileFormFingerprint(formOfProfile(profile));
