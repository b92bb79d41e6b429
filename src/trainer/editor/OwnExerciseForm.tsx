/*
 * Lets a trainer write an exercise of their own or change an existing one, and hands the result to
 * `onSave` as a command. The name, description and muscle groups live in a kept form that is found
 * by owner, exercise id and version. Edits go through `change`, and saving reads the form as it
 * was last rendered.
 */
import type { OwnExerciseCommand } from '@/coaching/clients/createWorkoutClient';
import type { CoachingExercise, ExerciseGroup } from '@/coaching/clients/records/coachingExercise';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Chips } from '@/ui/Chips';
import { ownExerciseForm } from './savedDrafts';

const DESCRIPTION_LENGTH = 4000;

interface OwnExerciseFormProps {
  owner: string;
  /** Null for a new one. */
  exercise: CoachingExercise | null;
  groups: readonly ExerciseGroup[];
  /**
   * Locks the fields, the chips and the save button, but not the way back to the list.
   */
  disabled: boolean;
  saving: boolean;
  onSave: (command: OwnExerciseCommand) => void;
  onClose: () => void;
}

export function OwnExerciseForm({
  owner,
  exercise,
  groups,
  disabled,
  saving,
  onSave,
  onClose,
}: OwnExerciseFormProps) {
  // `ownExerciseForm` turns version 0 into the object "own exercise new", so an owner has one form
  // for whatever is new. Exercise "a7" at version 3 gets "own exercise a7" with revision 3, a
  // different place from that of version 2.
  const { form, change, forget } = useKeptForm(
    ownExerciseForm(owner, exercise?.exercise_id ?? '', exercise?.version ?? 0),
    {
      name: exercise?.name ?? '',
      description: exercise?.description ?? '',
      chosen: exercise?.muscle_groups ?? [],
    },
  );
  const { name, description, chosen } = form;

  // A new exercise gets its id at the press, which is why the form can't be kept under it. The
  // form isn't forgotten here: `forgetDraftsOf` does that for an exercise command after the
  // service has answered.
  const save = () =>
    onSave({
      request_id: crypto.randomUuid(),
      exercise_id: exercise?.exercise_id ?? crypto.randomUuid(),
      base_revision: exercise?.version ?? 0,
      name: name.trim(),
      description: description.trim(),
      archived: false,
      muscle_groups: chosen,
    });

  function toggle(id: string) {
    // With ['a', 'b'] chosen, 'b' leaves ['a'] and 'c' gives ['a', 'b', 'c']. A new array each
    // time keeps `exercise.muscle_groups` from being changed in place.
    change({ chosen: chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id] });
  }

  return (
    <>
      <EditorInput
        label="Название упражнения"
        value={name}
        onChange={(text) => change({ name: text })}
        disabled={disabled}
      />
      <EditorInput
        multiline
        label="Техника выполнения"
        maxLength={DESCRIPTION_LENGTH}
        value={description}
        onChange={(text) => change({ description: text })}
        disabled={disabled}
      />
      <AppText variant="small" tone="muted">
        Группы мышц · можно выбрать несколько
      </AppText>
      <Chips
        label="Группы мышц"
        options={groups.map(({ id, label }) => ({ value: id, label }))}
        selected={chosen}
        onPress={toggle}
        disabled={disabled}
      />
      <EditorAction
        variant="primary"
        label="Сохранить своё упражнение"
        busy={saving}
        disabled={disabled || !name.trim() || chosen.length === 0}
        onPress={save}
      />
      <EditorAction
        variant="quiet"
        label="К списку упражнений"
        disabled={saving}
        onPress={() => {
          // Leaving this way gives up what was typed. The button is off while saving, so the form
          // can't be dropped from here under a running save.
          forget();
          onClose();
        }}
      />
    </>
  );
}
