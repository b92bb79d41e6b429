import { lazy, Suspense, useEffect, useState } from 'react';
import { afterFirstDrawing } from '@/lib/firstDrawing';
import { errorFields, log } from '@/lib/log';
import { appEvents } from '@/platform/appEvents';
import { useDeletionGate } from './deletion/useDeletionGate';
import { ShellServices } from './ShellServices';
import { useDrawnPath } from './useDrawnPath';
import { useStartOver } from './useStartOver';

/** Hardly anybody ever sees it, so it is no part of the start. Without its code the deletion goes on unseen. */
const DeletionBanner = lazy(() =>
  import('./deletion/DeletionBanner').then(
    (module) => ({ default: module.DeletionBanner }),
    () => ({ default: () => null }),
  ),
);

/** The deletion gate and what waits behind it. It stands beside the routes, so its changes redraw none of them. */
export function StartUpHost() {
  const startOver = useStartOver();
  const [authGeneration, setAuthGeneration] = useState(0);
  const { running, purged, banner } = useDeletionGate(useDrawnPath(), authGeneration);

  useEffect(
    () =>
      appEvents.listen('velmo.auth.session.invalidated', () => {
        setAuthGeneration((count) => count + 1);
        startOver('(tabs)');
      }),
    [startOver],
  );

  useEffect(() => {
    if (purged) startOver('welcome');
  }, [purged, startOver]);

  useEffect(() => (running ? loadAndRunStartUp() : undefined), [running]);

  return (
    <>
      {banner && (
        <Suspense>
          <DeletionBanner {...banner} />
        </Suspense>
      )}
      <ShellServices running={running} />
    </>
  );
}

/** Loaded apart: the outbox and its clients are much code that the first drawing has no use for. */
function loadAndRunStartUp() {
  let live = true;
  let stop: (() => void) | undefined;
  afterFirstDrawing()
    .then(() => import('./startUp'))
    .then(
      ({ runStartUp }) => (stop = live ? runStartUp() : undefined),
      (error: unknown) => log.warn('start-up failed to load', errorFields(error)),
    );
  return () => {
    live = false;
    stop?.();
  };
}
