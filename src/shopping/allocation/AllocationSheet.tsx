import { useSyncExternalStore } from 'react';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Sheet } from '@/ui/Sheet';
import { AllocationPreview } from './AllocationPreview';
import type { Allocation } from './createAllocation';

export function AllocationSheet({ shopping: { allocation } }: { shopping: { allocation: Allocation } }) {
  const { preview, isApplying } = useSyncExternalStore(allocation.subscribe, allocation.get);
  return (
    <Sheet
      open={preview !== null}
      eyebrow="Предварительный расчёт"
      title="Распределение запаса"
      inertBackdrop
      closeDisabled={isApplying}
      onClose={allocation.closeAllocation}
      footer={
        <ButtonRow>
          <Button
            variant="secondary"
            label="Отмена"
            disabled={isApplying}
            onPress={allocation.closeAllocation}
          />
          <Button
            label={preview?.partial_apply ? 'Применить безопасные' : 'Применить'}
            disabled={preview?.can_apply !== true}
            busy={isApplying}
            onPress={allocation.applyAllocation}
          />
        </ButtonRow>
      }
    >
      {preview && <AllocationPreview preview={preview} />}
    </Sheet>
  );
}
