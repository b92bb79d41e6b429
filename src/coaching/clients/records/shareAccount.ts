import { type JsonRecord, readRecord, readRecords, readText, readWholeNumber } from '@/lib/read';
import { readRevision } from './figures';

/** The smallest return, unless the terms name another. */
const LEAST_RETURN_MINOR = 10_000;

/** A request to pay out a part of the share. */
export interface ShareReturn {
  return_id: string;
  amount_minor: number;
  /** "requested", "reserve", "processing", "returned", "rejected", "cancelled"; another is shown as it is. */
  status: string;
  created_at: string;
  reason: string;
  return_terms: { message: string };
}

/** The member's share fund. Amounts are whole kopecks. */
export interface ShareAccount {
  account: {
    /** False until an account was opened for the member. */
    exists: boolean;
    status: string;
    revision: number;
    /** What may be returned now. */
    available_minor: number;
    balance_minor: number;
    /** Held by open requests. */
    reserved_minor: number;
    returned_minor: number;
    return_blocked: boolean;
    /** The uncovered difference for which returns are blocked; null when unknown. */
    backing_shortfall_minor: number | null;
    return_terms: { minimum_minor: number; message: string };
  };
  returns: {
    items: ShareReturn[];
    /** Null when the list is whole. */
    next_offset: number | null;
  };
}

const AMOUNTS = ['available_minor', 'balance_minor', 'reserved_minor', 'returned_minor'] as const;

export function isShareAccount({ account, returns }: JsonRecord): boolean {
  const sent = readRecord(account);
  return (
    ['revision', ...AMOUNTS].every((name) => Number.isSafeInteger(sent[name])) &&
    typeof sent.return_blocked === 'boolean' &&
    Array.isArray(readRecord(returns).items)
  );
}

export function readShareAccount(reply: JsonRecord): ShareAccount {
  const account = readRecord(reply.account);
  const returns = readRecord(reply.returns);
  const terms = readRecord(account.return_terms);
  const shortfall = account.backing_shortfall_minor;
  return {
    account: {
      exists: account.exists !== false,
      status: readText(account.status),
      revision: readRevision(account.revision),
      available_minor: Number(account.available_minor),
      balance_minor: Number(account.balance_minor),
      reserved_minor: Number(account.reserved_minor),
      returned_minor: Number(account.returned_minor),
      return_blocked: account.return_blocked === true,
      backing_shortfall_minor: Number.isSafeInteger(shortfall) ? Number(shortfall) : null,
      return_terms: {
        minimum_minor: readWholeNumber(terms.minimum_minor) ?? LEAST_RETURN_MINOR,
        message: readText(terms.message),
      },
    },
    returns: {
      items: readRecords(returns.items).map((entry) => ({
        return_id: readText(entry.return_id),
        amount_minor: readWholeNumber(entry.amount_minor) ?? 0,
        status: readText(entry.status),
        created_at: readText(entry.created_at),
        reason: readText(entry.reason),
        return_terms: { message: readText(readRecord(entry.return_terms).message) },
      })),
      next_offset: readWholeNumber(returns.next_offset),
    },
  };
}
