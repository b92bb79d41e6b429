import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { StepNumber } from '@/ui/StepNumber';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { DraftSetHeads, DraftSetLine, SET_FIELDS } from './DraftSetLine';
import { isSoundField } from './workoutCommand';
import { type DraftRow, type DraftSet, emptySet, MOST_SETS } from './workoutDraft';

const NOTE_LENGTH = 1000;

interface CompactExerciseEditorProps {
  row: DraftRow;
  /** Its position, which every callback is told. */
  index: number;
  disabled: boolean;
  initiallyOpen?: boolean;
  /** Gets the way to the changed row, so that two changes at once keep both. */
  onChange: (index: number, change: (row: DraftRow) => DraftRow) => void;
  onRemove: (index: number) => void;
  onUp: (index: number) => void;
  onRestCommit: (index: number, text: string) => void;
}

/** One exercise. Give it callbacks that stay the same: a key then redraws one set of one exercise. */
export function CompactExerciseEditor({ initiallyOpen = true, ...editor }: CompactExerciseEditorProps) {
  const [isOpen, setOpen] = useState(initiallyOpen);
  const { row, index } = editor;
  const isSound = row.sets.every((set) => SET_FIELDS.every((field) => isSoundField(set, field)));
  return (
    <View style={styles.exercise}>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.header}>
        <StepNumber number={index + 1} />
        <View style={styles.words}>
          <AppText variant="bodyStrong">{row.exercise.name}</AppText>
          <AppText variant="small" tone={isSound ? 'muted' : 'danger'}>
            {`${row.sets.length} подхода · ${isOpen ? 'свернуть' : 'раскрыть'}`}
          </AppText>
        </View>
        <AppText tone="muted">{isOpen ? '▾' : '▸'}</AppText>
      </Tappable>
      {isOpen && <OpenExercise {...editor} />}
    </View>
  );
}

function OpenExercise({
  row: { exercise, note, sets },
  index,
  disabled,
  onChange,
  onRemove,
  onUp,
  onRestCommit,
}: Omit<CompactExerciseEditorProps, 'initiallyOpen'>) {
  const [hasNote, setHasNote] = useState(false);
  const largeText = useLargeText();
  const field = useFieldChain(fieldNames(sets.length), stay);

  const changeSets = (change: (sets: DraftSet[]) => DraftSet[]) =>
    onChange(index, (row) => ({ ...row, sets: change(row.sets) }));
  const changeSet = (at: number, changes: Partial<DraftSet>) =>
    changeSets((all) => all.map((set, place) => (place === at ? { ...set, ...changes } : set)));
  const removeSet = (at: number) => changeSets((all) => all.filter((_, place) => place !== at));
  const commitRest = (text: string) => onRestCommit(index, text);

  function askToRemove() {
    alerts.show('Убрать упражнение?', exercise.name, [
      { text: 'Оставить', style: 'cancel' },
      { text: 'Убрать', style: 'destructive', onPress: () => onRemove(index) },
    ]);
  }

  return (
    <View style={styles.sets}>
      <AppText variant="small" tone="muted">
        Отдых: 3 — минуты; 0:40 — секунды.
      </AppText>
      {!largeText && <DraftSetHeads />}
      {sets.map((set, at) => (
        <DraftSetLine
          key={at}
          set={set}
          at={at}
          disabled={disabled}
          canRemove={sets.length > 1}
          field={field}
          onChange={changeSet}
          onRemove={removeSet}
          onRestCommit={commitRest}
        />
      ))}
      <View style={styles.actions}>
        <Button
          compact
          variant="secondary"
          label="＋ Подход"
          disabled={disabled || sets.length >= MOST_SETS}
          onPress={() => changeSets((all) => [...all, { ...(all.at(-1) ?? emptySet()) }])}
        />
        <Button
          compact
          variant="quiet"
          label={`Комментарий ${note ? '●' : ''}`.trim()}
          aria-expanded={hasNote}
          onPress={() => setHasNote(!hasNote)}
        />
      </View>
      {hasNote && (
        <EditorInput
          multiline
          label="Комментарий подопечному"
          maxLength={NOTE_LENGTH}
          value={note}
          onChange={(text) => onChange(index, (row) => ({ ...row, note: text }))}
          disabled={disabled}
        />
      )}
      <View style={[styles.actions, styles.aligned]}>
        {index > 0 && (
          <Button compact variant="quiet" label="↑ Выше" disabled={disabled} onPress={() => onUp(index)} />
        )}
        <Button
          compact
          variant="quiet"
          label="Удалить упражнение"
          disabled={disabled}
          onPress={askToRemove}
        />
      </View>
    </View>
  );
}

const stay = () => {};

const fieldNames = (sets: number) =>
  Array.from({ length: sets }, (_, at) => SET_FIELDS.map((name) => `${name}${at}`)).flat();

const styles = StyleSheet.create({
  exercise: { borderTopWidth: 1, borderTopColor: lines.soft, paddingBottom: space.md },
  header: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.sm },
  words: { flex: 1 },
  sets: { gap: space.sm, paddingBottom: space.md },
  actions: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm },
  // Buttons without an outline begin where the text above them does.
  aligned: { marginLeft: -space.lg },
});
