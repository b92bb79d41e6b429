import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';

interface SheetFooterProps {
  label: string;
  isReady: boolean;
  saving: boolean;
  onApply: () => void;
  onCancel: () => void;
}

/** Tighter than a `ButtonRow`: a second line of buttons above the keyboard would leave no room for what was found. */
export function SheetFooter({ label, isReady, saving, onApply, onCancel }: SheetFooterProps) {
  return (
    <ButtonRow>
      <Button variant="secondary" label="Отмена" onPress={onCancel} />
      <Button label={label} disabled={!isReady} busy={saving} onPress={onApply} />
    </ButtonRow>
  );
}
