/*
 * Gives a reviewed day one of six kinds, and with it the ready texts that the reading of the day
 * is built from. `kindOf` walks `KINDS` from the top and takes the first entry whose `fits` holds,
 * so the order of the list is part of the logic. Some texts are true only because the entries
 * above them have already taken the other days. `OWN_VERSIONS` holds the labels for the
 * explanation that the member picks, and each kind names the one that agrees with it.
 */
import type { EveningAnswers } from '../evenings';
import type { Tone } from './findings';
import type { ReviewedDay } from './reviews';

/**
 * `NonNullable` strips the case of no answer, so the `Record` below needs a label for each real
 * choice and none for a missing one.
 */
type OwnVersion = NonNullable<EveningAnswers['self_hypothesis']>;

export const OWN_VERSIONS: Record<OwnVersion, string> = {
  resource: 'Сон и энергия',
  food_rhythm: 'Время и состав еды',
  movement_training: 'Движение или тренировка',
  logistics: 'Работа и логистика',
  unsure: 'Пока не уверен',
};

/**
 * `fits` isn't part of this type: callers get the texts, and the choice of a kind stays within
 * `kindOf`.
 */
export interface DayKind {
  id: string;
  title: string;
  tone: Tone;
  /** The member's version that would say the same. */
  version: OwnVersion;
  headline: string;
  reason: string;
  advice: string;
  driver: string;
  risk: string;
  leverage: string;
  hiddenCost: string;
  notes: [string, string];
}

/** The first that fits names the day. */
const KINDS: (DayKind & { fits(day: ReviewedDay): boolean })[] = [
  {
    id: 'unseen',
    // Has to come first. With no meal logged, a later kind such as `steady` could otherwise claim
    // that no gaps were seen, when in fact nothing is known about the food.
    fits: ({ evidence }) => evidence.nutrition.confirmed_meals_count === 0,
    title: 'День без записей о еде',
    tone: 'personal',
    version: 'unsure',
    headline: 'О самочувствии известно больше, чем о еде',
    reason: 'За день не отмечено ни одного приёма пищи. Вывод держится только на твоих ответах.',
    advice: 'Завтра отметь хотя бы завтрак и ужин. По ним уже видно, как еда связана с голодом.',
    driver: 'Фактов о еде нет',
    risk: 'Легко принять догадку за причину',
    leverage: 'Две отметки за день',
    hiddenCost: 'Без записей похожие дни не с чем сравнить.',
    notes: [
      'Отмечай еду сразу: вечером детали забываются.',
      'Готовый план можно подтвердить одним нажатием.',
    ],
  },
  {
    id: 'short_sleep',
    // Stands above the kinds about food and training, so a day with a sleep mark of 2, sweets and
    // a workout is named after the sleep. The sweets and the workout still appear among its
    // findings.
    fits: ({ answers }) => answers.sleep_1_5 <= 2,
    title: 'День после короткого сна',
    tone: 'warn',
    version: 'resource',
    headline: 'День начался с нехватки сна',
    reason: 'Сон почти не восстановил. После таких ночей аппетит часто выше, а сил выбирать еду меньше.',
    advice: 'Ляг сегодня на час раньше. Завтрак реши с вечера, чтобы утром не выбирать.',
    driver: 'Сна не хватило на обычный день',
    risk: 'К вечеру тянет к быстрой еде',
    leverage: 'Еда, готовая заранее',
    hiddenCost: 'Вторая короткая ночь подряд обычно тяжелее первой.',
    notes: ['Держи под рукой сытный перекус с белком.', 'После обеда лучше обойтись без кофе.'],
  },
  {
    id: 'sweets',
    // Comes before `missed_meals`, so a day with both sweets and a skipped meal is a day of
    // sweets.
    fits: ({ evidence }) => evidence.nutrition.fast_carb_examples.length > 0,
    title: 'День со сладким',
    tone: 'hot',
    version: 'food_rhythm',
    headline: 'В рационе дня было сладкое',
    reason: 'Сладкое даёт много энергии и ненадолго насыщает, поэтому голод может вернуться раньше.',
    advice: 'Завтра оставь сладкое на конец обеда. После сытной еды хватает меньшей порции.',
    driver: 'Сладкое сверх привычной еды',
    risk: 'Голод возвращается раньше обычного',
    leverage: 'Белок в том же приёме',
    hiddenCost: 'Сладкое легко вытесняет еду, в которой есть белок и клетчатка.',
    notes: [
      'Не вычитай сладкое из следующего приёма: ешь по плану.',
      'Купи фрукты: они сладкие, но насыщают дольше.',
    ],
  },
  {
    id: 'missed_meals',
    // Reached with at least one meal logged, which is why the text speaks of a part of the food. A
    // day without any was taken by `unseen`.
    fits: ({ missingMeals }) => missingMeals.length > 0,
    title: 'День с пропуском в еде',
    tone: 'warn',
    version: 'logistics',
    headline: 'В записях о еде есть пропуск',
    reason: 'Часть еды не отмечена. Если её и правда не было, голод к вечеру понятен.',
    advice: 'Собери завтра еду с собой. Если день занят, отметь хотя бы то, что удалось съесть.',
    driver: 'Приём пищи выпал из дня',
    risk: 'Вечером легко съесть больше, чем хочется',
    leverage: 'Еда, которую можно взять с собой',
    hiddenCost: 'Пропуск в записях и пропуск еды выглядят одинаково.',
    notes: ['Контейнер с едой выручает в дороге.', 'Поставь напоминание на середину дня.'],
  },
  {
    id: 'training',
    // The reason states that no gaps in food are seen. That holds because `missed_meals` stands
    // above; moving this entry up would make the text false on some days.
    fits: ({ evidence }) => evidence.training.completed,
    title: 'Тренировочный день',
    tone: 'good',
    version: 'movement_training',
    headline: 'Тренировка нашла место в обычном дне',
    reason: 'Занятие сделано, пропусков в еде не видно. Нагрузка получила поддержку.',
    advice: 'Завтра дай телу восстановиться: сон, вода и обычная прогулка. Порции не урезай.',
    driver: 'Нагрузка и еда идут вместе',
    risk: 'Экономить на еде после тренировки',
    leverage: 'Сытный приём после занятия',
    hiddenCost: 'Усталость иногда приходит только на второй день.',
    notes: ['Собери сумку для зала с вечера.', 'После занятия поешь в течение двух часов.'],
  },
  {
    id: 'steady',
    // Catches what is left and must stay last, as anything after it would never be reached. Its
    // claim of no gaps and no sweets rests on the checks above.
    fits: () => true,
    title: 'Ровный день',
    tone: 'good',
    version: 'unsure',
    headline: 'День прошёл ровно',
    reason: 'Пропусков в еде не видно, сладкого не было.',
    advice: 'Повтори завтра то же расписание. Ровные дни показывают, что тебе подходит.',
    driver: 'Привычный распорядок',
    risk: 'Менять сразу несколько вещей',
    leverage: 'То же время еды',
    hiddenCost: 'Такие дни легко забыть, хотя именно они держат результат.',
    notes: ['Запомни, что было на обед: это рабочий вариант.', 'Приготовь две порции сразу.'],
  },
];

/**
 * For sleep 4, one logged meal, no sweets and one missing meal, the first three tests fail and
 * `missed_meals` is returned, whether or not a workout was done.
 */
export function kindOf(day: ReviewedDay): DayKind {
  const kind = KINDS.find(({ fits }) => fits(day));
  // `find` may return undefined as far as the compiler knows. The throw narrows the type, and
  // would fire if the catch-all entry were removed or narrowed.
  if (!kind) throw new Error('The last kind fits every day');
  return kind;
}
