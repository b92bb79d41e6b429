import { isRecord, type JsonRecord, readRecord, readRecords, readText, readWholeNumber } from '@/lib/read';

/** What a trainer's work has earned for the share. Amounts are whole kopecks. */
export interface ResearchPackage {
  current: {
    sequence: number | null;
    amount_minor: number;
    /** From this amount on it may be sent. */
    threshold_minor: number;
    can_submit: boolean;
    /** The trainer has stopped: the rest may be sent below the threshold. */
    closing: boolean;
    /** Still waits for its conditions. */
    pending_minor: number;
    next_eligible_at: string;
    /** Names the very state that a submission confirms. */
    preview_sha256: string;
    report: { title: string; materials: string; conclusions: string };
  };
  history: {
    id: string;
    /** Null for an archived one. */
    sequence: number | null;
    amount_minor: number;
    /** "credited", or another while it isn't confirmed. */
    status: string;
    created_at: string;
  }[];
}

export function isResearchPackage({ current, history }: JsonRecord): boolean {
  const sent = readRecord(current);
  return (
    Number.isSafeInteger(sent.amount_minor) &&
    Number.isSafeInteger(sent.threshold_minor) &&
    Number(sent.threshold_minor) > 0 &&
    typeof sent.can_submit === 'boolean' &&
    typeof sent.preview_sha256 === 'string' &&
    /^[0-9a-f]{64}$/.test(sent.preview_sha256) &&
    isRecord(sent.report) &&
    Array.isArray(history)
  );
}

export function readResearchPackage(reply: JsonRecord): ResearchPackage {
  const current = readRecord(reply.current);
  const report = readRecord(current.report);
  return {
    current: {
      sequence: readWholeNumber(current.sequence),
      amount_minor: Number(current.amount_minor),
      threshold_minor: Number(current.threshold_minor),
      can_submit: current.can_submit === true,
      closing: current.closing === true,
      pending_minor: readWholeNumber(current.pending_minor) ?? 0,
      next_eligible_at: readText(current.next_eligible_at),
      preview_sha256: readText(current.preview_sha256),
      report: {
        title: readText(report.title),
        materials: readText(report.materials),
        conclusions: readText(report.conclusions),
      },
    },
    history: readRecords(reply.history).map((entry) => ({
      id: readText(entry.id),
      sequence: readWholeNumber(entry.sequence),
      amount_minor: readWholeNumber(entry.amount_minor) ?? 0,
      status: readText(entry.status),
      created_at: readText(entry.created_at),
    })),
  };
}
