import { useState } from 'react';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import type { PlanTabState } from '../../state/planTabState';
import { dayCellsOf } from '../week/dayCells';

/** The open day's cell, if its training is shown and can be ticked off. */
export function openTrainingOf(state: PlanTabState) {
  if (state.openDay?.mode !== 'training') return undefined;
  return dayCellsOf(state).find(
    (cell) => cell.isExpanded && !cell.isTrainingDone && cell.mark === 'complete',
  );
}

interface TrainingCompletionProps {
  isSending: boolean;
  hasError: boolean;
  onComplete: () => void;
}

/** For the tab's footer: the tick of the day's cell, at a size made for a finger. */
export function TrainingCompletion({ isSending, hasError, onComplete }: TrainingCompletionProps) {
  const [wasTried, setTried] = useState(false);

  function complete() {
    setTried(true);
    onComplete();
  }

  return (
    <>
      {/* The card that gives the reason may be out of sight from here. */}
      {wasTried && hasError && (
        <AppText variant="small" tone="soft" centered>
          Не удалось отметить. Попробуй ещё раз.
        </AppText>
      )}
      <Button icon="check" label="Отметить тренировку" busy={isSending} onPress={complete} />
    </>
  );
}
