import { coachingFinance } from '@/coaching/transport/coachingClients';
import { ownIdentity } from '@/lib/session/authSession';

export type ShareFund = Awaited<ReturnType<typeof readShareFund>>;

/** What the fund's cards show, and whose it is. */
export async function readShareFund() {
  const owner = await ownIdentity();
  const [share, bank] = await Promise.all([coachingFinance.share(), coachingFinance.bank()]);
  return { owner, share, bank };
}
