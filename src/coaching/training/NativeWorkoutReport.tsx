import { memo, useState } from 'react';
import { View } from 'react-native';
import { failureText } from '@/lib/failureText';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { ProgressBar } from '@/ui/ProgressBar';
import { Tappable } from '@/ui/Tappable';
import { useLatest } from '@/ui/useLatest';
import type { ReportCommand } from '../clients/createWorkspaceClient';
import type { CoachingWorkout } from '../clients/records/coachingWorkout';
import { useKeptForm } from '../commands/useKeptForm';
import { EditorAction } from '../kit/EditorAction';
import { EditorInput } from '../kit/EditorInput';
import { workoutSummary } from './exerciseSummary';
import { NativeReportExercise } from './NativeReportExercise';
import { type ExerciseEdits, exerciseFacts, reportCommand, reportFacts, type SetEdit } from './reportCommand';
import { nativeReportDelivery } from './reportDelivery';
import { editsOf, enter, enterSet, isSameReport, reportPlace, untouchedReport } from './reportEntries';
import { WorkoutClock } from './WorkoutClock';
import { workoutClock } from './workoutClock';

interface NativeWorkoutReportProps {
  workout: CoachingWorkout;
  /** Told of the report that was sent, and its revision. */
  onSaved: (sent: ReportCommand, revision: number) => void;
  /** The workout or its report has changed meanwhile. */
  onOutdated?: () => void;
}

const NOTE_LENGTH = 2000;

/** One that an earlier press had stored. What was entered since is still in the form. */
const EARLIER_SENT_TEXT = 'Отправлен предыдущий отчёт. Новые отметки ещё не отправлены: сохраните ещё раз.';

/** Gives what the member reads of how it ended. */
async function send(
  given: ReportCommand,
  { onSaved, onOutdated }: Pick<NativeWorkoutReportProps, 'onSaved' | 'onOutdated'>,
): Promise<string> {
  const isSameMember = watchMember();
  try {
    const { command, receipt } = await nativeReportDelivery.deliver(given.ward_id, given);
    if (!isSameMember()) return '';
    onSaved(command, receipt.revision);
    return isSameReport(command, given) ? 'Отчёт сохранён.' : EARLIER_SENT_TEXT;
  } catch (error) {
    if (readRecord(error).status === 409) onOutdated?.();
    return failureText(error, 'Повторите отправку.');
  }
}

/** One workout: the member marks what was done, corrects it and sends it to the trainer. */
export function NativeWorkoutReport({ workout, onSaved, onOutdated }: NativeWorkoutReportProps) {
  const { ward_id: ward, workout_id: id, snapshot, cancelled, report } = workout;
  const place = reportPlace(workout);
  const { form } = useKeptForm(place, untouchedReport(workout));
  const view = useKeptForm(
    { owner: ward, object: `workout report view ${id}`, revision: 0 },
    { openExercise: 0, isNoteOpen: !!report?.note },
  );
  const [isBusy, setBusy] = useState(false);
  const [status, setStatus] = useState('');

  const edits = editsOf(workout, form);
  const facts = reportFacts(workout, edits);
  const done = facts.filter(({ isDone }) => isDone).length;
  const isLocked = isBusy || cancelled;
  const isOwnPlan = workout.author_id === ward;
  const noteLabel = isOwnPlan ? 'Комментарий' : 'Комментарий тренеру';
  const { openExercise, isNoteOpen } = view.form;
  const clockKey = `coaching.clock.${ward}.${id}`;
  // Straight to the clock, so that mark and rest are drawn together.
  const startRest = useLatest((seconds: number) => workoutClock(clockKey).rest(seconds));

  const edit = useLatest((exercise: number, set: number, changes: SetEdit) => {
    setStatus('');
    enterSet(workout, exercise, set, changes);
  });
  const toggle = useLatest((exercise: number) =>
    view.change({ openExercise: exercise === openExercise ? -1 : exercise }),
  );

  const save = useLatest(async (isSkipped: boolean) => {
    if (isBusy) return;
    const command = reportCommand(workout, facts, form.note, crypto.randomUuid(), isSkipped);
    setBusy(true);
    setStatus('Сохраняем…');
    enter(workout, { isSkipped });
    setStatus(await send(command, { onSaved, onOutdated }));
    setBusy(false);
  });

  const skip = useLatest(() => {
    if (done === 0) return void save(true);
    alerts.show('Пропустить тренировку?', 'Отмеченные подходы не попадут в отчёт.', [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Пропустил', style: 'destructive', onPress: () => void save(true) },
    ]);
  });

  return (
    <View role="group" aria-label={workout.title}>
      <Card title={workout.title}>
        <AppText variant="small" tone="soft">
          {workoutSummary(workout, done, facts.length)}
        </AppText>
        <ProgressBar value={done} max={facts.length} label="Выполнено подходов" />
        {!cancelled && <WorkoutClock storageKey={clockKey} />}
        <View>
          {snapshot.map((_row, index) => (
            <ExerciseOfReport
              key={index}
              workout={workout}
              index={index}
              edits={edits[index]}
              isOpen={index === openExercise}
              isLocked={isLocked}
              onToggle={toggle}
              onChange={edit}
              onRest={startRest}
            />
          ))}
        </View>
        <Tappable aria-expanded={isNoteOpen} onPress={() => view.change({ isNoteOpen: !isNoteOpen })}>
          <AppText variant="bodyStrong" tone="accent">
            {`${noteLabel} ${isNoteOpen ? '⌃' : '⌄'}`}
          </AppText>
        </Tappable>
        {isNoteOpen && (
          <EditorInput
            label="Комментарий тренеру"
            labelHidden
            multiline
            placeholder="Как прошла тренировка?"
            maxLength={NOTE_LENGTH}
            value={form.note}
            onChange={(note) => {
              setStatus('');
              enter(workout, { note });
            }}
            disabled={isLocked}
          />
        )}
        {!cancelled && (
          <>
            <EditorAction
              variant="primary"
              label="Сохранить выполнение"
              disabled={isBusy || done === 0}
              onPress={() => void save(false)}
            />
            <EditorAction variant="quiet" label="Пропустил тренировку" disabled={isBusy} onPress={skip} />
          </>
        )}
        {!!status && (
          <AppText variant="small" tone="soft" centered aria-live="polite">
            {status}
          </AppText>
        )}
      </Card>
    </View>
  );
}

interface ExerciseOfReportProps {
  workout: CoachingWorkout;
  index: number;
  edits: ExerciseEdits | undefined;
  isOpen: boolean;
  isLocked: boolean;
  onToggle: (exercise: number) => void;
  onChange: (exercise: number, set: number, changes: SetEdit) => void;
  onRest: (seconds: number) => void;
}

/** Draws anew only what its own sets change: a mark has to show at once, however long the workout. */
const ExerciseOfReport = memo(function ExerciseOfReport(props: ExerciseOfReportProps) {
  const { workout, index, edits, isOpen, isLocked, onToggle, onChange, onRest } = props;
  const row = workout.snapshot[index];
  const facts = exerciseFacts(workout, index, edits);
  // Made here, they stay the same for as long as their exercise does, and its untouched sets aren't drawn anew.
  const toggle = () => onToggle(index);
  const change = (set: number, changes: SetEdit) => onChange(index, set, changes);
  return (
    row && (
      <NativeReportExercise
        row={row}
        index={index}
        facts={facts}
        open={isOpen}
        disabled={isLocked}
        onToggle={toggle}
        onChange={change}
        onRest={onRest}
      />
    )
  );
});
