import { type CoachingModeState, hasUsableMode } from './coachingModeStore';
import type { CoachingMode } from './coachingRole';
import type { ModeCheckState } from './modeCheck';
import type { memberOpening } from './opening';
import type { CoachingViewPreference } from './viewPreference';

const UNKNOWN = { mode: 'unknown', relation: 'unknown', role: null } as const;

interface Known {
  store: CoachingModeState;
  check: ModeCheckState;
  opening: ReturnType<typeof memberOpening.get>;
  /** Which the member has chosen, should they be coached. */
  view: CoachingViewPreference;
}

/** What a screen may show, and whether it may take touches. */
export function modeInView({ store, check: { userId, visible, message }, opening, view }: Known) {
  const isOwn = userId !== '' && store.owner === userId;
  const cached: CoachingMode | typeof UNKNOWN = (isOwn && store.projection) || UNKNOWN;
  const shown = visible ? cached : UNKNOWN;
  const usable = visible && isOwn && hasUsableMode(store);

  const remembered = opening && (!userId || opening.userId === userId) ? opening : null;
  const lastMode = cached.role ? cached.mode : remembered?.mode;
  const isRefused = message !== '' || (store.error !== '' && !store.unanswered);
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
    /** Also while that is only what the phone remembers. */
    hasTrainer: lastMode === 'coached',
    /** The member's own screens are open to them whatever the check that runs, or got no answer, would say. */
    opensPersonally:
      !isRefused && (lastMode === 'independent' || (lastMode === 'coached' && view === 'personal')),
  };
}
