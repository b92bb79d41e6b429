import { useEffect, useState } from 'react';
import { afterFirstDrawing } from '@/lib/firstDrawing';
import { errorFields, log } from '@/lib/log';

/** By then the app's start-up work is over, and the member is still reading the first screen. */
const AHEAD_DELAY_MS = 1500;

/** A function around an `import()`, made once: what it has loaded is kept on it. */
export type Loader<Module> = (() => Promise<Module>) & { loaded?: Module };

async function loadAndKeep<Module>(load: Loader<Module>): Promise<Module | undefined> {
  try {
    await afterFirstDrawing();
    load.loaded = await load();
  } catch (error) {
    log.warn('a part of the app failed to load', errorFields(error));
  }
  return load.loaded;
}

/**
 * A module that the first drawing can do without: `loaded` is undefined until it is there, and loading starts after
 * that drawing. `React.lazy` would fetch it before, hold it back behind a fallback and lose the app if the fetch failed.
 */
export function useLoadedLater<Module extends object>(load: Loader<Module>) {
  const [loaded, setLoaded] = useState(load.loaded);
  const [failed, setFailed] = useState(false);

  useEffect(() => {
    if (loaded || failed) return;
    void loadAndKeep(load).then((module) => (module ? setLoaded(module) : setFailed(true)));
  }, [load, loaded, failed]);

  return { loaded, failed, retry: () => setFailed(false) };
}

/**
 * For screens that are likely to be opened next: given the same loaders, they are there from their first frame. The
 * list is asked for when loading starts, and so is no part of the first drawing. Make its function once.
 */
export function useLoadedAhead(listLoaders: () => Loader<object>[]) {
  useEffect(() => {
    const timer = setTimeout(() => listLoaders().forEach((load) => void loadAndKeep(load)), AHEAD_DELAY_MS);
    return () => clearTimeout(timer);
  }, [listLoaders]);
}
