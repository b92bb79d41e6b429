import type { CabinetState } from './cabinetData';
import type { Cabinet } from './createCabinet';

/** What every piece of the cabinet's screen is given. */
export interface CabinetProps {
  cabinet: Cabinet;
  state: CabinetState;
}
