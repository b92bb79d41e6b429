/*
 * Decides whether a filled-in form may be saved, and names the first field that stops it.
 * `findFault` lays out one row for each checked field, with the raw texts already parsed, and
 * takes the first row whose test comes out falsy. Nothing is kept between calls, but the age test
 * depends on today's date.
 */
import { ageFromBirthDate } from '@/lib/birthDate';
import { normalizeRussianPhoneE164 } from '@/lib/phone';
import { parseLocalizedDecimal } from './normalizers';
import type { ProfileTabForm } from './profileForm';

/**
 * Both bounds count as inside. NaN fails the comparisons, so an unreadable number is refused just
 * as null is.
 */
const isWithin = (value: number | null, lowest: number, highest: number) =>
  value !== null && value >= lowest && value <= highest;

export type CheckedField = 'name' | 'gender' | 'birthDate' | 'height' | 'weight' | 'phone';

type Fault = { field: CheckedField; message: string } | { field: 'trainingDaysPref'; message: string };

/** The first thing that stands in the way of a save. Few training days do only until the member insists. */
export function findFault(form: ProfileTabForm, { acceptsFewDays = false } = {}): Fault | null {
  const dayCount = form.trainingDaysPref.length;
  // Row order is the order in which faults are reported. Zero days pass: only 1 or 2 bring up the
  // question.
  const checks: [Fault['field'], passes: unknown, message: string][] = [
    ['name', form.name.trim(), 'Введите ФИО.'],
    ['gender', form.gender, 'Выбери пол.'],
    [
      'trainingDaysPref',
      acceptsFewDays || !isWithin(dayCount, 1, 2),
      `Вы выбрали ${dayCount} ${dayCount === 1 ? 'тренировочный день' : 'тренировочных дня/дней'}. Мы рекомендуем 3+ тренировок в неделю — так прогресс стабильнее, а план и питание точнее подстраиваются. Сохранить как есть?`,
    ],
    [
      'birthDate',
      isWithin(ageFromBirthDate(form.birthDate), 16, 80),
      'Введите корректную дату рождения. Возраст должен быть от 16 до 80 лет.',
    ],
    ['height', isWithin(Number(form.height), 120, 230), 'Рост должен быть в диапазоне 120–230 см.'],
    [
      'weight',
      isWithin(parseLocalizedDecimal(form.weight), 35, 250),
      'Вес должен быть в диапазоне 35–250 кг.',
    ],
    [
      'phone',
      normalizeRussianPhoneE164(form.phone),
      'Введите номер телефона полностью в формате +7 XXX XXX-XX-XX.',
    ],
  ];
  const failed = checks.find(([, passes]) => !passes);
  return failed ? { field: failed[0], message: failed[2] } : null;
}
