/** The member's share fund, and the package of work by which a trainer adds to it. All amounts are in kopecks. */
import { createHash } from 'node:crypto';
import { addDays } from '@/lib/localDay';
import { memberPart, type Member } from '../member';
import { newRevision, standingOf } from './links';

/**
 * Numbers are kept as text, so that leading zeros survive.
 */
export interface BankDetails {
  recipient_name: string;
  account_number: string;
  bank_name: string;
  bik: string;
  correspondent_account: string;
  bank_inn: string;
  currency: string;
}

interface ShareReturn {
  return_id: string;
  amount_minor: number;
  created_at: string;
  status: 'requested' | 'reserve' | 'processing' | 'returned' | 'rejected' | 'cancelled';
  reason?: string;
  /**
   * Copied to the request by reference when it is made; sharePayload strips it from what it shows.
   */
  bankDetails: BankDetails | null;
}

/**
 * 10,000 kopecks are 100 roubles.
 */
const LEAST_RETURN = 10_000;
const PACKAGE_THRESHOLD = 10_000;

const hasFund = ({ role }: Member) => role === 'trainer';

/**
 * The seeded balance agrees with the seeded packages: 1,385,050 + 1,450,000 credited, less 450,000
 * returned, leaves 2,385,050. Changing one of these numbers calls for changing the others.
 */
export const shareOf = memberPart('coachingShare', (member) => {
  const { world } = member;
  const returns: ShareReturn[] = hasFund(member)
    ? [
        {
          return_id: 'return_1',
          amount_minor: 450_000,
          created_at: `${addDays(world.firstDay, -9)}T11:20:00.000Z`,
          status: 'returned',
          bankDetails: null,
        },
      ]
    : [];
  return {
    revision: newRevision(member),
    balance: hasFund(member) ? 2_385_050 : 0,
    returned: hasFund(member) ? 450_000 : 0,
    /** Newest first. */
    returns,
    isBlocked: false,
  };
});

export const bankProfileOf = memberPart('coachingBankProfile', () => ({
  revision: 0,
  details: null as BankDetails | null,
}));

/**
 * Open requests hold their amount back from the available sum. A returned, rejected or cancelled
 * one reserves nothing.
 */
const isOpen = ({ status }: ShareReturn) => ['requested', 'reserve', 'processing'].includes(status);

/**
 * Derived anew from the list on each call, so no stored total can drift from it. A balance of
 * 2,385,050 with one open request of 100,000 leaves 2,285,050 available.
 */
function fundsOf(member: Member) {
  const { balance, returns } = shareOf(member);
  const reserved = returns.filter(isOpen).reduce((sum, { amount_minor: amount }) => sum + amount, 0);
  return { reserved, available: balance - reserved };
}

export function sharePayload(member: Member) {
  const { revision, balance, returned, returns, isBlocked } = shareOf(member);
  const { reserved, available } = fundsOf(member);
  // A balance above zero keeps the account in existence even for a member who is not a trainer.
  const exists = hasFund(member) || balance > 0;
  return {
    account: {
      exists,
      status: exists ? 'active' : 'not_opened',
      revision,
      available_minor: available,
      balance_minor: balance,
      reserved_minor: reserved,
      returned_minor: returned,
      return_blocked: isBlocked,
      backing_shortfall_minor: isBlocked ? 120_000 : undefined,
      return_terms: {
        minimum_minor: LEAST_RETURN,
        message: 'Возврат паевых взносов рассматривают до 10 рабочих дней.',
      },
    },
    returns: {
      items: returns.slice(0, 50).map(({ bankDetails: _, ...shown }) => shown),
      next_offset: returns.length > 50 ? 50 : null,
    },
  };
}

/**
 * The anchors make the whole text count: exactly that many digits, with no spaces or signs.
 */
const isDigits = (text: string, count: number) => new RegExp(`^[0-9]{${count}}$`).test(text);

function isName(text: string, least: number) {
  // Characters below the space are control characters, such as line breaks and tabs.
  const hasControls = [...text].some((character) => character < ' ');
  // The least length is measured without outer spaces, the greatest with them, so a name of spaces
  // alone fails.
  return text.trim().length >= least && text.length <= 200 && !hasControls;
}

export const isSoundBank = (details: BankDetails) =>
  details.currency === 'RUB' &&
  isName(details.recipient_name, 3) &&
  isName(details.bank_name, 2) &&
  isDigits(details.account_number, 20) &&
  isDigits(details.bik, 9) &&
  isDigits(details.correspondent_account, 20) &&
  isDigits(details.bank_inn, 10);

/**
 * Both bounds are inclusive, so the whole available sum may be returned, provided it reaches the
 * least amount.
 */
export const canReturn = (member: Member, amount: number) =>
  amount >= LEAST_RETURN && amount <= fundsOf(member).available;

/** Reserves the amount; the details stay with the request, whatever becomes of the stored ones. */
export function requestReturn(member: Member, amount: number, bankDetails: BankDetails) {
  const share = shareOf(member);
  // The balance is left alone here; the new request lowers the available sum only because fundsOf
  // counts it as open.
  share.returns.unshift({
    return_id: member.world.newId('return_'),
    amount_minor: amount,
    created_at: member.world.clock.iso(),
    status: 'requested',
    bankDetails,
  });
  share.revision = newRevision(member);
  // The first entry is the request just put in front.
  return { revision: share.revision, return_id: share.returns[0]?.return_id };
}

interface SentPackage {
  id: string;
  sequence: number | null;
  amount_minor: number;
  status: string;
  created_at: string;
}

/**
 * The sequence is the number of the package still being gathered, one above the newest in the
 * history.
 */
export const researchOf = memberPart('coachingResearch', (member) => ({
  sequence: hasFund(member) ? 3 : 1,
  amount: hasFund(member) ? 5_000 : 0,
  /** Newest first. */
  history: (hasFund(member)
    ? [
        {
          id: 'package_2',
          sequence: 2,
          amount_minor: 1_385_050,
          status: 'credited',
          created_at: `${addDays(member.world.firstDay, -12)}T08:00:00.000Z`,
        },
        {
          id: 'package_1',
          sequence: 1,
          amount_minor: 1_450_000,
          status: 'credited',
          created_at: `${addDays(member.world.firstDay, -41)}T08:00:00.000Z`,
        },
      ]
    : []) as SentPackage[],
}));

export function researchPayload(member: Member) {
  const { sequence, amount, history } = researchOf(member);
  // Whoever stops being a trainer may send the rest, however little it is.
  const isClosing = standingOf(member).trainerStatus === 'closed';
  // Part of the hash below, so a change of wording here changes the preview hash too.
  const report = {
    title: `Отчёт о сопровождении № ${sequence}`,
    materials: 'Планы тренировок, цели питания и ответы подопечным за период.',
    conclusions:
      amount > 0 ? 'Подопечные выполнили большую часть плана.' : 'За этот период сведений пока нет.',
  };
  // With the seeded 5,000 a trainer cannot submit yet, being below 10,000, but could when closing,
  // where 1 is enough. An amount of 0 fails in both cases. The hash ties the preview to the
  // member, the sequence, the amount and the report, so it changes as soon as one of them does.
  return {
    current: {
      sequence,
      amount_minor: amount,
      threshold_minor: PACKAGE_THRESHOLD,
      can_submit: amount >= (isClosing ? 1 : PACKAGE_THRESHOLD),
      closing: isClosing,
      pending_minor: 0,
      preview_sha256: createHash('sha256')
        .update(JSON.stringify([member.userId, sequence, amount, report]))
        .digest('hex'),
      report,
    },
    history,
  };
}

/** The package is accepted and credited at once. */
export function submitResearch(member: Member) {
  const research = researchOf(member);
  // Taken out before the reset below, because the old amount is still needed for the balance.
  const { sequence, amount } = research;
  research.history.unshift({
    id: `package_${sequence}`,
    sequence,
    amount_minor: amount,
    status: 'credited',
    created_at: member.world.clock.iso(),
  });
  // Opens the next package at zero, so the same amount is not credited again.
  Object.assign(research, { sequence: sequence + 1, amount: 0 });
  const share = shareOf(member);
  // Raises the balance without touching reserved sums, so the whole amount becomes available for
  // return.
  Object.assign(share, { balance: share.balance + amount, revision: newRevision(member) });
  return { sequence };
}
