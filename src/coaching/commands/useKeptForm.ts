import { useSyncExternalStore } from 'react';
import { enteredIn, forgetForm, type FormPlace, keepForm, subscribeToForms } from './keptForms';

/**
 * A form whose entries (texts, marks, photos, open parts) outlive its screen's data, until a confirmed save, another
 * member or the end of the app. All screens that show the form share them.
 */
export function useKeptForm<Form extends object>(place: FormPlace, initial: Form) {
  const entered = useSyncExternalStore(subscribeToForms, () => enteredIn(place)) as Partial<Form> | undefined;

  return {
    form: { ...initial, ...entered },
    change: (changes: Partial<Form>) => keepForm(place, { ...enteredIn(place), ...changes }),
    /** Call it after the save is confirmed, and when the member closes the form for good. */
    forget: () => forgetForm(place),
  };
}
