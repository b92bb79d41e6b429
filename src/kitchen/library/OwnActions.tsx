/*
 * Draws the edit and delete buttons at the end of a row for something the member owns.
 */
import { IconButton } from '@/ui/IconButton';

interface OwnActionsProps {
  title: string;
  isDeleting: boolean;
  onEdit: () => void;
  onDelete: () => void;
}

/**
 * The title is part of both labels, so a screen reader can tell one row's buttons from the next.
 */
export function OwnActions({ title, isDeleting, onEdit, onDelete }: OwnActionsProps) {
  return (
    <>
      <IconButton icon="pencil-outline" label={`Редактировать: ${title}`} tone="accent" onPress={onEdit} />
      <IconButton
        icon="trash-can-outline"
        label={`Удалить: ${title}`}
        tone="muted"
        busy={isDeleting}
        onPress={onDelete}
      />
    </>
  );
}
