import { useEffect, useState, useSyncExternalStore } from 'react';
import { useOnFocus } from '@/ui/useOnFocus';
import { coachingModeStore } from './coachingModeStore';
import { createModeCheck } from './modeCheck';
import { modeInView } from './modeInView';
import { memberOpening } from './opening';
import { coachingViews } from './viewPreference';

/** Keeps the mode up to date while the screen is in view. `refresh` is for «Повторить проверку». */
export function useCoachingMode() {
  const [modeCheck] = useState(createModeCheck);
  useEffect(() => modeCheck.open(), [modeCheck]);
  useOnFocus(modeCheck.focus, modeCheck.blur);
  const store = useSyncExternalStore(coachingModeStore.subscribe, coachingModeStore.getSnapshot);
  const check = useSyncExternalStore(modeCheck.subscribe, modeCheck.get);
  const opening = useSyncExternalStore(memberOpening.subscribe, memberOpening.get);
  const userId = check.userId || opening?.userId || '';
  const view = useSyncExternalStore(coachingViews.subscribe, () => coachingViews.get(userId));
  return { ...modeInView({ store, check, opening, view }), refresh: () => modeCheck.check(true) };
}
