/*
 * Keeps the income questions with a wording for each answer, and joins the chosen wordings into
 * one sentence of the application.
 */
import type { IncomeAnswers } from '@/lib/membership/membershipClient';

/**
 * The order is that of the sentence: the first entry's wordings begin with a capital letter, the
 * others continue after a comma.
 */
export const INCOME_QUESTIONS = [
  {
    name: 'has_independent_income',
    label: 'Есть самостоятельный заработок',
    yes: 'Имею самостоятельный заработок',
    no: 'Самостоятельного заработка не имею',
  },
  {
    name: 'receives_state_benefits',
    label: 'Получаю государственные пособия',
    yes: 'получаю государственные пособия',
    no: 'государственные пособия не получаю',
  },
  { name: 'receives_pension', label: 'Получаю пенсию', yes: 'получаю пенсию', no: 'пенсию не получаю' },
  {
    name: 'receives_scholarship',
    label: 'Получаю стипендию',
    yes: 'получаю стипендию',
    no: 'стипендию не получаю',
  },
] as const;

/**
 * Compares with undefined, because false is an answer too.
 */
export const isAnswered = (answers: Partial<IncomeAnswers>): answers is IncomeAnswers =>
  INCOME_QUESTIONS.every(({ name }) => answers[name] !== undefined);

/**
 * With only the first answer true it gives "Имею самостоятельный заработок, государственные
 * пособия не получаю, пенсию не получаю, стипендию не получаю."
 */
export function buildIncomeStatementRu(answers: Partial<IncomeAnswers>): string {
  if (!isAnswered(answers)) return 'Укажите сведения для заявления.';
  return `${INCOME_QUESTIONS.map(({ name, yes, no }) => (answers[name] ? yes : no)).join(', ')}.`;
}
