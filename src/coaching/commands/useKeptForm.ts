import { useEffect, useSyncExternalStore } from 'react';
import { changedFields } from '@/lib/changedFields';
import { forgetForm, type FormPlace, keepForm, keptIn, recallForm, subscribeToForms } from './keptForms';

/**
 * A form whose entries (texts, marks, photos, open parts) outlive its screen's data, until a confirmed save, another
 * member or the end of the app, or longer if the place is on the disk. All screens that show the form share them. What
 * wasn't entered is as in `stored`, the newest that the service has.
 */
export function useKeptForm<Form extends object>(place: FormPlace, stored: Form) {
  const kept = useSyncExternalStore(subscribeToForms, () => keptIn(place));
  const { owner, object, onDisk } = place;
  useEffect(() => void recallForm({ owner, object, onDisk }), [owner, object, onDisk]);
  const form: Form = { ...stored, ...kept?.entered };
  const news = changedFields(stored, { ...stored, ...kept?.replaced });

  return {
    form,
    /** The service has got something else meanwhile where something was entered: say so, a save replaces it. */
    isChangedElsewhere: Object.keys(changedFields(news, form)).length > 0,
    /** Give it nothing but what the member has touched. */
    change(changes: Partial<Form>) {
      const { entered, replaced } = keptIn(place) ?? {};
      const before = Object.keys(changes).map((field) => [field, stored[field as keyof Form]]);
      keepForm(place, { ...entered, ...changes }, { ...Object.fromEntries(before), ...replaced });
    },
    /** Should the service refuse what has waited, that may be all there is of what was entered before a restart. */
    restore(waited: Partial<Form>) {
      const { entered = {}, replaced } = keptIn(place) ?? {};
      const fields = Object.keys(waited);
      if (fields.some((field) => field in entered)) return;
      const unknown = Object.fromEntries(fields.map((field) => [field, null]));
      keepForm(place, { ...entered, ...waited }, { ...replaced, ...unknown });
    },
    /** Call it after the save is confirmed, and when the member closes the form for good. */
    forget: () => forgetForm(place),
  };
}
