import type { ComponentType } from 'react';
import { LoadFailure } from '@/ui/LoadFailure';
import { Screen } from '@/ui/Screen';
import { type Loader, useLoadedLater } from '@/ui/useLoadedLater';
import type { Surface } from './CoachingPlanBoundary';

interface CoachedScreenProps {
  surface: Surface;
  /** The signed-in member. */
  owner: string;
}

/** Most members never see them. */
const SCREENS: Record<Surface, Loader<{ Coached: ComponentType<{ owner: string }> }>> = {
  today: async () => ({ Coached: (await import('./CoachedTodayScreen')).CoachedTodayScreen }),
  plan: async () => ({ Coached: (await import('./CoachedPlanScreen')).CoachedPlanScreen }),
  progress: async () => ({ Coached: (await import('./CoachedProgressScreen')).CoachedProgressScreen }),
};

export function CoachedScreen({ surface, owner }: CoachedScreenProps) {
  const { loaded, failed, retry } = useLoadedLater(SCREENS[surface]);
  if (loaded) return <loaded.Coached owner={owner} />;
  return <Screen>{failed && <LoadFailure onRetry={retry} />}</Screen>;
}
