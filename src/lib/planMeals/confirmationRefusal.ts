import { firstText, readPath, readRecord } from '@/lib/read';

/** For an alert; null when the meal's confirmation failed for no reason of its own. */
export function confirmationRefusal(
  error: unknown,
  confirmedElsewhere: string,
): [title: string, message: string] | null {
  const { status } = readRecord(error);
  const code = firstText(readPath(error, 'code'), readPath(error, 'detail.code'));
  if (status === 409 || code === 'meal_already_confirmed_elsewhere') {
    return ['Нужно выбрать один вариант', confirmedElsewhere];
  }
  if (status === 422 && code === 'future_meal_confirmation_not_allowed') {
    return [
      'Это будущий день',
      'Будущие дни можно редактировать как план, но отмечать приём как съеденный можно только сегодня.',
    ];
  }
  return null;
}
