import { pause } from '@/lib/clock';
import { afterFirstDrawing } from '@/lib/firstDrawing';
import { useLoadedLater } from '@/ui/useLoadedLater';
import type { ShellServicesProps } from './ShellServicesHost';

/** Time for the first screen to read and draw what the phone holds. */
const HEAD_START_MS = 300;

const loadServices = () =>
  pause(HEAD_START_MS)
    .then(afterFirstDrawing)
    .then(() => import('./ShellServicesHost'));

/**
 * Everything that lives beside the screens: telemetry, partner links, notices, push and update checks.
 * None of it is loaded until the first screen has had its head start.
 */
export function ShellServices(props: ShellServicesProps) {
  const services = useLoadedLater(loadServices).loaded;
  return services ? <services.ShellServicesHost {...props} /> : null;
}
