import { createStore } from '@/lib/createStore';
import { onClear } from '@/lib/session/memberData';
import { watchMember } from '@/lib/session/memberTurn';
import type { TypedForms } from './typedForms';

/** Which form it is. */
export interface FormPlace {
  owner: string;
  /** Such as `report ${workoutId}`. */
  object: string;
  /** Where the form outlives a closed app as well. */
  onDisk?: TypedForms;
}

export interface KeptForm {
  entered: object;
  /** What stood in those fields before. The service may have something else by now. */
  replaced: object;
}

/** A screen that left the foreground drops its data and its forms. What was entered waits here, in memory. */
const forms = createStore<ReadonlyMap<string, KeptForm>>(new Map());
onClear('answers', () => forms.set(new Map()));

const keyOf = ({ owner, object }: FormPlace) => `${owner} ${object}`;

/** Undefined when nothing was entered. */
export const keptIn = (place: FormPlace) => forms.get().get(keyOf(place));
export const enteredIn = (place: FormPlace) => keptIn(place)?.entered;

const hold = (place: FormPlace, kept: KeptForm) => forms.set(new Map(forms.get()).set(keyOf(place), kept));

export function keepForm(place: FormPlace, entered: object, replaced: object = {}) {
  hold(place, { entered, replaced });
  place.onDisk?.keep(place.owner, place.object, { entered, replaced });
}

/** Call it when the form is first shown: the app may have been closed since. */
export async function recallForm(place: FormPlace) {
  const isSameMember = watchMember();
  const stored = await place.onDisk?.read(place.owner, place.object);
  if (!stored || !isSameMember()) return;
  const kept = keptIn(place);
  hold(place, {
    entered: { ...stored.entered, ...kept?.entered },
    replaced: { ...stored.replaced, ...kept?.replaced },
  });
}

export function forgetForm(place: FormPlace) {
  if (!keptIn(place)) return;
  const others = new Map(forms.get());
  others.delete(keyOf(place));
  forms.set(others);
  place.onDisk?.drop(place.owner, place.object);
}

/** All of the owner's in memory whose object begins so. */
export function forgetForms(owner: string, object: string) {
  const begin = keyOf({ owner, object });
  forms.set(new Map([...forms.get()].filter(([key]) => !key.startsWith(begin))));
}

/** Once the service has what was typed, whichever screen has sent it: the app may have been closed since. */
export async function forgetSaved(place: FormPlace) {
  await recallForm(place);
  forgetForm(place);
}

export const subscribeToForms = forms.subscribe;
