/*
 * Builds a fixed sample week of seven rows whose texts bend to the member's profile. The goal
 * decides Tuesday's activity and whether Monday has something to eat after training; the
 * experience changes only the notes on the strength days. Goal and experience are matched by parts
 * of words, and a profile that matches none still gets the full week.
 */
import { getExperienceStr, getGoalStr } from '../profileParams';
import type { DayRow } from './planTabState';

const CARBS = { name: 'Амилопектин Velmo', grams: 30 };
const GAINER = { name: 'Zelvoro Calories гейнер', grams: 100 };
/**
 * Wednesday and Friday use this very object, and Monday's copy shares its items list. Changing it
 * in place would therefore alter several days, and the weeks built later as well.
 */
const BEFORE_TRAINING = { title: 'Перед тренировкой', items: [CARBS] };

/**
 * Reps have to be text, because ranges such as '6–10' stand beside a plain '10'.
 */
const lift = (name: string, sets: string, reps: string, restSec: number) => ({ name, sets, reps, restSec });
/**
 * Rest days go through this too, with a walk or plain rest as the item, so each of the seven rows
 * has a workout with one block.
 */
const block = (title: string, ...items: object[]) => ({ blocks: [{ title, items }] });

/** A week without dates, for a member who has a profile but no plan. */
export function buildWeekPlan(profile: unknown): DayRow[] {
  const goal = getGoalStr(profile).toLowerCase();
  // Word stems cover the different endings: 'похудение' matches by 'пох' and 'сушка' by 'суш'.
  // Muscle gain is tested apart from this, so a goal naming both gets cardio on Tuesday and the
  // gainer on Monday.
  const isCutting = /пох|суш/.test(goal);
  const isBeginner = getExperienceStr(profile).toLowerCase().includes('нович');
  const strengthNote = isBeginner ? '45–60 мин' : '60–75 мин';

  return [
    {
      day: 'Пн',
      title: 'Силовая A (тело)',
      note: isBeginner ? '45–60 мин, техника' : strengthNote,
      meals: [
        { ...BEFORE_TRAINING, caloriesHint: '≈114 ккал, 27 г углеводов' },
        { title: 'После тренировки', items: goal.includes('набор') ? [GAINER] : [] },
      ],
      workout: block(
        'Силовая',
        lift('Жим лёжа', '4', '6–10', 120),
        lift('Тяга верхнего блока', '4', '8–12', 90),
        lift('Присед', '3', '8–10', 120),
      ),
      motivation: 'Сила строится сегодня — результат завтра.',
    },
    {
      day: 'Вт',
      title: isCutting ? 'Ходьба / кардио' : 'Активное восстановление',
      note: isCutting ? '30–45 мин' : '20–30 мин',
      meals: [],
      workout: block(
        'Активность',
        isCutting
          ? { name: 'Ходьба быстрым шагом', note: 'Пульс 110–130, ровный темп' }
          : { name: 'Лёгкая прогулка', note: 'Без закисления, восстановление' },
      ),
    },
    {
      day: 'Ср',
      title: 'Силовая B (тело)',
      note: strengthNote,
      meals: [BEFORE_TRAINING],
      workout: block(
        'Силовая',
        lift('Тяга штанги в наклоне', '4', '6–10', 120),
        lift('Жим гантелей', '4', '8–12', 90),
        lift('Выпады', '3', '10', 90),
      ),
    },
    {
      day: 'Чт',
      title: 'Отдых',
      note: 'Шаги 6–10 тыс',
      meals: [],
      workout: block('Отдых', { name: 'Прогулка', note: 'Свободный темп, без нагрузки' }),
    },
    {
      day: 'Пт',
      title: 'Силовая C (тело)',
      note: strengthNote,
      meals: [BEFORE_TRAINING],
      workout: block(
        'Силовая',
        lift('Жим ногами', '4', '10–12', 120),
        lift('Разведения плеч', '3', '12–15', 60),
        lift('Пресс', '3', '15–20', 45),
      ),
    },
    {
      day: 'Сб',
      title: 'Лёгкая активность',
      note: '20–30 мин',
      meals: [],
      workout: block('Восстановление', { name: 'Прогулка / растяжка', note: 'Снять напряжение' }),
    },
    {
      day: 'Вс',
      title: 'Полный отдых',
      note: 'Сон, вода, восстановление',
      meals: [],
      workout: block('Отдых', {
        name: 'Ничего не делать',
        note: 'Отдых — это рост. Чтобы потом пожать больше.',
      }),
      motivation: 'Отдых — не слабость. Это часть прогресса.',
    },
  ];
}
