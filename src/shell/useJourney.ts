import { useEffect } from 'react';
import { bindJourneyToSession, collectionEnabled, journey, observeProductRoute } from '@/lib/journey/journey';
import { screenName } from '@/lib/journey/journeyPaths';
import { appState } from '@/platform/appState';
import { useDrawnPath } from './useDrawnPath';

const FLUSH_EVERY_MS = 15_000;

/** Feeds the tracker with the open screen and with the app's moves to and from the foreground. */
export function useJourney() {
  const path = useDrawnPath();

  useEffect(() => {
    if (collectionEnabled) journey.view(screenName(path));
    observeProductRoute(path);
  }, [path]);

  useEffect(() => {
    if (!collectionEnabled) return;
    journey.visibility(appState.isActive());
    // After screen and visibility are known: a member's session opens by reporting both.
    bindJourneyToSession();
    const stop = appState.subscribe(journey.visibility);
    const timer = setInterval(() => void journey.flush(), FLUSH_EVERY_MS);
    return () => {
      stop();
      clearInterval(timer);
    };
  }, []);
}
