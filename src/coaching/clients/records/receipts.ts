import { soundReply } from '../coachingSend';

/** What was changed has this revision now. */
export interface WorkspaceReceipt {
  revision: number;
}

export interface CoachingSaveReceipt extends WorkspaceReceipt {
  /** The service had applied this request id before. */
  replayed: boolean;
}

export function readWorkspaceReceipt(reply: unknown, otherwise: string): WorkspaceReceipt {
  const { revision } = soundReply(reply, (sent) => Number.isSafeInteger(sent.revision), otherwise);
  return { revision: Number(revision) };
}

export function readSaveReceipt(reply: unknown, otherwise: string): CoachingSaveReceipt {
  const { replayed } = soundReply(reply, (sent) => typeof sent.replayed === 'boolean', otherwise);
  return { ...readWorkspaceReceipt(reply, otherwise), replayed: replayed === true };
}
