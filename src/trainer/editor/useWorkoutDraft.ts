import { useEffect, useState, useSyncExternalStore } from 'react';
import { createDraftKeeper } from './createDraftKeeper';
import type { WorkoutDraft } from './workoutDraft';

/** What the trainer is writing under that key, or the initial draft when the phone holds nothing of use. */
export function useWorkoutDraft(key: string, initial: WorkoutDraft) {
  const [draft, setDraft] = useState(() => createDraftKeeper(key, initial));
  if (draft.key !== key) setDraft(createDraftKeeper(key, initial));
  useEffect(() => draft.open(), [draft]);
  const state = useSyncExternalStore(draft.subscribe, draft.get);
  return { ...state, setValue: draft.change, clear: draft.clear };
}
