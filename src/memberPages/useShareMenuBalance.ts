import { ownShare } from '@/coaching/transport/coachingClients';
import { useRetryWhenConnectionIsBack } from '@/ui/RefreshFailure';
import { useResource } from '@/ui/useResource';

export interface ShareMenuBalance {
  /** In kopecks. */
  balance: number | null;
  /** "loading", "unauthenticated", "error", or the account's own. */
  status: string;
}

export function useShareMenuBalance(): ShareMenuBalance {
  const { state, reload } = useResource(ownShare);
  useRetryWhenConnectionIsBack({ onRetry: () => void (state.kind === 'failed' && reload()) });
  if (state.kind !== 'ready') return { balance: null, status: state.kind === 'failed' ? 'error' : 'loading' };
  if (!state.value) return { balance: null, status: 'unauthenticated' };
  const { account } = state.value;
  if (!account.exists) return { balance: null, status: 'not_opened' };
  return { balance: account.available_minor, status: account.status || 'active' };
}
