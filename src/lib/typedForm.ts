import type { StoreName } from './memberStores';
import { createStoredRecord, type Fields, type RecordRules, type Scope } from './storedRecord';

/**
 * What a member has typed into a form and not saved yet. It outlives a killed app and goes with its member. The scope
 * tells forms of one kind apart that may be half-filled at the same time, such as two recipes.
 */
export function createTypedForm<Form extends Fields>(name: StoreName, rules: RecordRules<Form>) {
  const record = createStoredRecord(name, rules);
  /**
   * Writes that have not begun. Each takes along what is typed until it does, so a slow disk gets no queue. After a
   * removal it takes no more, or that would be removed as well.
   */
  const waiting = new Map<string, { form: Form }>();
  const placeOf = (userId: string, scope: Scope) => JSON.stringify([userId, ...scope]);

  return {
    read: record.read,

    /** Call it at every change. */
    keep(userId: string, form: Form, ...scope: Scope): void {
      const place = placeOf(userId, scope);
      const begun = waiting.get(place);
      if (begun) return void (begun.form = form);
      const mine = { form };
      const leave = () => void (waiting.get(place) === mine && waiting.delete(place));
      waiting.set(place, mine);
      const take = () => {
        leave();
        return mine.form;
      };
      void record.update(userId, take, ...scope).then(leave);
    },

    /** Once the form is saved or given up. */
    drop(userId: string, ...scope: Scope): void {
      waiting.delete(placeOf(userId, scope));
      void record.remove(userId, ...scope);
    },

    /** The same where another form may have taken its place, which stays. */
    dropIf(userId: string, isIt: (form: Form) => boolean, ...scope: Scope): void {
      waiting.delete(placeOf(userId, scope));
      void record.update(userId, (stored) => (stored && !isIt(stored) ? stored : null), ...scope);
    },
  };
}
