/** What was typed into a form since it was opened. The other fields may have changed on another phone meanwhile. */
export function changedFields<Form extends object>(typed: Form, opened: Form): Partial<Form> {
  const isChanged = ([name, value]: [string, unknown]) =>
    JSON.stringify(value) !== JSON.stringify(opened[name as keyof Form]);
  return Object.fromEntries(Object.entries(typed).filter(isChanged)) as Partial<Form>;
}
