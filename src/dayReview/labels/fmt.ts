/** A whole number with its unit. What is unknown is said to be so, unit and all. */
export const fmt = (value: number | null | undefined, suffix = '') =>
  typeof value === 'number' ? `${Math.round(value)}${suffix}` : 'нет данных';
