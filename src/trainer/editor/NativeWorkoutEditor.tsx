/*
 * Edits a workout for a ward's day, or a template, in a window of its own. What is written lives
 * in a draft on the device, found by a key made of owner, ward, object and revision; the window
 * and its child components subscribe to the parts of it that they show. Saving builds a command
 * from the draft, submits it, clears the draft and then tells the page. A command whose outcome is
 * unknown stays pending and locks the fields until it is sent again and settled.
 */
import { type ComponentProps, Fragment, type ReactNode, useState } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import type {
  CoachingWorkout,
  WorkoutAssignContext,
  WorkoutTemplate,
} from '@/coaching/clients/records/coachingWorkout';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { localDay } from '@/coaching/kit/monthDays';
import { formatRest, parseRest } from '@/coaching/kit/restTime';
import { TrainingCalendar } from '@/coaching/kit/TrainingCalendar';
import { failureText } from '@/lib/failureText';
import { formatDay, type LocalDay } from '@/lib/localDay';
import { alerts } from '@/platform/alerts';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { CompactExerciseEditor } from './CompactExerciseEditor';
import { EditorWindow } from './EditorWindow';
import { NativeExercisePicker } from './NativeExercisePicker';
import { NativeTrainingTemplates } from './NativeTrainingTemplates';
import { RestApplyPrompt } from './RestApplyPrompt';
import { draftKey, isDraftOf } from './savedDrafts';
import { useTrainingSave } from './useTrainingSave';
import { useDraftPart, useWorkoutDraft } from './useWorkoutDraft';
import { workoutCommand } from './workoutCommand';
import { type DraftRow, draftRows, exerciseKey, MOST_ROWS, toggleExercise } from './workoutDraft';
import { WorkoutOverview } from './WorkoutOverview';

interface NativeWorkoutEditorProps {
  /** The trainer. */
  owner: string;
  /** The trainer again for a template. */
  ward: string;
  /** The day it was opened for. */
  day: LocalDay;
  /** The workout that is changed; null or absent for a new one. */
  original?: CoachingWorkout | null;
  /** That of the day's workouts; a template needs none. */
  context?: WorkoutAssignContext | null;
  /** While the access is checked again: the window stays, what was written is neither shown nor touched. */
  hidden?: boolean;
  /** What was written stays on the phone. */
  onClose: () => void;
  /** With the saved workout's day, or nothing for a template. */
  onSaved: (day?: LocalDay) => void;
  /**
   * Switches the draft key, the shape of the command, the check for past days and the sections on
   * the screen.
   */
  templateMode?: boolean;
  /** One to change, or a copy without an id. */
  template?: WorkoutTemplate | null;
  /** The template that a copy is of. Each has a draft of its own, or the copy of one would open as another's. */
  copied?: WorkoutTemplate;
}

/** A window of its own over the page that opens it, which keeps its place meanwhile. */
export function NativeWorkoutEditor({
  owner,
  ward,
  day,
  original = null,
  context = null,
  hidden = false,
  onClose,
  onSaved,
  templateMode = false,
  template = null,
  copied,
}: NativeWorkoutEditorProps) {
  // For a copy of template "a1" at revision 3 this is "copy-a1-3". The source's revision has to be
  // in the name, because the copy's own is 0.
  const newTemplate = copied ? `copy-${copied.template_id}-${copied.revision}` : 'new';
  // A saved template or workout goes by its id. A new workout goes by its day, so there is one
  // unfinished new workout per ward and day.
  const object = templateMode ? template?.template_id || newTemplate : (original?.workout_id ?? day);
  // Part of the draft key: a draft begun on revision 3 does not open over revision 4.
  const revision = template?.revision ?? original?.revision ?? 0;
  const key = draftKey(owner, templateMode ? 'template' : ward, object, revision);
  const source = template ?? original;
  // A changed workout begins on its own day, even if that differs from the day the editor was
  // opened for.
  const draft = useWorkoutDraft(key, {
    title: source?.title ?? '',
    date: (original?.day as LocalDay | undefined) ?? day,
    rows: draftRows(source),
  });
  const ready = useDraftPart(draft, (state) => state.ready);
  const error = useDraftPart(draft, (state) => state.error);
  const title = useDraftPart(draft, ({ value }) => value.title);
  const date = useDraftPart(draft, ({ value }) => value.date);
  // Just the count, not the rows: typing in a set changes the rows but not this number, so the
  // whole window need not render again.
  const rowCount = useDraftPart(draft, ({ value }) => value.rows.length);
  const save = useTrainingSave(owner);
  const [isPicking, setPicking] = useState(false);
  const [fault, setFault] = useState('');
  // The rest last entered and the index of its row, for the question whether to apply it more
  // widely.
  const [rest, setRest] = useState<{ at: number; text: string } | null>(null);
  // The rows before a rest was applied in bulk, for a single undo; null when there is nothing to
  // take back.
  const [rowsBefore, setRowsBefore] = useState<DraftRow[] | null>(null);
  // A pending command locks the fields even if another editor left it, since nothing new may be
  // sent before it is settled.
  const isLocked = save.busy || !save.ready || save.pending !== null || !ready;
  const message = fault || save.message;

  // Any other change to the rows ends the chance to undo, because putting the old rows back would
  // also wipe out that change.
  function changeRows(change: (rows: DraftRow[]) => DraftRow[]) {
    draft.change(({ rows }) => ({ rows: change(rows) }));
    setRowsBefore(null);
    setFault('');
  }

  /** The question about a rest names a row by its place, which no longer holds. */
  function changeList(change: (rows: DraftRow[]) => DraftRow[]) {
    changeRows(change);
    setRest(null);
  }

  // The other rows keep their identity, so their components see the same object as before.
  const changeRow = (at: number, change: (row: DraftRow) => DraftRow) =>
    changeRows((all) => all.map((row, place) => (place === at ? change(row) : row)));
  const removeRow = (at: number) => changeList((all) => all.filter((_, place) => place !== at));
  const moveUp = (at: number) => changeList((all) => swapped(all, at));

  // Runs on the text as typed: "2,30" is read as 150 seconds and offered as "2:30". The row keeps
  // the typed text unless the trainer applies the offer. Text that cannot be read throws and ends
  // up as the message in the footer.
  function commitRest(at: number, typed: string) {
    try {
      const seconds = parseRest(typed);
      setFault('');
      // Null means there is no rest to offer; a question that is already open stays.
      if (seconds !== null) setRest({ at, text: formatRest(seconds) });
    } catch (failure) {
      setFault(failureText(failure, 'Проверьте тренировку.'));
    }
  }

  function applyRest(reach: 'exercise' | 'workout') {
    if (!rest) return;
    const { at, text } = rest;
    // Read from the draft directly, as this component does not subscribe to the rows. Holding on
    // to the array is enough for the undo, since changes build new rows and leave the old ones
    // alone.
    const { rows } = draft.get().value;
    changeList((all) =>
      all.map((row, place) =>
        reach === 'workout' || place === at
          ? { ...row, sets: row.sets.map((set) => ({ ...set, rest: text })) }
          : row,
      ),
    );
    // Has to follow changeList, which sets this to null; the later of the two updates wins.
    setRowsBefore(rows);
  }

  // Replaces the title along with the rows and leaves the date. Going through changeList also
  // drops an open rest question and the undo, both of which belong to the old rows.
  function takeTemplate(chosen: WorkoutTemplate) {
    draft.change(() => ({ title: chosen.title }));
    changeList(() => draftRows(chosen));
  }

  const loadTemplate = (chosen: WorkoutTemplate) =>
    alerts.show('Загрузить шаблон?', 'Упражнения в текущем черновике будут заменены.', [
      { text: 'Оставить', style: 'cancel' },
      { text: 'Загрузить', onPress: () => takeTemplate(chosen) },
    ]);

  // Reads the draft at the moment of the press and throws on a past day, so callers need a catch.
  // A pending command does not pass through here again: it is resent as it is, with its old
  // request id.
  function buildCommand(cancelled: boolean): TrainingCommand {
    const written = draft.get().value;
    // A cancellation carries the workout as it was saved, so half-finished edits in the draft do
    // not go out with it.
    const content =
      cancelled && original
        ? { day: original.day, title: original.title, rows: draftRows(original) }
        : { ...written, day: written.date };
    // The editor was left open over midnight. Whether a workout may still change on its own day, the service decides.
    const isPast = !templateMode && content.day !== original?.day && content.day < localDay();
    // Days are compared as text, which works because year, month and day stand in that order with
    // leading zeros: "2026-03-11" < "2026-03-12".
    if (isPast) throw new Error('Этот день уже прошёл. Выберите другую дату.');
    const command = workoutCommand({
      owner,
      ward,
      original,
      context,
      requestId: crypto.randomUuid(),
      workoutId: crypto.randomUuid(),
      cancelled,
      ...content,
    });
    // A template takes its title and exercises from the same builder, but the day and ward are
    // left behind.
    if (!templateMode) return command;
    return {
      request_id: command.request_id,
      template_id: template?.template_id || crypto.randomUuid(),
      base_revision: template?.revision ?? 0,
      title: command.title,
      exercises: command.exercises,
      archived: false,
    };
  }

  /** One that another editor had left says nothing about what is written here, which goes on. */
  async function send(command: TrainingCommand) {
    // Settled before the wait, against the draft as it is when the command goes out.
    const isOurs = isDraftOf(command, owner, key, draft.get().value);
    // Without success the draft and the window stay, and the reason shows through save.message.
    if (!(await save.submit(command))) return;
    if (!isOurs) return;
    // Awaited before onSaved, because the page then closes the editor, and a draft still on the
    // disk would open again next time.
    await draft.clear();
    onSaved('day' in command ? (command.day as LocalDay) : undefined);
  }

  // The catch is for what buildCommand throws. send is not awaited, so how the sending went is
  // told by the save state instead.
  function sendNew(cancelled: boolean) {
    setFault('');
    try {
      void send(buildCommand(cancelled));
    } catch (failure) {
      setFault(failureText(failure, 'Проверьте тренировку.'));
    }
  }

  function askToCancel() {
    alerts.show('Отменить тренировку?', 'Она останется в истории как отменённая.', [
      { text: 'Оставить', style: 'cancel' },
      { text: 'Отменить тренировку', style: 'destructive', onPress: () => sendNew(true) },
    ]);
  }

  return (
    <>
      <EditorWindow
        title={headingOf(templateMode, source !== null)}
        hidden={hidden}
        closeDisabled={save.busy}
        onClose={onClose}
        footer={
          <>
            {!!message && (
              <AppText variant="small" tone="soft" centered aria-live="polite">
                {message}
              </AppText>
            )}
            {save.pending ? (
              <EditorAction
                variant="primary"
                label="Проверить незавершённое сохранение"
                busy={save.busy}
                onPress={() => {
                  setFault('');
                  // The stored command and not a new one: the service may already have carried it
                  // out, and a new request id would make it a second save.
                  if (save.pending) void send(save.pending);
                }}
              />
            ) : (
              <EditorAction
                variant="primary"
                label={templateMode ? 'Сохранить шаблон' : 'Сохранить тренировку'}
                busy={save.busy}
                disabled={isLocked || !title.trim() || rowCount === 0}
                onPress={() => sendNew(false)}
              />
            )}
          </>
        }
      >
        <DraftOverview draft={draft} />

        <Heading>{templateMode ? '1. Название шаблона' : '1. Название и дата'}</Heading>
        <EditorInput
          label="Название тренировки"
          value={title}
          onChange={(text) => draft.change(() => ({ title: text }))}
          disabled={isLocked}
        />
        {templateMode ? (
          <Remark>Без даты и подопечного. Этот набор можно назначать повторно.</Remark>
        ) : (
          <TrainingCalendar
            value={date}
            minDate={localDay()}
            onChange={(chosen) => {
              // The complaint about a past day comes up on saving, so another date has to clear it
              // here.
              draft.change(() => ({ date: chosen }));
              setFault('');
            }}
            disabled={isLocked}
          />
        )}

        <Heading>2. Упражнения и подходы</Heading>
        {!templateMode && <NativeTrainingTemplates disabled={isLocked} onSelect={loadTemplate} />}
        {rowCount > 0 && (
          <View style={styles.rows}>
            {Array.from({ length: rowCount }, (_, index) => (
              <Fragment key={index}>
                <DraftExercise
                  draft={draft}
                  index={index}
                  disabled={isLocked}
                  initiallyOpen={index === 0}
                  onChange={changeRow}
                  onRemove={removeRow}
                  onUp={moveUp}
                  onRestCommit={commitRest}
                />
                {rest?.at === index && (
                  <RestApplyPrompt
                    value={rest.text}
                    disabled={isLocked}
                    onApply={applyRest}
                    onDismiss={() => setRest(null)}
                  />
                )}
              </Fragment>
            ))}
          </View>
        )}
        {rowsBefore && (
          <EditorAction
            variant="quiet"
            label="Отменить массовое изменение отдыха"
            disabled={isLocked}
            onPress={() => changeRows(() => rowsBefore)}
          />
        )}
        {rowCount < MOST_ROWS && (
          <EditorAction label="＋ Упражнение" disabled={isLocked} onPress={() => setPicking(true)} />
        )}
        <Remark>RIR — повторения в запасе. Вес и RIR можно оставить пустыми.</Remark>

        <Heading>{templateMode ? '3. В мою библиотеку' : '3. Назначение подопечному'}</Heading>
        {!templateMode && <AppText tone="soft">{`${formatDay(date)} · упражнений: ${rowCount}`}</AppText>}
        {original && !original.cancelled && (
          <EditorAction
            variant="danger"
            label="Отменить тренировку"
            disabled={isLocked}
            onPress={askToCancel}
          />
        )}
        <Remark>
          {error || (ready ? 'Черновик сохраняется на этом устройстве.' : 'Восстанавливаем черновик…')}
        </Remark>
        <EditorAction
          variant="quiet"
          label="Закрыть · продолжить позже"
          disabled={save.busy}
          onPress={onClose}
        />
      </EditorWindow>
      {isPicking && (
        <DraftPicker
          draft={draft}
          owner={owner}
          hidden={hidden}
          onSelect={(exercise) => changeList((all) => toggleExercise(all, exercise))}
          onClose={() => setPicking(false)}
        />
      )}
    </>
  );
}

type Draft = ReturnType<typeof useWorkoutDraft>;

/**
 * Subscribes by itself, so the overview follows the title and the set counts without the window
 * having to render.
 */
function DraftOverview({ draft }: { draft: Draft }) {
  const title = useDraftPart(draft, ({ value }) => value.title);
  // As a text it stays the same until a set comes or goes.
  const structure = useDraftPart(draft, ({ value }) => value.rows.map(({ sets }) => sets.length).join());
  // "3,1" becomes two rows with lengths 3 and 1, which is as much of a row as the overview is
  // given. No rows join to an empty text, and splitting that would yield one row with 0 sets,
  // hence the test.
  const rows = structure ? structure.split(',').map((sets) => ({ sets: { length: Number(sets) } })) : [];
  return <WorkoutOverview rows={rows} title={title} />;
}

type ExerciseProps = Omit<ComponentProps<typeof CompactExerciseEditor>, 'row'>;

/**
 * Reads its row by index from the draft, so typing in one exercise leaves the others as they are.
 */
function DraftExercise({ draft, ...editor }: { draft: Draft } & ExerciseProps) {
  const row = useDraftPart(draft, ({ value }) => value.rows[editor.index]);
  // After a removal the last place may be without a row until the window has taken in the new
  // count; it then shows nothing.
  return row && <CompactExerciseEditor row={row} {...editor} />;
}

type PickerProps = Omit<ComponentProps<typeof NativeExercisePicker>, 'added'>;

/**
 * Follows the rows while the picker is open, so a tick appears as soon as the exercise is in the
 * draft.
 */
function DraftPicker({ draft, ...picker }: { draft: Draft } & PickerProps) {
  const rows = useDraftPart(draft, ({ value }) => value.rows);
  return <NativeExercisePicker added={rows.map(({ exercise }) => exerciseKey(exercise))} {...picker} />;
}

/**
 * A copy counts as known, since it comes with a template, and gets the heading for editing.
 */
function headingOf(templateMode: boolean, isKnown: boolean): string {
  if (templateMode) return isKnown ? 'Редактировать шаблон' : 'Новый шаблон';
  return isKnown ? 'Редактировать тренировку' : 'Новая тренировка';
}

/** With the row at that place one higher. */
function swapped(rows: DraftRow[], at: number): DraftRow[] {
  // For at = 2 this takes rows 1 and 2, and the result reads 0, 2, 1, 3. At 0 the slice would
  // start at -1 and count from the end, so that place is ruled out below.
  const [above, row] = rows.slice(at - 1, at + 1);
  // With nothing above, or no row at that place, the same array comes back unchanged.
  return at > 0 && above && row ? [...rows.slice(0, at - 1), row, above, ...rows.slice(at + 1)] : rows;
}

const Heading = ({ children }: { children: string }) => (
  <AppText variant="subheading" role="heading" aria-level={2}>
    {children}
  </AppText>
);

const Remark = ({ children }: { children: ReactNode }) => (
  <AppText variant="small" tone="muted">
    {children}
  </AppText>
);

const styles = StyleSheet.create({
  rows: {
    // Each has room of its own below it.
    marginBottom: -space.md,
    // At every key a browser lays out a whole flex column again, but of a block only what has changed.
    ...(Platform.OS === 'web' && { display: 'block' as 'flex' }),
  },
});
