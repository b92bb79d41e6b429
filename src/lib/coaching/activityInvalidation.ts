/** How those who change a coached member's day tell whoever holds a copy of it. */

/** Without a day, every day of that member. */
type Listener = (userId: string, day?: string) => void;

const listeners = new Set<Listener>();

export function onActivityInvalidated(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const invalidateActivity: Listener = (userId, day) =>
  listeners.forEach((listener) => listener(userId, day || undefined));
