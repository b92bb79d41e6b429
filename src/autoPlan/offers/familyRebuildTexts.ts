/*
 * Chooses the wording for a family rebuild from the scope of the offer: tomorrow's meals, the
 * member's own portions or the shared meals. One call yields both the question asked beforehand
 * and the two possible reports afterwards, and the caller picks the whole or the partial one by
 * the day's macro audit.
 */
import type { InventoryOffer } from './inventoryOffer';

const TOMORROW = {
  question: 'Собрать завтрашний рацион?',
  promise: (meals: string) =>
    `Обновлю завтрашние семейные приёмы «${meals}» из доступных остатков. Сегодняшние подтверждённые приёмы не изменятся.`,
  title: 'Завтрашний рацион собран',
  wholly: 'Завтрашние семейные приёмы пересобраны из доступных остатков с учётом дневных целей.',
};

const OWN_PORTIONS = {
  question: 'Подстроить оставшиеся приёмы?',
  promise: (meals: string) =>
    `Обновлю только ваши приёмы «${meals}». Подтверждённые, более ранние и порции других участников не изменятся.`,
  title: 'Оставшиеся приёмы подстроены',
  wholly: 'Ваши оставшиеся приёмы подстроены с учётом уже подтверждённой еды.',
};

const SHARED_MEALS = {
  question: 'Пересобрать для семьи?',
  promise: (meals: string) =>
    `Обновлю общие семейные приёмы «${meals}» из купленных продуктов. Закупку и будущие дни не трогаю.`,
  title: 'Семейный рацион обновлён',
  wholly: 'Несъеденные семейные приёмы пересобраны из купленных продуктов с учётом оставшихся КБЖУ.',
};

/** What the member is asked before a family's rebuild, and told after it. */
export function familyRebuildTexts(offer: InventoryOffer) {
  const { nextDayScope, memberScopedFamilyRebuild: isOwn } = offer;
  const ofToday = isOwn ? OWN_PORTIONS : SHARED_MEALS;
  // Tomorrow takes precedence over own portions. The button does not follow this: an offer with
  // both flags asks tomorrow's question but is confirmed with «Подстроить».
  const { question, promise, title, wholly } = nextDayScope ? TOMORROW : ofToday;
  const partly = nextDayScope
    ? 'Безопасные замены на завтра применены, но полностью свести КБЖУ из доступных остатков не получилось. Рацион сохранён как частичный вариант с предупреждением.'
    : offer.gapsText ||
      'Оставшиеся приёмы подстроены частично. На экране показано, что ещё нужно добрать по КБЖУ.';
  // The title also serves to recognise a question that is already open. An empty warning is
  // filtered out, so the message does not end in blank lines.
  return {
    question: {
      title: question,
      message: [promise(offer.mealsText), offer.warningsText].filter(Boolean).join('\n\n'),
      button: isOwn ? 'Подстроить' : 'Пересобрать',
    },
    done: { title, wholly, partly },
  };
}
