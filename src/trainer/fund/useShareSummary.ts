import { useEffect } from 'react';
import type { ShareAccount } from '@/coaching/clients/records/shareAccount';
import { ownShare } from '@/coaching/transport/coachingClients';
import { useRetryWhenConnectionIsBack } from '@/ui/RefreshFailure';
import { useResource } from '@/ui/useResource';

/** The member's share fund in brief. A new number has it read again. */
export function useShareSummary(refreshKey = 0): { share: ShareAccount | null; error: string } {
  const { state, reload } = useResource(ownShare);
  useEffect(() => {
    if (refreshKey > 0) void reload();
  }, [refreshKey, reload]);
  const hasFailed = state.kind === 'failed' || (state.kind === 'ready' && !!state.refreshError);
  useRetryWhenConnectionIsBack({ onRetry: () => void (hasFailed && reload()) });
  return {
    share: state.kind === 'ready' ? state.value : null,
    error: hasFailed ? 'Баланс не обновлён' : '',
  };
}
