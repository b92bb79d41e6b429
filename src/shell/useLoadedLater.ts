import { useEffect, useState } from 'react';
import { afterFirstDrawing } from '@/lib/firstDrawing';
import { errorFields, log } from '@/lib/log';

/**
 * A module that the first drawing can do without: undefined until it has been loaded, which starts after that
 * drawing. `React.lazy` would fetch it before, hold it back behind a fallback and lose the app if the fetch failed.
 */
export function useLoadedLater<Module extends object>(load: () => Promise<Module>): Module | undefined {
  const [loaded, setLoaded] = useState<Module>();
  useEffect(() => {
    afterFirstDrawing()
      .then(load)
      .then(setLoaded, (error: unknown) =>
        log.warn('a part of the shell failed to load', errorFields(error)),
      );
  }, [load]);
  return loaded;
}
