/*
 * Describes a set of bank details and decides whether an unknown value is a complete one. The same
 * guard serves for anything that claims to be bank details, since it takes `unknown` and narrows
 * it.
 */
import { readRecord } from '@/lib/read';

/** Of an account in roubles, for returns from the share fund. */
export interface BankDetails {
  recipient_name: string;
  account_number: string;
  bank_name: string;
  bik: string;
  correspondent_account: string;
  bank_inn: string;
  currency: 'RUB';
}

/**
 * A blank to start from; `validBank` refuses it until it is filled in.
 */
export const emptyBank: BankDetails = {
  recipient_name: '',
  account_number: '',
  bank_name: '',
  bik: '',
  correspondent_account: '',
  bank_inn: '',
  currency: 'RUB',
};

const LONGEST_NAME = 200;

/**
 * Exact lengths. The numbers are text, so that leading zeros are kept and counted.
 */
const DIGITS = { account_number: 20, bik: 9, correspondent_account: 20, bank_inn: 10 };

export function validBank(value: unknown): value is BankDetails {
  const details = readRecord(value);
  return (
    details.currency === 'RUB' &&
    isName(details.recipient_name, 3) &&
    isName(details.bank_name, 2) &&
    Object.entries(DIGITS).every(([field, count]) => isDigits(details[field], count))
  );
}

/**
 * The minimum ignores outer spaces, the maximum counts them: " A " has one character towards the
 * shortest and three towards the longest. Line breaks and tabs are refused.
 */
const isName = (value: unknown, shortest: number) =>
  typeof value === 'string' &&
  value.trim().length >= shortest &&
  value.length <= LONGEST_NAME &&
  !/[\u0000-\u001f]/.test(value);

const isDigits = (value: unknown, count: number) =>
  typeof value === 'string' && value.length === count && /^[0-9]+$/.test(value);
