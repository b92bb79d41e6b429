/** What was typed into a form since it was opened. The other fields may have changed on another phone meanwhile. */
export function changedFields<Form extends object>(typed: Form, opened: Form): Partial<Form> {
  const isChanged = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(opened[name as keyof Form]);
  return Object.fromEntries(Object.entries(typed).filter(isChanged)) as Partial<Form>;
}

/** Under a field whose stored value has changed while another one was being typed. */
export const changedElsewhereText = (stored?: string) =>
  stored?.trim() ? `В профиле уже другое: ${stored}. Сохранится ваш вариант.` : undefined;

/** For a save that has just found this out. The next one goes through. */
export const CHANGED_ELSEWHERE = [
  'Уже изменено на другом устройстве',
  'Пока вы правили, то же самое изменили в другом месте. Сохраните ещё раз, если нужен ваш вариант.',
] as const;
