import type { ShareAccount } from '@/coaching/clients/records/shareAccount';
import { coachingFinance } from '@/coaching/transport/coachingClients';
import { errorFields, log } from '@/lib/log';
import { ownIdentity } from '@/lib/session/authSession';
import { usePrivateData } from './usePrivateData';

/** The owner's share fund in brief. A new number has it read again. */
export function useShareSummary(
  owner: string,
  refreshKey = 0,
): { share: ShareAccount | null; error: string } {
  const { value, message } = usePrivateData(
    {
      read: async () => ((await ownIdentity()) === owner ? coachingFinance.share() : null),
      onFailure(error) {
        log.warn('The share summary failed to load', errorFields(error));
        return { message: 'Баланс не обновлён' };
      },
    },
    `${owner} ${refreshKey}`,
  );
  return { share: value, error: message };
}
