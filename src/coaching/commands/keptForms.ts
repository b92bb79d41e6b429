import { createStore } from '@/lib/createStore';
import { onClear } from '@/lib/session/memberData';

/** Which form it is, and which state of its object the member saw while filling it in. */
export interface FormPlace {
  owner: string;
  /** Such as `report ${workoutId}`. */
  object: string;
  revision: number | string;
}

/** A screen that left the foreground drops its data and its forms. What was entered waits here, in memory. */
const forms = createStore<ReadonlyMap<string, { revision: FormPlace['revision']; entered: object }>>(
  new Map(),
);
onClear('answers', () => forms.set(new Map()));

const keyOf = ({ owner, object }: FormPlace) => JSON.stringify([owner, object]);

/** Undefined when nothing was entered, or the object has changed since. */
export function enteredIn(place: FormPlace): object | undefined {
  const kept = forms.get().get(keyOf(place));
  return kept?.revision === place.revision ? kept.entered : undefined;
}

export const keepForm = (place: FormPlace, entered: object) =>
  forms.set(new Map(forms.get()).set(keyOf(place), { revision: place.revision, entered }));

/** Leaves what has been entered since into a newer state of the object. */
export function forgetForm(place: FormPlace) {
  if (!enteredIn(place)) return;
  const others = new Map(forms.get());
  others.delete(keyOf(place));
  forms.set(others);
}

export const subscribeToForms = forms.subscribe;
