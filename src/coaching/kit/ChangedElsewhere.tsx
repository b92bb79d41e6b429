import { UnsavedDraftNotice } from '@/ui/UnsavedDraftNotice';

interface ChangedElsewhereProps {
  /** As `useKeptForm` gives it. */
  kept: { isChangedElsewhere: boolean; forget: () => void };
}

/** In a form that is open for changes, over the button that saves it. */
export const ChangedElsewhere = ({ kept: { isChangedElsewhere, forget } }: ChangedElsewhereProps) =>
  isChangedElsewhere && (
    <UnsavedDraftNotice
      text="Уже изменено на другом устройстве. Сохранится ваш вариант."
      onDiscard={forget}
    />
  );
