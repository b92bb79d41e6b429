/*
 * Sends the finance requests and turns their replies into typed records, or rejects with a message
 * when a reply lacks what its readers need. The client remembers nothing between calls: revisions
 * and request ids come with the command. Checking comes before reading throughout, so no half-read
 * record gets out.
 */
import { readText } from '@/lib/read';
import { type BankDetails, validBank } from './bankDetails';
import { type CoachingSend, SAVE_NOT_CONFIRMED, soundReply } from './coachingSend';
import { readRevision } from './records/figures';
import { readWorkspaceReceipt, type WorkspaceReceipt } from './records/receipts';
import { isResearchPackage, readResearchPackage, type ResearchPackage } from './records/researchPackage';
import { isShareAccount, readShareAccount, type ShareAccount } from './records/shareAccount';

export interface BankProfile {
  revision: number;
  /** Null until the member has saved some. */
  bank_details: BankDetails | null;
}

export interface ResearchSubmitCommand {
  request_id: string;
  /** Of the package that was shown. */
  preview_sha256: string;
}

export interface BankProfileCommand {
  request_id: string;
  base_revision: number;
  bank_details: BankDetails;
}

/**
 * Carries the bank details in full, so a return doesn't refer to the saved bank profile.
 */
export interface ShareReturnCommand {
  request_id: string;
  /** The account's revision. */
  base_revision: number;
  amount_minor: number;
  bank_details: BankDetails;
}

/**
 * The share fund and a trainer's research packages. Reads go out for whoever is signed in, so their callers compare
 * the member before and after; writes go out for their owner only.
 */
export function createFinanceClient(send: CoachingSend) {
  return {
    async research(): Promise<ResearchPackage> {
      // `isResearchPackage` has to pass before the reader runs; otherwise the promise rejects and
      // no package is returned.
      const reply = await send('research/current');
      return readResearchPackage(
        soundReply(reply, isResearchPackage, 'Не удалось проверить исследовательский пакет.'),
      );
    },

    async share(): Promise<ShareAccount> {
      return readShareAccount(
        soundReply(await send('share'), isShareAccount, 'Не удалось проверить баланс.'),
      );
    },

    async bank(): Promise<BankProfile> {
      // Null details are a sound answer. Anything else must pass `validBank` entirely: a 19-digit
      // account number rejects the whole reply, rather than reading as nothing saved.
      const { revision, bank_details } = soundReply(
        await send('share/bank-profile'),
        (reply) =>
          Number.isSafeInteger(reply.revision) &&
          (reply.bank_details === null || validBank(reply.bank_details)),
        'Не удалось прочитать реквизиты.',
      );
      // The reply's fields are still `unknown` to the compiler after the check, so the guard is
      // asked again to narrow them. At this point only null takes the other branch.
      return {
        revision: readRevision(revision),
        bank_details: validBank(bank_details) ? bank_details : null,
      };
    },

    async submit(command: ResearchSubmitCommand, owner: string): Promise<{ sequence: number }> {
      // Text such as "12" is refused, as `isSafeInteger` accepts numbers only. The conversion
      // below therefore changes the type, never the value.
      const { sequence } = soundReply(
        await send('research/submit', command, owner),
        (reply) => Number.isSafeInteger(reply.sequence),
        'Отправка не подтверждена.',
      );
      return { sequence: Number(sequence) };
    },

    async saveBank(command: BankProfileCommand, owner: string): Promise<WorkspaceReceipt> {
      return readWorkspaceReceipt(await send('share/bank-profile', command, owner), SAVE_NOT_CONFIRMED);
    },

    async requestReturn(
      command: ShareReturnCommand,
      owner: string,
    ): Promise<WorkspaceReceipt & { return_id: string }> {
      const otherwise = 'Заявка не подтверждена.';
      // Two checks in turn: the id of the return here, then the rest of the receipt in
      // `readWorkspaceReceipt`. Both get the same message, so the member sees one outcome
      // whichever of them fails.
      const reply = soundReply(
        await send('share/returns', command, owner),
        ({ return_id }) => typeof return_id === 'string',
        otherwise,
      );
      return { ...readWorkspaceReceipt(reply, otherwise), return_id: readText(reply.return_id) };
    },
  };
}
