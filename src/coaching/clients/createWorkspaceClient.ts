/*
 * Reads a trainer's roster or one ward's day, and sends the workspace commands. Both reads pass a
 * check of the reply before a record reader takes it apart, and a saved command comes back as just
 * its new revision. Nothing is remembered between calls.
 */
import type { Macros } from '@/lib/nutrition/per100';
import { isRecord } from '@/lib/read';
import { type CoachingSend, SAVE_NOT_CONFIRMED, soundReply, withQuery } from './coachingSend';
import type { ReportedSet, WorkoutReportStatus } from './records/coachingWorkout';
import { readWorkspaceReceipt, type WorkspaceReceipt } from './records/receipts';
import { readRosterPage, readWardDay, type WardDayDetail, type WardRosterPage } from './records/wardDay';

interface CommandEnvelope {
  request_id: string;
  ward_id: string;
  /**
   * The revision the change was based on; what it counts depends on the kind of command.
   */
  base_revision: number;
}

/** A member's account of a workout. Its base is the report's revision. */
export interface ReportCommand extends CommandEnvelope {
  /**
   * The three kinds go to the same path, so this literal tells them apart, both in the request and
   * for the type checker.
   */
  kind: 'report';
  workout_id: string;
  workout_revision: number;
  status: WorkoutReportStatus;
  sets: ReportedSet[];
  note: string;
}

export interface TargetsCommand extends CommandEnvelope, Macros {
  kind: 'targets';
  link_id: string | null;
  consent_revision: number | null;
  effective_day: string;
}

export interface AliasCommand extends CommandEnvelope {
  kind: 'alias';
  link_id: string | null;
  alias: string;
  icon: string;
}

export type WorkspaceCommand = ReportCommand | TargetsCommand | AliasCommand;

/** The trainer's wards, and one ward's day: the trainer's view of it or the member's own. */
export function createWorkspaceClient(send: CoachingSend) {
  return {
    async roster(day: string, q = '', after = ''): Promise<WardRosterPage> {
      const reply = await send(withQuery('workspace/roster', { day, q, after }));
      return readRosterPage(soundReply(reply, ({ items }) => Array.isArray(items), 'Некорректная сводка.'));
    },

    /** With an asker it goes out with their token or not at all. */
    async detail(wardId: string, day: string, asker?: string): Promise<WardDayDetail> {
      // The `undefined` stands where a command would, so that `asker` lands in the third place.
      const reply = await send(withQuery('workspace/detail', { ward_id: wardId, day }), undefined, asker);
      // The reply must name the ward and the day that were asked for. An answer for 2025-03-20 to
      // a question about 2025-03-19 is refused, not shown under the wrong date.
      return readWardDay(
        soundReply(
          reply,
          (sent) => sent.ward_id === wardId && sent.day === day && isRecord(sent.access),
          'Некорректная карточка.',
        ),
      );
    },

    async save(command: WorkspaceCommand): Promise<WorkspaceReceipt> {
      return readWorkspaceReceipt(await send('workspace/command', command), SAVE_NOT_CONFIRMED);
    },
  };
}
