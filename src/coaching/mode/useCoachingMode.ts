import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { type CoachingModeState, coachingModeStore, hasUsableMode } from './coachingModeStore';
import type { CoachingMode } from './coachingRole';
import { createModeCheck, type ModeCheckState } from './modeCheck';
import { memberOpening } from './opening';

const UNKNOWN = { mode: 'unknown', relation: 'unknown', role: null } as const;

/** What a screen may show, and whether it may take touches. */
function modeInView(
  store: CoachingModeState,
  { userId, visible, message }: ModeCheckState,
  opening: ReturnType<typeof memberOpening.get>,
) {
  const isOwn = userId !== '' && store.owner === userId;
  const cached: CoachingMode | typeof UNKNOWN = (isOwn && store.projection) || UNKNOWN;
  const shown = visible ? cached : UNKNOWN;
  const usable = visible && isOwn && hasUsableMode(store);
  const remembered = opening && (!userId || opening.userId === userId) ? opening : null;
  return {
    /** Whoever is signed in, known before their role is. */
    userId: userId || remembered?.userId || '',
    /** Held whether or not the screen is in view. */
    cachedState: cached.role,
    cachedMode: cached.mode,
    visible,
    state: shown.role,
    mode: shown.mode,
    relation: shown.relation,
    usable,
    verified: usable && !store.refreshing && store.error === '',
    message: message || (visible && isOwn ? store.error : ''),
    /**
     * The member's own screens are open to them whatever the check that runs, or got no answer, would say. Null while
     * the phone's memory of it is being read.
     */
    opensPersonally: message || (store.error && !store.unanswered) ? false : (remembered?.isPersonal ?? null),
  };
}

/** Keeps the mode up to date while the screen is in view. `refresh` is for «Повторить проверку». */
export function useCoachingMode() {
  const [check] = useState(createModeCheck);
  useEffect(() => check.open(), [check]);
  useOnFocus(check.focus, check.blur);
  const store = useSyncExternalStore(coachingModeStore.subscribe, coachingModeStore.getSnapshot);
  const own = useSyncExternalStore(check.subscribe, check.get);
  const opening = useSyncExternalStore(memberOpening.subscribe, memberOpening.get);
  return { ...modeInView(store, own, opening), refresh: () => check.check(true) };
}
