/*
 * Offers saved templates inside the workout editor as a starting point. A button unfolds the list
 * and starts a load, and choosing a template folds it again and passes the whole template to
 * onSelect. The draft is not touched here: the editor that receives the template asks first and
 * then replaces its own content.
 */
import { useState } from 'react';
import type { WorkoutTemplate } from '@/coaching/clients/records/coachingWorkout';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { useTemplatePages } from './useTemplatePages';

interface NativeTrainingTemplatesProps {
  disabled: boolean;
  onSelect: (template: WorkoutTemplate) => void;
}

/** In the editor: a saved template to start from. */
export function NativeTrainingTemplates({ disabled, onSelect }: NativeTrainingTemplatesProps) {
  const [isOpen, setOpen] = useState(false);
  const { items, nextOffset, isLoading, message, load } = useTemplatePages({ keepsEarlier: false });
  // A running load blocks folding, choosing and paging too, so no second load starts from here
  // meanwhile.
  const isBlocked = disabled || isLoading;

  function toggle() {
    setOpen(!isOpen);
    // isOpen is still the value of this render, so the test means "was folded": folding loads
    // nothing.
    if (!isOpen) void load();
  }

  return (
    <>
      <EditorAction
        label={isOpen ? 'Свернуть библиотеку ▴' : 'Взять упражнения из шаблона ▾'}
        disabled={isBlocked}
        onPress={toggle}
      />
      {!!message && (
        <AppText variant="small" tone="soft" aria-live="polite">
          {message}
        </AppText>
      )}
      {isOpen && (
        <>
          <AppText variant="small" tone="muted">
            В шаблоне — упражнения и подходы. Дату и подопечного выбираете при назначении.
          </AppText>
          {items.length === 0 && !isLoading && !message && <AppText tone="soft">Шаблонов пока нет.</AppText>}
          {items.map((template) => (
            <Card key={template.template_id} title={template.title}>
              <AppText variant="small" tone="soft">
                {template.snapshot.map(({ exercise }) => exercise.name).join(' · ')}
              </AppText>
              <EditorAction
                label="Взять за основу"
                disabled={isBlocked}
                onPress={() => {
                  // The list folds before the editor asks its question, and stays folded if the
                  // trainer then declines.
                  setOpen(false);
                  onSelect(template);
                }}
              />
            </Card>
          ))}
          {nextOffset !== null && (
            <EditorAction
              variant="quiet"
              label="Следующие шаблоны"
              disabled={isBlocked}
              onPress={() => void load(nextOffset)}
            />
          )}
        </>
      )}
    </>
  );
}
