import { useEffect, useState, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { TrainingCommand } from '@/coaching/clients/createWorkoutClient';
import type { CoachingExercise, ExerciseGroup } from '@/coaching/clients/records/coachingExercise';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { coachingWorkouts } from '@/coaching/transport/coachingClients';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Chips } from '@/ui/Chips';
import { List } from '@/ui/List';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { createExerciseSearch, type ExerciseMode } from './createExerciseSearch';
import { EditorWindow } from './EditorWindow';
import { ExerciseChoice } from './ExerciseChoice';
import { OwnExerciseForm } from './OwnExerciseForm';
import { useTrainingSave } from './useTrainingSave';
import { exerciseKey } from './workoutDraft';

const MODES = { catalogue: 'Справочник', own: 'Мои' } satisfies Record<ExerciseMode, string>;
const QUERY_LENGTH = 160;

interface NativeExercisePickerProps {
  /** The trainer. */
  owner: string;
  /** The keys of the exercises that the workout has already. */
  added?: readonly string[];
  hidden?: boolean;
  /** Adds the exercise, or takes it out. */
  onSelect: (exercise: CoachingExercise) => void;
  onClose: () => void;
}

/** Over the editor: exercises of the catalogue and the trainer's own, which are written here too. */
export function NativeExercisePicker({
  owner,
  added = [],
  hidden,
  onSelect,
  onClose,
}: NativeExercisePickerProps) {
  const [exercises] = useState(() => createExerciseSearch(coachingWorkouts));
  const found = useSyncExternalStore(exercises.subscribe, exercises.get);
  const save = useTrainingSave(owner);
  const [form, setForm] = useState<{ exercise: CoachingExercise | null } | null>(null);
  const groups = useExerciseGroups(form !== null);
  const [expanded, setExpanded] = useState('');
  useEffect(() => exercises.open(), [exercises]);

  const { query, mode, group, items, facets, nextOffset, isSearching } = found;
  const isBlocked = isSearching || save.busy || !save.ready || save.pending !== null;
  const message = found.message || save.message;

  async function send(command: TrainingCommand, searched: string) {
    if (!(await save.submit(command))) return;
    setForm(null);
    void exercises.search({ mode: 'own', group: searched });
  }

  const status = (
    <>
      {isSearching && items.length === 0 && <Notice kind="busy" text="Ищем упражнения…" />}
      {!!message && (
        <AppText variant="small" tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
      {save.pending && (
        <EditorAction
          label="Проверить предыдущее сохранение"
          busy={save.busy}
          onPress={() => save.pending && void send(save.pending, group)}
        />
      )}
    </>
  );

  return (
    <EditorWindow
      title="Выбрать упражнение"
      hidden={hidden}
      closeDisabled={save.busy}
      scroll={form !== null}
      onClose={onClose}
      footer={
        <EditorAction
          variant={form ? 'secondary' : 'primary'}
          label={`Готово · ${added.length} упражнений`}
          disabled={save.busy}
          onPress={onClose}
        />
      }
    >
      {form ? (
        <>
          {status}
          <OwnExerciseForm
            owner={owner}
            exercise={form.exercise}
            groups={groups}
            disabled={isBlocked}
            saving={save.busy}
            onSave={(command) => void send(command, '')}
            onClose={() => setForm(null)}
          />
        </>
      ) : (
        <List
          aria-label="Упражнения"
          data={items}
          extraData={[added, expanded, isBlocked]}
          keyExtractor={(exercise, place) => `${exerciseKey(exercise)} ${place}`}
          ListHeaderComponent={
            <View style={styles.head}>
              <Segmented
                label="Где искать"
                options={Object.entries(MODES).map(([value, label]) => ({
                  value: value as ExerciseMode,
                  label: value === mode ? `✓ ${label}` : label,
                }))}
                selected={mode}
                disabled={isBlocked}
                onPress={(chosen) => void exercises.search({ mode: chosen, group: '' })}
              />
              <QueryLine
                query={query}
                disabled={isBlocked}
                onChange={exercises.type}
                onSearch={() => void exercises.search({ group: '' })}
              />
              <ScrollView
                horizontal
                tabIndex={0}
                showsHorizontalScrollIndicator={false}
                keyboardShouldPersistTaps="handled"
                style={styles.groups}
                contentContainerStyle={styles.groupsContent}
              >
                <Chips
                  label="Группа мышц"
                  options={[
                    { value: '', label: 'Все' },
                    ...facets
                      .filter(({ count }) => count > 0)
                      .map(({ id, label, count }) => ({ value: id, label: `${label} · ${count}` })),
                  ]}
                  selected={group}
                  disabled={isBlocked}
                  onPress={(id) => void exercises.search({ group: id })}
                />
              </ScrollView>
              {mode === 'own' && (
                <EditorAction
                  label="＋ Своё упражнение"
                  disabled={isBlocked}
                  onPress={() => setForm({ exercise: null })}
                />
              )}
              {status}
            </View>
          }
          renderItem={({ item }) => {
            const key = exerciseKey(item);
            return (
              <ExerciseChoice
                exercise={item}
                groups={labelsOf(item, groups)}
                isAdded={added.includes(key)}
                isExpanded={key === expanded}
                disabled={isBlocked}
                onExpand={() => setExpanded(key === expanded ? '' : key)}
                onToggle={() => onSelect(item)}
                onEdit={item.source === 'custom' ? () => setForm({ exercise: item }) : undefined}
              />
            );
          }}
          ListFooterComponent={
            nextOffset === null ? null : (
              <EditorAction
                label="Показать ещё упражнения"
                disabled={isBlocked}
                onPress={() => void exercises.search({ offset: nextOffset })}
              />
            )
          }
        />
      )}
    </EditorWindow>
  );
}

interface QueryLineProps {
  query: string;
  disabled: boolean;
  onChange: (query: string) => void;
  onSearch: () => void;
}

function QueryLine({ query, disabled, onChange, onSearch }: QueryLineProps) {
  const largeText = useLargeText();
  return (
    <View style={largeText ? styles.column : styles.line}>
      <SearchField
        label="Название · например, жим"
        value={query}
        onChangeText={onChange}
        onSubmitEditing={onSearch}
        maxLength={QUERY_LENGTH}
        readOnly={disabled}
        style={!largeText && styles.query}
      />
      <Button variant="secondary" label="Найти" disabled={disabled} onPress={onSearch} />
    </View>
  );
}

/** After a failure ids stand in for the names, but the form has nothing to choose from: it asks again. */
function useExerciseGroups(isFormOpen: boolean) {
  const [groups, setGroups] = useState<readonly ExerciseGroup[]>([]);
  const isMissing = groups.length === 0;
  useEffect(() => {
    if (!isMissing) return;
    let isOpen = true;
    coachingWorkouts.groups().then(
      ({ items }) => isOpen && setGroups(items),
      () => {},
    );
    return () => void (isOpen = false);
  }, [isFormOpen, isMissing]);
  return groups;
}

const labelsOf = ({ muscle_groups: ids }: CoachingExercise, groups: readonly ExerciseGroup[]) =>
  ids.map((id) => groups.find((group) => group.id === id)?.label ?? id).join(' · ');

const styles = StyleSheet.create({
  head: { gap: space.sm, paddingBottom: space.sm },
  line: { flexDirection: 'row', gap: space.sm },
  column: { gap: space.sm },
  query: { flex: 1 },
  groups: { flexGrow: 0, marginHorizontal: -space.lg },
  groupsContent: { paddingHorizontal: space.lg },
});
