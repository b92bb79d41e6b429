import { useEffect, useState, useSyncExternalStore } from 'react';
import { createFivepostDirectory } from './createFivepostDirectory';

/** The directory of this screen. It begins with the city's points, or without one with those on the map. */
export function useFivepostPickupDirectory(initialCity: string) {
  const [directory] = useState(() => createFivepostDirectory(initialCity));
  const shown = useSyncExternalStore(directory.shown.subscribe, directory.shown.get);
  useEffect(() => directory.open(), [directory]);
  return { directory, shown };
}
