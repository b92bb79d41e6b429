/*
 * Turns the latest choice into the two texts that confirm it: one sentence under the question, and
 * a receipt with title, body and next step. Both look the choice up by its plain string. An
 * unknown or empty choice gets the general sentence but no receipt. For "partial" and "miss" a
 * known reason rewrites part of the receipt, with words taken from the list of reasons.
 */
import type { IconName } from '@/ui/Icon';
import { missReasonByCode } from './calibrationChoices';

/**
 * Keyed by the values of the ratings and delivery choices. A choice without an entry falls back to
 * the general sentence, so a forgotten one does not show up as an error.
 */
const AFTERWORDS = new Map([
  ['hit', 'Твоя оценка сохранена. Совпадение с ощущениями не доказывает причину.'],
  ['partial', 'Запомнил: часть вывода совпала, но причину или контекст нужно уточнить.'],
  ['miss', 'Запомнил: в похожих днях надо искать другую причину, а не повторять это объяснение увереннее.'],
  ['too_hard', 'Запомнил: тон стоит делать мягче, без ощущения приговора.'],
  ['want_more', 'Запомнил: тебе нужен подробный разбор с основаниями вывода.'],
  ['harder', 'Запомнил: можно говорить жёстче и прямее, без лишней ваты.'],
  ['sport', 'Запомнил: читать день через режим, результат и следующий рабочий ход.'],
  ['calm', 'Запомнил: держать спокойный тон, без драматизации и давления.'],
]);

/** Answers the member's latest choice. */
export const feedbackAfterword = (lastValue: string) =>
  AFTERWORDS.get(lastValue) ?? 'Один ответ помогает карте точнее выбирать тон и глубину следующих разборов.';

type ReceiptTone = 'red' | 'green' | 'violet' | 'champagne';

/**
 * Spread straight into `ReceiptNote`, so these fields are also its props.
 */
export interface Receipt {
  title: string;
  body: string;
  /** What changes from now on. */
  next: string;
  icon: IconName;
  /**
   * Picks the text colour, border and fill together from the looks in the panel.
   */
  tone: ReceiptTone;
}

/**
 * Has no default, unlike the sentences above: before the first choice the panel leaves the note
 * out.
 */
const RECEIPTS = new Map<string, Receipt>([
  [
    'hit',
    {
      title: 'оценка сохранена',
      body: 'Ты отметил, что разбор похож на твой день.',
      next: 'учтём обратную связь в следующих разборах',
      icon: 'target',
      tone: 'green',
    },
  ],
  [
    'partial',
    {
      title: 'гипотеза уточняется',
      body: 'Совпавшая часть останется, а причина и контекст не будут считаться доказанными.',
      next: 'следующий похожий день станет проверкой',
      icon: 'circle-half-full',
      tone: 'champagne',
    },
  ],
  [
    'miss',
    {
      title: 'гипотеза снижена',
      body: 'Похожий повтор не будет автоматически считаться причиной.',
      next: 'следующий разбор проверит другую причину',
      icon: 'close-circle-outline',
      tone: 'red',
    },
  ],
  [
    'too_hard',
    {
      title: 'тон смягчён',
      body: 'Карта сохранит факты и объяснение, но уберёт ощущение приговора.',
      next: 'меньше давления, больше причины',
      icon: 'shield-outline',
      tone: 'champagne',
    },
  ],
  [
    'want_more',
    {
      title: 'глубина повышена',
      body: 'В следующих картах доказательства и границы уверенности будут важнее.',
      next: 'больше улик под сильным выводом',
      icon: 'layers-search',
      tone: 'violet',
    },
  ],
  [
    'harder',
    {
      title: 'тон собран жёстче',
      body: 'Карта будет прямее называть место, где день надо удержать.',
      next: 'меньше обходных формулировок',
      icon: 'fire',
      tone: 'red',
    },
  ],
  [
    'sport',
    {
      title: 'спортивный фильтр включён',
      body: 'Следующие выводы будут читаться через режим, результат и рабочий ход.',
      next: 'меньше морали, больше действия',
      icon: 'dumbbell',
      tone: 'green',
    },
  ],
  [
    'calm',
    {
      title: 'режим спокойнее',
      body: 'Карта сохранит факты, но снизит драму в формулировках.',
      next: 'ровнее тон и один шаг',
      icon: 'weather-night',
      tone: 'violet',
    },
  ],
]);

/** What the service makes of the latest choice. A reason sharpens it where the reading did not fit. */
export function feedbackReceipt(lastValue: string, reasonCode?: string): Receipt | undefined {
  const receipt = RECEIPTS.get(lastValue);
  const reason = missReasonByCode(reasonCode);
  // Covers two cases at once: an unknown choice returns undefined, and a missing or unfamiliar
  // reason leaves the receipt as it is.
  if (!receipt || !reason) return receipt;
  // Title and body stay, and just the next step changes: "partial" with 'missing_context' ends in
  // "карта учтёт уточнение: день был сложнее".
  if (lastValue === 'partial') return { ...receipt, next: `карта учтёт уточнение: ${reason.hint}` };
  // The reason stays in the feedback while the latest choice may be about something else. A "calm"
  // after an explained miss must keep its own receipt.
  if (lastValue !== 'miss') return receipt;
  // Icon and tone stay those of the miss. With 'data_gap' the title is "Мало данных запомнено" and
  // the body ends in "не гадать.", which the panel's test expects word for word. The spread makes
  // a new object, so the shared entry in the map is not changed for later calls.
  return {
    ...receipt,
    title: `${reason.label} запомнено`,
    body: `Карта сохранит тип промаха: ${reason.hint}.`,
    next: 'следующий разбор не повторит эту ошибку',
  };
}
