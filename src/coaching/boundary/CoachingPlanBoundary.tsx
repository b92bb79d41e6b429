import { type ReactElement, type ReactNode, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { LoadFailure } from '@/ui/LoadFailure';
import { surfaces } from '@/ui/theme';
import { useLoadedLater } from '@/ui/useLoadedLater';
import { memberOpening } from '../mode/opening';

export type Surface = 'today' | 'plan' | 'progress';

interface BoundaryProps {
  surface?: Surface;
  /** The member's own screen, or their stack of screens. */
  children: ReactNode;
}

export interface Ruling {
  /** The member has no trainer, and so nothing but their own screen. */
  isAlone: boolean;
  isLocked: boolean;
}

const loadBoundary = () => import('./ActivePlanBoundary');

/** For the tabs: puts Today and Progress inside the boundary. The plan's stack has one of its own. */
export function coachingTabLayout({ route, children }: { route: { name: string }; children: ReactElement }) {
  if (route.name === 'index') return <CoachingPlanBoundary surface="today">{children}</CoachingPlanBoundary>;
  if (route.name === 'progress')
    return <CoachingPlanBoundary surface="progress">{children}</CoachingPlanBoundary>;
  return children;
}

/** Shows a coached member what their trainer has set up, or their own screen, as they choose. */
export function CoachingPlanBoundary({ surface = 'plan', children }: BoundaryProps) {
  return coachingEnabled ? <Boundary surface={surface}>{children}</Boundary> : children;
}

/**
 * Part of the app's start. A member whom nobody coaches, as far as the phone knows, has their own screen from the
 * first frame on, and keeps it untouched while the rest of the boundary is loaded beside it and watches.
 */
function Boundary({ surface, children }: Required<BoundaryProps>) {
  const opening = useSyncExternalStore(memberOpening.subscribe, memberOpening.get);
  const { loaded, failed, retry } = useLoadedLater(loadBoundary);
  const [ruling, setRuling] = useState<Ruling | null>(null);
  const { isAlone, isLocked } = ruling ?? { isAlone: opening?.mode === 'independent', isLocked: false };

  return (
    <View style={styles.boundary}>
      {loaded && (
        <loaded.ActivePlanBoundary surface={surface} onRule={setRuling}>
          {children}
        </loaded.ActivePlanBoundary>
      )}
      {isAlone && (
        <View
          key={opening?.userId}
          aria-hidden={isLocked}
          style={[styles.boundary, isLocked && styles.locked]}
        >
          {children}
        </View>
      )}
      {failed && !isAlone && <LoadFailure onRetry={retry} />}
    </View>
  );
}

const styles = StyleSheet.create({
  boundary: { flex: 1, backgroundColor: surfaces.screen },
  locked: { pointerEvents: 'none' },
});
