/*
 * Turns the raw strings of the profile form into the contact data that is sent, and tells which of
 * them are missing or show an age below the limit.
 */
import { ageFromBirthDate } from '@/lib/birthDate';
import { isLocalDay } from '@/lib/localDay';
import { normalizeRussianPhoneE164 } from '@/lib/phone';
import { MIN_AGE } from '../applying';

/** As typed into the profile's form. */
export interface Applicant {
  fullName: string;
  email: string;
  emailVerified: boolean;
  phone: string;
  /** Empty while the typed date is not a real one. */
  birthDateIso: string;
  correspondenceAddress: string;
}

/**
 * The day is checked before the age is counted, so "1990-02-30" and an empty string give null.
 */
const ageFromIso = (text: string) => (isLocalDay(text.trim()) ? ageFromBirthDate(text) : null);

/**
 * An unknown age is taken as `MIN_AGE`, hence not underage; `missingFields` reports the date
 * instead.
 */
export const isUnderage = ({ birthDateIso }: Applicant) => (ageFromIso(birthDateIso) ?? MIN_AGE) < MIN_AGE;

export function contactOf(applicant: Applicant) {
  return {
    full_name: applicant.fullName.trim(),
    phone: normalizeRussianPhoneE164(applicant.phone),
    email: applicant.email.trim().toLowerCase(),
    birth_date: applicant.birthDateIso.trim(),
    correspondence_address: applicant.correspondenceAddress.trim(),
  };
}

/** "ФИО, адрес"; empty when nothing is missing. */
export function missingFields(applicant: Applicant): string {
  // The checks use the cleaned values: " Анна " has six characters as typed but four here, which
  // is too short.
  const contact = contactOf(applicant);
  return [
    contact.full_name.length < 5 && 'ФИО',
    !(applicant.emailVerified && contact.email) && 'подтверждённая почта',
    !contact.phone && 'телефон',
    ageFromIso(contact.birth_date) === null && 'дата рождения',
    !contact.correspondence_address && 'адрес',
  ]
    .filter(Boolean)
    .join(', ');
}
