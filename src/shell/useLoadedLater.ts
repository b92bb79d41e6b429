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

/** For a screen that is likely to be opened next: given the same loader, it is there from its first frame. */
export function useLoadedAhead(load: Loader<object>) {
  useEffect(() => {
    const timer = setTimeout(() => void loadAndKeep(load), AHEAD_DELAY_MS);
    return () => clearTimeout(timer);
  }, [load]);
}
