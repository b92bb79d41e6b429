/*
 * Shows the trainer's workout templates as a foldable list and opens the workout editor in
 * template mode above it. Unfolding the list loads templates through useTemplatePages, and a
 * further button passes nextOffset back to load until it is null. Creating, editing and copying
 * all go through one piece of state, whose fields are spread into the editor as props. After a
 * save the editor closes and the list is loaded again.
 */
import { use, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WorkoutTemplate } from '@/coaching/clients/records/coachingWorkout';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { localDay } from '@/coaching/kit/monthDays';
import { AppText } from '@/ui/AppText';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { IsHidden } from '@/ui/useMayMove';
import { NativeWorkoutEditor } from './NativeWorkoutEditor';
import { useTemplatePages } from './useTemplatePages';

/**
 * Without an id of its own the copy gets a fresh UUID when the editor builds its command, and
 * revision 0 goes out as base_revision. The spread is shallow: the snapshot is the same array as
 * in the source, so it must not be mutated.
 */
const copyOf = (template: WorkoutTemplate): WorkoutTemplate => ({
  ...template,
  template_id: '',
  revision: 0,
  title: `${template.title} · копия`,
});

/** The trainer's own workouts without a date and a ward. */
export function NativeTemplateLibrary({ owner }: { owner: string }) {
  const [isOpen, setOpen] = useState(false);
  // Null means no editor. A null template inside opens an empty one, and copied goes along with a
  // copy to keep its draft apart.
  const [editor, setEditor] = useState<{ template: WorkoutTemplate | null; copied?: WorkoutTemplate } | null>(
    null,
  );
  const { items, nextOffset, isLoading, message, load } = useTemplatePages({ keepsEarlier: true });
  const isHidden = use(IsHidden);

  // Also on the way back from a ward, whose workout may have been saved as one.
  useEffect(() => {
    // Unfolding or becoming visible again starts a load; folding or hiding starts none. load is a
    // dependency, so it has to keep its identity between renders, or an open list would load again
    // after them.
    if (isOpen && !isHidden) void load();
  }, [isOpen, isHidden, load]);

  return (
    <View style={styles.library}>
      <Tappable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
        <AppText variant="subheading">{`${isOpen ? '▾' : '▸'} Шаблоны тренировок`}</AppText>
      </Tappable>
      <EditorAction label="＋ Создать свой шаблон" onPress={() => setEditor({ template: null })} />
      {isOpen && (
        <>
          <AppText variant="small" tone="muted">
            Без даты и подопечного. При назначении выберите шаблон в редакторе тренировки.
          </AppText>
          {items.length === 0 && !isLoading && !message && (
            <AppText tone="soft">
              Пока нет шаблонов. Создайте свой или сохраните готовую тренировку подопечного.
            </AppText>
          )}
          {!!message && (
            <AppText variant="small" tone="danger" aria-live="polite">
              {message}
            </AppText>
          )}
          {items.map((template) => (
            <View key={template.template_id} role="group" aria-label={template.title}>
              <Card title={template.title}>
                <AppText variant="small" tone="muted">
                  {`${template.snapshot.length} упражнений`}
                </AppText>
                <ButtonRow>
                  <EditorAction label="Редактировать" onPress={() => setEditor({ template })} />
                  <EditorAction
                    label="Создать копию"
                    onPress={() => setEditor({ template: copyOf(template), copied: template })}
                  />
                </ButtonRow>
              </Card>
            </View>
          ))}
          {nextOffset !== null && (
            <EditorAction
              variant="quiet"
              label="Показать ещё"
              disabled={isLoading}
              onPress={() => void load(nextOffset)}
            />
          )}
        </>
      )}
      {editor && (
        <NativeWorkoutEditor
          owner={owner}
          ward={owner}
          day={localDay()}
          templateMode
          {...editor}
          onClose={() => setEditor(null)}
          onSaved={() => {
            // Closing drops the state first, so the next opening mounts a new editor with its own
            // draft key.
            setEditor(null);
            void load();
          }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ library: { gap: space.md } });
