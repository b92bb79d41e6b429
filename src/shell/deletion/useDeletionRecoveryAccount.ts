import { useEffect, useState } from 'react';
import { getAuthSession } from '@/lib/session/authSession';
import { appState } from '@/platform/appState';

/**
 * The stored session's user id: null until it is first read, empty for nobody. Read again when either input
 * changes and on every return to the foreground.
 */
export function useDeletionRecoveryAccount(path: string, refreshKey: number): string | null {
  const [account, setAccount] = useState<string | null>(null);

  useEffect(() => {
    let latestRead = 0;
    async function read() {
      latestRead += 1;
      const mine = latestRead;
      const session = await getAuthSession();
      if (mine === latestRead) setAccount(session?.user_id ?? '');
    }

    void read();
    const stopListening = appState.subscribe((active) => void (active && read()));
    return () => {
      latestRead += 1;
      stopListening();
    };
  }, [path, refreshKey]);

  return account;
}
