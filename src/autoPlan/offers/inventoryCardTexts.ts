/*
 * Turns an inventory offer and the raw hint into the Russian texts of its card and its button. The
 * mode picks the text set first: personal texts serve every personal offer, while family texts
 * split by whether the offer is ready or held. The chosen body then gets the offer's warnings, and
 * the footer gets a lead for the right day. Readiness and scope are read from the offer and not
 * worked out again, so card and button agree when both are given the same offer.
 */
import { firstText, type JsonRecord, readRecord, readText, readTexts } from '@/lib/read';
import type { InventoryOffer } from './inventoryOffer';

const ONLY_BY_BUTTON = 'Ничего не меняю без кнопки.';

const rebuildWhen = ({ nextDayScope }: InventoryOffer) =>
  nextDayScope ? 'Пересобрать завтра:' : 'Пересобрать сегодня:';

export function inventoryCardTexts(offer: InventoryOffer, hint: JsonRecord, familyMode: boolean) {
  // Readiness chooses only between the family texts. A held personal offer keeps its personal
  // texts, and just the button label tells that it cannot be applied.
  const forFamily = offer.isReady ? readyFamilyTexts : heldFamilyTexts;
  const { title, body, footer } = (familyMode ? forFamily : personalTexts)(offer, hint);
  // A footer "Остаток дня: Обед." leaves as "Пересобрать сегодня: Обед."; the pattern is anchored,
  // so the same words further on stay. Dropping empty parts before joining avoids a trailing space
  // when there are no warnings.
  return {
    title,
    text: [body, offer.warningsText].filter(Boolean).join(' '),
    footer: footer.replace(/^Остаток дня:/, rebuildWhen(offer)),
  };
}

export function inventoryButtonLabel(offer: InventoryOffer, familyMode: boolean): string {
  const meals = offer.mealsText.toLowerCase();
  if (!offer.isReady) return offer.nothingToReplace ? 'Замены не нужны' : 'Нет безопасной пересборки';
  if (!familyMode) return `Применить пересборку: ${meals}`;
  // Tomorrow is tested before the member's own scope, as in `readyFamilyTexts`; an offer with both
  // flags must speak of tomorrow in both places.
  if (offer.nextDayScope) return `Собрать на завтра: ${meals}`;
  return offer.memberScopedFamilyRebuild ? 'Подстроить оставшиеся приёмы' : `Пересобрать для семьи: ${meals}`;
}

function personalTexts(offer: InventoryOffer, { hint, meal_titles }: JsonRecord) {
  const { title, body, footer } = readRecord(hint);
  // The titles come as a list or as one text. When there are any, they replace the hint's own
  // footer, which otherwise comes before the default.
  const titles = Array.isArray(meal_titles) ? readTexts(meal_titles).join(', ') : readText(meal_titles);
  return {
    title: firstText(
      title,
      offer.nextDayScope ? 'Завтра можно пересобрать из остатков' : 'Сегодня можно пересобрать из купленного',
    ),
    body: firstText(
      body,
      'Закупка уже зафиксирована. Если менять остаток дня, лучше пересобрать приём из купленных продуктов, без новых позиций в список.',
    ),
    footer: titles ? `${rebuildWhen(offer)} ${titles}. ${ONLY_BY_BUTTON}` : firstText(footer, ONLY_BY_BUTTON),
  };
}

function readyFamilyTexts(offer: InventoryOffer) {
  const meals = `${offer.mealsText}. ${ONLY_BY_BUTTON}`;
  if (offer.nextDayScope) {
    return {
      title: 'Завтрашний семейный рацион',
      body: 'Сегодняшний день завершён. Могу пересобрать завтрашние семейные приёмы из доступных остатков продуктов.',
      footer: `${rebuildWhen(offer)} ${meals}`,
    };
  }
  if (offer.memberScopedFamilyRebuild) {
    return {
      title: 'Можно подстроить остаток дня',
      body: 'Подстрою только ваши последующие неподтверждённые приёмы. Подтверждённые и более ранние пропущенные приёмы не изменятся.',
      footer: `Подстроить: ${meals}`,
    };
  }
  return {
    title: 'Семейный рацион: можно пересобрать',
    body: 'Вижу купленные продукты и неподтверждённый приём. Могу пересобрать общий семейный рацион на сегодня, чтобы у всех участников осталась одна версия меню.',
    footer: `${rebuildWhen(offer)} ${meals}`,
  };
}

function heldFamilyTexts(offer: InventoryOffer, { hint }: JsonRecord) {
  const title = offer.nextDayScope
    ? 'Завтрашний рацион из остатков'
    : 'Семейный рацион: только предупреждение';
  // Set for tomorrow's scope alone, so the title above is then the one for tomorrow. Only this
  // case uses the hint's texts; other held family offers show fixed ones.
  if (offer.nothingToReplace) {
    const { body, footer } = readRecord(hint);
    return {
      title,
      body: firstText(body, 'Завтрашний рацион уже помещается в доступные остатки. Замены не нужны.'),
      footer: firstText(footer, 'Завтрашний рацион уже помещается в доступные остатки.'),
    };
  }
  return {
    title,
    body: 'Вижу купленные продукты и неподтверждённые приёмы, но не буду менять личный план поверх семейного меню. Для семьи пока не готов безопасный общий вариант пересборки.',
    footer: 'Показываю сигнал в AI-планере, но ничего не применяю автоматически.',
  };
}
