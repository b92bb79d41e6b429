/*
 * Builds the form a member edits and judges whether it can be sent. knownForm merges the member
 * record, the status and the app's profile into one MemberForm; the other functions only read such
 * a form. hintsOf gives advice for several fields at once, while the two objection functions
 * return the first obstacle or null. Both treat dates through birthDateToIso, so a date counts as
 * valid when that gives a non-empty result.
 */
import { ageFromBirthDate, birthDateToInput, birthDateToIso } from '@/lib/birthDate';
import { localToday } from '@/lib/localDay';
import type { MembershipProfile, MembershipStatus } from '@/lib/membership/membershipRecords';
import { firstText, firstTextAt, readLenientNumber, readPath } from '@/lib/read';
import { MIN_AGE } from '../applying';
import { isCompletePhone, normalizeRuPhoneInput } from './cabinetPhone';

export interface MemberForm {
  fullName: string;
  /** "12.03.1990". */
  birthDate: string;
  /** The date was worked out from the age. It is shown, but never sent. */
  isBirthDateGuessed: boolean;
  phone: string;
  email: string;
  correspondenceAddress: string;
  addressLine: string;
  city: string;
  postalCode: string;
  country: string;
}

/** What a member can edit, in the order of the keyboard's "next". */
export const EDITED_FIELDS = [
  'phone',
  'fullName',
  'birthDate',
  'email',
  'addressLine',
  'city',
  'postalCode',
  'country',
] as const;

export type EditedField = (typeof EDITED_FIELDS)[number];

/** Why a form can't be sent, and where to mend it. */
interface Objection {
  field: EditedField;
  title: string;
  text: string;
}

/**
 * Takes 1 January, because that birthday has passed on whatever day the form is opened, so the
 * guess yields the known age. In 2025 an age of 35.7 gives 2025 - 35, so "01.01.1990". A missing,
 * zero or negative age gives an empty string.
 */
function guessBirthDate(appProfile: unknown): string {
  const age = readLenientNumber(readPath(appProfile, 'basic.age')) ?? 0;
  return age > 0 ? `01.01.${Number(localToday().slice(0, 4)) - Math.floor(age)}` : '';
}

/** The member record wins; the status and the app's own profile fill its gaps. */
export function knownForm(
  appProfile: unknown,
  status: MembershipStatus | null,
  record: MembershipProfile | null,
): MemberForm {
  const known = record?.profile;
  const birthDate = birthDateToInput(
    firstText(known?.birth_date, readPath(appProfile, 'identity.birth_date')),
  );
  // The flag is also true when no age is known and birthDate stays empty. The fields with ?? keep
  // an empty string from the record, so "Россия" appears only where the record has no country at
  // all.
  return {
    fullName: firstText(known?.full_name, readPath(appProfile, 'identity.full_name')),
    birthDate: birthDate || guessBirthDate(appProfile),
    isBirthDateGuessed: !birthDate,
    phone: normalizeRuPhoneInput(
      firstText(known?.phone, status?.user.phone, firstTextAt(appProfile, 'contact.phone', 'phone')),
    ),
    email: firstText(known?.email, firstTextAt(appProfile, 'contact.email', 'email')),
    correspondenceAddress: known?.correspondence_address ?? '',
    addressLine: known?.address_line ?? '',
    city: known?.city ?? '',
    postalCode: known?.postal_code ?? '',
    country: known?.country ?? 'Россия',
  };
}

/**
 * Empty for a guess as well as for a malformed date, which is how a guess is kept from being sent.
 */
export const birthDayOf = (form: MemberForm) =>
  form.isBirthDateGuessed ? '' : birthDateToIso(form.birthDate);

/**
 * An age that can't be worked out counts as MIN_AGE, so an empty date isn't underage.
 */
export const isUnderage = (form: MemberForm) => (ageFromBirthDate(form.birthDate) ?? MIN_AGE) < MIN_AGE;

/** Advice under the fields, none for an empty one. It bars no save. */
export function hintsOf(form: MemberForm): Partial<Record<keyof MemberForm, string>> {
  const unless = (text: string, fits: RegExp, hint: string) =>
    text.trim() && !fits.test(text.trim()) ? hint : undefined;
  // A broken date outranks the age hint.
  const isDateBroken = form.birthDate !== '' && !birthDateToIso(form.birthDate);
  const ageHint = isUnderage(form) ? 'Регистрация разрешена с 16 лет' : undefined;
  return {
    fullName: unless(form.fullName, /.{5}/, 'Укажите полное ФИО'),
    birthDate: isDateBroken ? 'Введите дату в формате ДД.ММ.ГГГГ' : ageHint,
    email: unless(form.email, /^[^\s@]+@[^\s@]+\.[^\s@]+$/, 'Введите корректный e-mail'),
    addressLine: unless(form.addressLine, /.{5}/, 'Укажите полный адрес'),
    city: unless(form.city, /.{2}/, 'Укажите город'),
    country: unless(form.country, /.{2}/, 'Укажите страну'),
  };
}

/** The first thing that neither a save nor an application can do without. */
export function objectionToPerson(form: MemberForm): Objection | null {
  const missing = (field: EditedField, text: string) => ({ field, title: 'Заполните поле', text });
  if (!form.fullName.trim()) return missing('fullName', 'Укажите ФИО.');
  // A guessed date stops here too, though the field shows one: the member has to enter it.
  if (!birthDayOf(form)) {
    const text = 'Введите дату рождения в формате ДД.ММ.ГГГГ.';
    return { field: 'birthDate', title: 'Некорректная дата', text };
  }
  if (!isCompletePhone(form.phone)) return missing('phone', 'Укажите корректный номер телефона.');
  if (!form.email.trim()) return missing('email', 'Укажите e-mail.');
  return null;
}

export function objectionToAddress(form: MemberForm): Objection | null {
  // Finds the first blank in this order: with a street but no city, the cursor goes to the city. A
  // missing postal code is no objection.
  const field = (['addressLine', 'city', 'country'] as const).find((name) => !form[name].trim());
  return field ? { field, title: 'Заполните адрес', text: 'Укажите адрес, город и страну.' } : null;
}
