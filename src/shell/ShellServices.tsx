import { useEffect, useState } from 'react';
import { afterFirstDrawing } from '@/lib/firstDrawing';
import { errorFields, log } from '@/lib/log';
import type { ShellServicesProps } from './ShellServicesHost';

/** Time for the first screen to read and draw what the phone holds. */
const HEAD_START_MS = 300;

/**
 * Everything that lives beside the screens: telemetry, partner links, notices, push and update checks.
 * None of it is loaded until the first screen has had its head start.
 */
export function ShellServices(props: ShellServicesProps) {
  const [services, setServices] = useState<typeof import('./ShellServicesHost')>();

  useEffect(() => {
    const timer = setTimeout(
      () => void afterFirstDrawing().then(loadServices).then(setServices),
      HEAD_START_MS,
    );
    return () => clearTimeout(timer);
  }, []);

  return services ? <services.ShellServicesHost {...props} /> : null;
}

/** Not `React.lazy`: a browser that fails to fetch this code must not lose the whole app over it. */
function loadServices() {
  return import('./ShellServicesHost').catch(
    (error: unknown) => void log.warn('shell services failed to load', errorFields(error)),
  );
}
