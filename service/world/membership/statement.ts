/*
 * Writes out the application for membership as plain text, from the contact data and income
 * answers given. It stores nothing: membership.ts calls it when an application is made and keeps
 * the result, so a change of wording here reaches only applications made afterwards.
 */
import { birthDateToInput } from '@/lib/birthDate';
import { COOPERATIVE } from '@/lib/cooperative';
import type { IncomeAnswers } from '@/lib/membership/membershipClient';
import { formatRussianPhoneInput } from '@/lib/phone';
import type { Contact } from './membership';

/**
 * Each label becomes a bullet in section 3 of the statement, in this order. The codes have to
 * match the keys of DOCUMENTS in legalBundle.ts.
 */
export const DOCUMENT_LINKS = [
  { label: 'Устав', document_code: 'membership_charter' },
  { label: 'Регламент', document_code: 'membership_regulations' },
  { label: 'Положение об электронных документах', document_code: 'membership_edo' },
  { label: 'Правовой режим платежей', document_code: 'payment_legal_regime' },
];

/**
 * Stands for the answers of seeded members, who never filled in the form.
 */
export const NO_INCOME: IncomeAnswers = {
  has_independent_income: false,
  receives_state_benefits: false,
  receives_pension: false,
  receives_scholarship: false,
};

const yesOrNo = (answer: boolean) => (answer ? 'да' : 'нет');

export function statementText(contact: Contact, income: IncomeAnswers): string {
  // Missing and empty values both print as a dash, hence `||` and not `??`. The lines stay flush
  // left because any indentation would become part of the text.
  return `ЗАЯВЛЕНИЕ О ПРИЁМЕ В ПАЙЩИКИ
Прошу принять меня в ${COOPERATIVE.legalName}.
1. Сведения обо мне
• ФИО: ${contact.full_name || '—'}
• Дата рождения: ${birthDateToInput(contact.birth_date ?? '') || '—'}
• Адрес: ${contact.correspondence_address || '—'}
• Телефон: ${contact.phone ? formatRussianPhoneInput(contact.phone) : '—'}
• Почта: ${contact.email || '—'}
2. Сведения о доходах
• Самостоятельный заработок: ${yesOrNo(income.has_independent_income)}
• Государственные пособия: ${yesOrNo(income.receives_state_benefits)}
• Пенсия: ${yesOrNo(income.receives_pension)}
• Стипендия: ${yesOrNo(income.receives_scholarship)}
3. Документы, которые я принимаю
${DOCUMENT_LINKS.map(({ label }) => `• ${label}`).join('\n')}
4. Согласие
Разрешаю обрабатывать эти сведения для ведения реестра пайщиков и участия в программах.`;
}
