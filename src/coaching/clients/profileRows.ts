/*
 * Turns the basic data and the goal of a profile into five rows of Russian text, in a fixed order
 * and with a row even for what is unknown.
 */
import { readText } from '@/lib/read';
import type { WardProfileProjection } from './createDataClient';

const LABELS = new Map([
  ['male', 'Мужской'],
  ['m', 'Мужской'],
  ['female', 'Женский'],
  ['f', 'Женский'],
  ['lose', 'Снижение веса'],
  ['loss', 'Снижение веса'],
  ['gain', 'Набор массы'],
  ['recomp', 'Рекомпозиция'],
  ['maintain', 'Поддержание'],
]);

/** A ward's profile as the trainer reads it: pairs of label and value. */
export function profileRows({
  basic,
  goal,
}: Pick<WardProfileProjection, 'basic' | 'goal'>): [label: string, value: string][] {
  return [
    ['Пол', shown(basic.gender)],
    ['Возраст', shown(basic.age)],
    ['Рост', shown(basic.height, ' см')],
    ['Вес', shown(basic.weight, ' кг')],
    ['Цель', shown(goal.goal)],
  ];
}

function shown(value: unknown, unit = ''): string {
  const text = readText(value);
  // Lower case serves the lookup only: "LOSE" becomes "Снижение веса", while a word without a
  // label keeps its own case. An empty text gets no unit.
  return text ? `${LABELS.get(text.toLowerCase()) ?? text}${unit}` : 'Не указано';
}
