import { createStore } from '@/lib/createStore';
import { onClear } from '@/lib/session/memberData';
import { watchMember } from '@/lib/session/memberTurn';
import type { TypedForms } from './typedForms';

/** Which form it is, and which state of its object the member saw while filling it in. */
export interface FormPlace {
  owner: string;
  /** Such as `report ${workoutId}`. */
  object: string;
  revision: number | string;
  /** Where the form outlives a closed app as well. */
  onDisk?: TypedForms;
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

const hold = (place: FormPlace, entered: object) =>
  forms.set(new Map(forms.get()).set(keyOf(place), { revision: place.revision, entered }));

export function keepForm(place: FormPlace, entered: object) {
  hold(place, entered);
  place.onDisk?.keep(place.owner, place.object, String(place.revision), entered);
}

/** Call it when the form is first shown: the app may have been closed since. */
export async function recallForm(place: FormPlace) {
  const isSameMember = watchMember();
  const entered = await place.onDisk?.read(place.owner, place.object, String(place.revision));
  if (entered && isSameMember()) hold(place, { ...entered, ...enteredIn(place) });
}

/** Leaves what has been entered since into a newer state of the object. */
export function forgetForm(place: FormPlace) {
  if (!enteredIn(place)) return;
  const others = new Map(forms.get());
  others.delete(keyOf(place));
  forms.set(others);
  place.onDisk?.drop(place.owner, place.object);
}

/** Once the service has what was typed, whichever screen has sent it: the app may have been closed since. */
export async function forgetSaved(place: FormPlace) {
  await recallForm(place);
  forgetForm(place);
}

export const subscribeToForms = forms.subscribe;
