import { clock } from '@/lib/clock';
import { COOPERATIVE } from '@/lib/cooperative';
import type { IncomeAnswers } from '@/lib/membership/membershipClient';
import { formatMoment } from '../formatMoment';
import { applicationIdOf, type CabinetState, type CabinetView, formOf, viewOf } from './cabinetData';
import { buildIncomeStatementRu, INCOME_QUESTIONS } from './income';

const STATUS_WORDS: Partial<Record<CabinetView, string>> = { member: 'member', pending: 'submitted' };

const orDash = (text: string) => text.trim() || '—';

function answerWord(answer: boolean | undefined) {
  if (answer === undefined) return '—';
  return answer ? 'Да' : 'Нет';
}

export function buildDraftApplicationText(state: CabinetState, answers: Partial<IncomeAnswers>): string {
  const form = formOf(state);
  const name = orDash(form.fullName);
  const born = orDash(form.isBirthDateGuessed ? '' : form.birthDate);
  const ids = `ID заявления: ${applicationIdOf(state) || 'будет присвоен при подаче'}\nID пользователя: ${orDash(state.userId)}`;
  const now = formatMoment(clock.now(), 'ru-RU');
  const { bank } = COOPERATIVE;

  return `ЗАЯВЛЕНИЕ О ПРИЁМЕ В ПАЙЩИКИ
Электронный документ, составленный в приложении Кооператива.
Включает согласия и поручения заявителя.
Кооператив: ${COOPERATIVE.legalName}
Приложение: Velmolab
${ids}
Статус заявления: ${STATUS_WORDS[viewOf(state)] ?? 'draft'}

1) Просьба о приёме
Я, ${name}, дата рождения ${born}, прошу принять меня в пайщики.
• ФИО: ${name}
• Дата рождения: ${born}
• Адрес для корреспонденции: ${orDash(form.correspondenceAddress)}
• Телефон: ${orDash(form.phone)}
• E-mail: ${orDash(form.email)}

2) Социальное положение и доходы
${INCOME_QUESTIONS.map((question) => `• ${question.label}: ${answerWord(answers[question.name])}`).join('\n')}
${buildIncomeStatementRu(answers)}
Об изменении этих сведений обязуюсь сообщать.

3) Документы Кооператива
Мне известны и для меня обязательны:
• Устав;
• Регламент;
• положение об электронных документах;
• правовой режим платежей;
• правила целевых программ;
• решения органов Кооператива.

4) Взносы
Мне понятны различия между вступительным, паевыми, членскими и целевыми взносами. Обязуюсь вносить их в срок.

5) Уведомления
Соглашаюсь получать уведомления в приложении, по SMS и по почте. Они считаются полученными на следующий день после отправки.

6) Электронные документы
Признаю действия в моём аккаунте простой электронной подписью, а записи журнала Кооператива — их доказательством.

7) Участие в хозяйственной деятельности
Буду участвовать в ней через программы, которые выберу в приложении.

8) Кооперативный участок
Прошу отнести меня к участку по месту жительства или по выбранной программе.

9) Поручение о зачёте
Поручаю засчитывать поступающие паевые взносы в счёт членских в пределах годового лимита, установленного общим собранием.

10) Персональные данные
Разрешаю обрабатывать мои данные для ведения реестра, расчётов и доставки.

11) Подтверждение подачи
Дата и время: ${now}
${ids}

12) Электронная подпись
${name}, ${now}

${COOPERATIVE.shortName}
${COOPERATIVE.legalAddress}
Почта: ${COOPERATIVE.supportEmail}
ИНН ${COOPERATIVE.inn}, ОГРН ${COOPERATIVE.ogrn}
Расчётный счёт ${bank.account} в ${bank.name}, БИК ${bank.bik}, корр. счёт ${bank.correspondentAccount}`;
}
