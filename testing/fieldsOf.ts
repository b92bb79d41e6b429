const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/** The paths to every field of a record and of those within it. One entry speaks for its list. */
export function fieldsOf(value: unknown, path: string[] = []): string[][] {
  if (Array.isArray(value)) return value.slice(0, 1).flatMap((entry) => fieldsOf(entry, [...path, '0']));
  if (!isObject(value)) return [];
  return Object.entries(value).flatMap(([name, inner]) => [
    [...path, name],
    ...fieldsOf(inner, [...path, name]),
  ]);
}
