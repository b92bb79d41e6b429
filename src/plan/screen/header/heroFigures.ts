/*
 * Turns targets, eaten amounts and profile fields into the finished texts and percentages of the
 * header. Each function has its own wording for absent data, so the components can print the
 * result without checking it.
 */
import { clamp } from '@/lib/numbers';
import { getExperienceStr, getGoalStr } from '../../profileParams';
import type { MealStructure } from '../../state/planTabState';

/** One of the day's four targets, and how much of it the confirmed food covers. */
export interface HeroFigure {
  text: string;
  spoken: string;
  /** Both in percent of the figure's height. */
  fillWidth: number;
  overflowHeight: number;
  isOver: boolean;
}

/** A smaller excess could not be seen. */
const LEAST_OVERFLOW = 10;

const SPOKEN = {
  kcal: { name: 'Калории', unit: 'ккал' },
  protein: { name: 'Белки', unit: 'г' },
  fat: { name: 'Жиры', unit: 'г' },
  carbs: { name: 'Углеводы', unit: 'г' },
};

export function heroFigureOf(
  nutrient: keyof typeof SPOKEN,
  exactTarget: number,
  exactActual: number | null,
): HeroFigure {
  const { name, unit } = SPOKEN[nutrient];
  // Both sides are rounded before they are compared, so the flag agrees with the whole numbers
  // that are spoken: 200.4 of 200 is not over.
  const target = Math.round(exactTarget);
  const actual = Math.round(exactActual ?? 0);
  // Written as a negation so that NaN lands here too, as does a target such as 0.4 that rounds to
  // 0. The divisions below rely on a positive target.
  if (!(target > 0)) {
    return { text: '—', spoken: `${name}: цель не задана`, fillWidth: 0, overflowHeight: 0, isOver: false };
  }
  const isOver = actual > target;
  return {
    text: String(target),
    spoken:
      exactActual === null
        ? `${name}: цель ${target} ${unit}`
        : `${name}: ${actual} из ${target} ${unit}${isOver ? ', больше цели' : ''}`,
    fillWidth: clamp((actual / target) * 100, 0, 100),
    overflowHeight: isOver ? clamp(((actual - target) / target) * 100, LEAST_OVERFLOW, 100) : 0,
    isOver,
  };
}

export function goalLineOf(profile: unknown): string {
  return `${getGoalStr(profile) || 'цель не задана'} · ${getExperienceStr(profile) || 'уровень не задан'}`;
}

/**
 * Zero counts as absent, just like null.
 */
export function mealLabelsOf({ mealsPerDay, windowHours, eatingWindowLabel }: MealStructure) {
  return {
    mealsLabel: mealsPerDay ? `${mealsPerDay} приёма` : 'приёмы',
    windowLabel: windowHours ? `${windowHours} ч` : eatingWindowLabel || 'режим',
  };
}
