/*
 * Saves a workout's content as a template with one button and one line of text for the outcome.
 * `workoutTemplateSource` reduces a workout to what a template needs, and the button asks `source`
 * for such content only when pressed. A change that is still waiting goes first, so a press may
 * send that one instead.
 */
import { useState } from 'react';
import type { TemplateCommand } from '@/coaching/clients/createWorkoutClient';
import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import { isSameCommand } from '@/coaching/commands/createCommandSlot';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { failureText } from '@/lib/failureText';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { useTrainingSave } from './useTrainingSave';

/**
 * The content alone. Ids, revision and the archived flag are added at the press.
 */
type TemplateSource = Pick<TemplateCommand, 'title' | 'exercises'>;

/** What a workout leaves to a template. */
export const workoutTemplateSource = ({ title, snapshot }: CoachingWorkout): TemplateSource => ({
  title,
  exercises: snapshot.map(({ exercise: { source, exercise_id, version }, note, sets }) => ({
    source,
    exercise_id,
    version,
    note,
    sets: sets.map(({ reps, seconds, ...set }) => ({
      ...(seconds === null ? { reps } : { seconds }),
      ...set,
    })),
  })),
});

interface SaveWorkoutTemplateProps {
  /** The trainer. */
  owner: string;
  /** Asked when the button is pressed. */
  source: () => TemplateSource;
  disabled?: boolean;
}

/** Key it by what it saves: once saved, it can't be pressed again. */
export function SaveWorkoutTemplate({ owner, source, disabled }: SaveWorkoutTemplateProps) {
  const save = useTrainingSave(owner);
  const [isAdded, setAdded] = useState(false);
  const [fault, setFault] = useState('');

  // A waiting command is sent again as it stands, with its own `request_id`; new ids are drawn
  // only when nothing is pending. `source` is called inside the `try`, so its failure is shown as
  // a message too.
  async function press() {
    setFault('');
    try {
      const { title, exercises } = source();
      const command = save.pending ?? {
        request_id: crypto.randomUuid(),
        template_id: crypto.randomUuid(),
        base_revision: 0,
        title,
        exercises,
        archived: false,
      };
      // The waiting change may be a workout or an exercise, which this button must not send.
      if (!('template_id' in command)) {
        setFault('Сначала завершите сохранение тренировки в редакторе.');
        return;
      }
      const isSaved = await save.submit(command);
      // A template of another workout may have been waiting.
      const sent = { title: command.title, exercises: command.exercises };
      // If template A was waiting while the button holds B, the press delivers A, the contents
      // differ, and the button stays usable for B. Ids are left out of the comparison, since new
      // ones are drawn for each new command.
      if (isSaved && isSameCommand(sent, { title, exercises })) setAdded(true);
    } catch (failure) {
      setFault(failureText(failure, 'Не удалось сохранить шаблон.'));
    }
  }

  // A fault of this press comes before the message of the save, which is dropped after success
  // because the label already tells it.
  const message = fault || (isAdded ? '' : save.message);
  const waitingLabel = save.pending ? 'Проверить предыдущее сохранение' : 'Сохранить как шаблон';
  return (
    <>
      <EditorAction
        label={isAdded ? '✓ Добавлено в мои шаблоны' : waitingLabel}
        busy={save.busy}
        disabled={disabled || isAdded || !save.ready}
        onPress={() => void press()}
      />
      {!!message && (
        <AppText variant="small" tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
    </>
  );
}
