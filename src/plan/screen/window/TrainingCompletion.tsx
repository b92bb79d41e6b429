import { useState } from 'react';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';

/** The service knows no way back, and one tap would stand for an hour of sets that nobody has logged. */
export function askToComplete(complete: () => void) {
  const text = 'Отменить отметку нельзя. Подходы и вес записываются в самой тренировке.';
  alerts.show('Тренировка выполнена?', text, [
    { text: 'Отмена', style: 'cancel' },
    { text: 'Отметить', onPress: complete },
  ]);
}

interface TrainingCompletionProps {
  isSending: boolean;
  hasError: boolean;
  onComplete: () => void;
}

/** The tick of the day's cell, at a size made for a finger. */
export function TrainingCompletion({ isSending, hasError, onComplete }: TrainingCompletionProps) {
  const [wasTried, setTried] = useState(false);

  function complete() {
    setTried(true);
    onComplete();
  }

  return (
    <>
      <Button
        variant="quiet"
        icon="check"
        label="Отметить выполненной"
        busy={isSending}
        onPress={() => askToComplete(complete)}
      />
      {/* The card that gives the reason may be out of sight from here. */}
      {wasTried && hasError && (
        <AppText variant="small" tone="warning" centered role="status">
          Не удалось отметить. Попробуй ещё раз.
        </AppText>
      )}
    </>
  );
}
