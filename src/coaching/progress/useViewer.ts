import { useEffect, useState } from 'react';
import { ownIdentity } from '@/lib/session/authSession';

/** The id of whoever looks at the screen, a trainer perhaps. Empty until it is known. */
export function useViewer(): string {
  const [viewer, setViewer] = useState('');
  useEffect(() => {
    let isShown = true;
    void ownIdentity().then((found) => isShown && setViewer(found));
    return () => void (isShown = false);
  }, []);
  return viewer;
}
