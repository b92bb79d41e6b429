/*
 * Turns each training call of the coaching screens into one request through the given `send` and
 * hands back typed records. Reads go through `readList`, which wants an `items` array before
 * anything is taken from the reply; writes go through `post`, which wants a save receipt. The
 * client holds no state between calls, so offsets, request ids and base revisions all come from
 * the caller. Saves of workouts, templates and own exercises share one method, and the fields of
 * the command choose the path.
 */
import { readRecords, readText, readWholeNumber } from '@/lib/read';
import { type CoachingSend, INVALID_REPLY, SAVE_NOT_CONFIRMED, soundReply, withQuery } from './coachingSend';
import {
  type ExerciseGroup,
  type ExercisePage,
  readExerciseGroup,
  readExercisePage,
} from './records/coachingExercise';
import {
  type CoachingWorkout,
  readAssignContext,
  readCoachingWorkout,
  readWorkoutTemplate,
  type WorkoutAssignContext,
  type WorkoutSet,
  type WorkoutTemplate,
} from './records/coachingWorkout';
import { type CoachingSaveReceipt, readSaveReceipt } from './records/receipts';
import { type BodyValues, readWardProgress, type WardProgressDetail } from './records/wardProgress';

export interface WorkoutDayPage {
  items: CoachingWorkout[];
  context: WorkoutAssignContext;
  /** The service's day, empty when it names none. */
  today: string;
}

export interface WorkoutCalendarPage {
  /** One entry for each day with workouts. */
  items: { day: string; status: string }[];
}

export interface TemplatePage {
  items: WorkoutTemplate[];
  /**
   * A number here can be handed back to `templates` as its offset; null means the reply gave none
   * to go on with.
   */
  next_offset: number | null;
}

export interface MeasurementCommand {
  request_id: string;
  measurement_day: string;
  base_revision: number;
  values: BodyValues;
}

interface CommandExercise {
  source: string;
  exercise_id: string;
  version: number;
  note: string;
  /**
   * A field may be left out here, while a set read from a reply has all five, with null for the
   * unknown ones.
   */
  sets: Partial<WorkoutSet>[];
}

export interface WorkoutCommand {
  request_id: string;
  workout_id: string;
  /**
   * The revision the edit started from, 0 for a workout that is new.
   */
  base_revision: number;
  ward_id: string;
  /**
   * This and `consent_revision` have the form `readAssignContext` gives them, where an empty link
   * id has become null.
   */
  link_id: string | null;
  consent_revision: number | null;
  day: string;
  title: string;
  exercises: CommandExercise[];
  cancelled: boolean;
}

export interface TemplateCommand {
  request_id: string;
  template_id: string;
  base_revision: number;
  title: string;
  exercises: CommandExercise[];
  archived: false;
}

export interface OwnExerciseCommand {
  request_id: string;
  exercise_id: string;
  base_revision: number;
  name: string;
  description: string;
  archived: false;
  muscle_groups: string[];
}

export type TrainingCommand = WorkoutCommand | TemplateCommand | OwnExerciseCommand;

const SEARCH_LIMIT = 20;

/** Workouts, exercises, templates, measurements and a ward's progress. */
export function createWorkoutClient(send: CoachingSend) {
  // Only the array itself is checked, so an empty list passes; what its entries hold is left to
  // the readers that map them.
  const readList = async (path: string) =>
    soundReply(await send(path), ({ items }) => Array.isArray(items), INVALID_REPLY);

  // Resolves only for a reply with a boolean `replayed` and a safe integer `revision`; `otherwise`
  // is handed to both of these checks.
  async function post(path: string, command: object, otherwise: string): Promise<CoachingSaveReceipt> {
    return readSaveReceipt(await send(path, command), otherwise);
  }

  // Both exercise searches differ only in their path. The page size is fixed, so `catalog('жим',
  // 20)` asks for at most 20 matches from offset 20 on.
  async function search(path: string, q: string, offset: number, group: string): Promise<ExercisePage> {
    return readExercisePage(await readList(withQuery(path, { q, offset, limit: SEARCH_LIMIT, group })));
  }

  return {
    measurement: (command: MeasurementCommand) => post('workspace/measurements', command, SAVE_NOT_CONFIRMED),

    async progress(wardId: string): Promise<WardProgressDetail> {
      return readWardProgress(await readList(withQuery('workspace/progress', { ward_id: wardId })));
    },

    /** The month that holds the day. */
    async calendar(day: string, wardId: string): Promise<WorkoutCalendarPage> {
      const { items } = await readList(withQuery('workouts/calendar', { day, ward_id: wardId }));
      return {
        items: readRecords(items).map((entry) => ({
          day: readText(entry.day),
          status: readText(entry.status),
        })),
      };
    },

    catalog: (q = '', offset = 0, group = '') => search('exercises/catalog', q, offset, group),

    searchOwn: (q = '', offset = 0, group = '') => search('exercises/search-own', q, offset, group),

    async groups(): Promise<{ items: ExerciseGroup[] }> {
      const { items } = await readList('exercises/groups');
      return { items: readRecords(items).map(readExerciseGroup) };
    },

    async templates(offset = 0): Promise<TemplatePage> {
      const { items, next_offset } = await readList(withQuery('templates', { offset }));
      return {
        items: readRecords(items).map(readWorkoutTemplate),
        next_offset: readWholeNumber(next_offset),
      };
    },

    async workouts(day: string, wardId: string): Promise<WorkoutDayPage> {
      // The reply is kept whole because `context` and `today` stand beside `items` in it and are
      // read too.
      const reply = await readList(withQuery('workouts', { day, ward_id: wardId }));
      return {
        items: readRecords(reply.items).map(readCoachingWorkout),
        context: readAssignContext(reply.context),
        today: readText(reply.today),
      };
    },

    save: (command: TrainingCommand) => post(pathOf(command), command, INVALID_REPLY),
  };
}

export type WorkoutClient = ReturnType<typeof createWorkoutClient>;

/** The field decides, whatever it holds: a stored command may be of any age. */
function pathOf(command: TrainingCommand): string {
  // Only keys of the command itself count, not the `exercise_id` inside its `exercises`. A
  // template command has no `workout_id` and so goes to `templates`. Whatever has neither key goes
  // to `exercises`, so a further kind of command needs its own check before that fallback.
  if ('workout_id' in command) return 'workouts';
  return 'template_id' in command ? 'templates' : 'exercises';
}
