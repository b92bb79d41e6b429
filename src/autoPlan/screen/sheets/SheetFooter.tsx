/*
 * Pairs a cancel button with an apply button; readiness and saving affect only the second, so
 * cancelling is not disabled here during a save.
 */
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';

interface SheetFooterProps {
  label: string;
  isReady: boolean;
  saving: boolean;
  onApply: () => void;
  onCancel: () => void;
}

export function SheetFooter({ label, isReady, saving, onApply, onCancel }: SheetFooterProps) {
  return (
    <ButtonRow>
      <Button variant="secondary" label="Отмена" onPress={onCancel} />
      <Button label={label} disabled={!isReady} busy={saving} onPress={onApply} />
    </ButtonRow>
  );
}
