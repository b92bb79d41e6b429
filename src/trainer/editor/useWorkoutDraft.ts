import { useEffect, useState, useSyncExternalStore } from 'react';
import { createDraftKeeper, type DraftState } from './createDraftKeeper';
import type { WorkoutDraft } from './workoutDraft';

type DraftKeeper = ReturnType<typeof createDraftKeeper>;

/** What the trainer is writing under that key, or the initial draft when the phone holds nothing of use. */
export function useWorkoutDraft(key: string, initial: WorkoutDraft): DraftKeeper {
  const [draft, setDraft] = useState(() => createDraftKeeper(key, initial));
  if (draft.key !== key) setDraft(createDraftKeeper(key, initial));
  useEffect(() => draft.open(), [draft]);
  return draft;
}

/** A component that reads only its own part isn't drawn again when another part is typed into. */
export function useDraftPart<Part>(draft: DraftKeeper, select: (state: DraftState) => Part): Part {
  return useSyncExternalStore(draft.subscribe, () => select(draft.get()));
}
