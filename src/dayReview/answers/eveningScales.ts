/*
 * Holds the wording of the evening's scales, looked up by answer key, for both the form and the
 * saved view.
 */
import type { EveningScaleKey } from '@/lib/dayReview/dayReviewAnswers';

interface EveningScale {
  label: string;
  question: string;
  /** What 1 means, and what 5 does. */
  low: string;
  high: string;
}

/**
 * The record type demands an entry for each key, so a new scale won't compile without its wording.
 * A high mark is not always the better one: 5 for hunger means that it strongly swayed the choice
 * of food.
 */
export const eveningScales: Record<EveningScaleKey, EveningScale> = {
  sleep_1_5: {
    label: 'Сон',
    question: 'Насколько сон восстановил?',
    low: 'Не восстановил',
    high: 'Выспался',
  },
  mood_1_5: {
    label: 'Настроение',
    question: 'Как ты чувствовал себя в течение дня?',
    low: 'Тяжело',
    high: 'Спокойно',
  },
  energy_1_5: {
    label: 'Энергия',
    question: 'Хватало ли сил на обычные дела?',
    low: 'Сил почти нет',
    high: 'Сил хватает',
  },
  hunger_1_5: {
    label: 'Голод',
    question: 'Насколько голод влиял на выбор еды?',
    low: 'Не мешал',
    high: 'Сильно влиял',
  },
  nutrition_logged_1_5: {
    label: 'Питание отмечено',
    question: 'Насколько полно заполнен дневник?',
    low: 'Почти ничего',
    high: 'Почти всё',
  },
  day_control_1_5: {
    label: 'Контроль дня',
    question: 'Легко ли было соблюдать план, отмечать еду и находить время для еды и тренировок?',
    low: 'Очень сложно',
    high: 'Легко',
  },
};
