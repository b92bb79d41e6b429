import { isRecord, type JsonRecord, readRecords, readText } from '@/lib/read';
import { type CoachingSend, SAVE_NOT_CONFIRMED, soundReply, withQuery } from './coachingSend';
import { type FeedbackReaction, feedbackReactions } from './feedbackReactions';
import { readRevision } from './records/figures';
import { readWorkspaceReceipt, type WorkspaceReceipt } from './records/receipts';

export interface DayFeedbackEntry {
  /** Unique in the day. */
  link_id: string;
  reaction: FeedbackReaction;
  comment: string;
  revision: number;
}

export interface DayFeedbackRecord {
  /** The first is the one that a trainer who can edit works on. */
  items: DayFeedbackEntry[];
  can_edit: boolean;
  /** Goes into the command as it is. Without one nothing can be saved. */
  context: JsonRecord | null;
}

/** And whatever the record's `context` holds. */
export interface FeedbackCommand extends JsonRecord {
  request_id: string;
  ward_id: string;
  day: string;
  base_revision: number;
  reaction: FeedbackReaction;
  comment: string;
}

/** What a trainer said of a ward's day. */
export function createFeedbackClient(send: CoachingSend) {
  return {
    async read(wardId: string, day: string): Promise<DayFeedbackRecord> {
      const { items, can_edit, context } = soundReply(
        await send(withQuery('workspace/feedback', { ward_id: wardId, day })),
        (reply) => Array.isArray(reply.items) && typeof reply.can_edit === 'boolean',
        'Не удалось загрузить обратную связь.',
      );
      return {
        items: readRecords(items).map(readEntry),
        can_edit: can_edit === true,
        context: isRecord(context) ? context : null,
      };
    },

    async save(command: FeedbackCommand): Promise<WorkspaceReceipt> {
      return readWorkspaceReceipt(await send('workspace/feedback', command), SAVE_NOT_CONFIRMED);
    },
  };
}

const readEntry = (entry: JsonRecord): DayFeedbackEntry => ({
  link_id: readText(entry.link_id),
  reaction: feedbackReactions.find(({ code }) => code === entry.reaction)?.code ?? '',
  comment: readText(entry.comment),
  revision: readRevision(entry.revision),
});
