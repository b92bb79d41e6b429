import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import type { DayCellValues } from '../week/dayCells';

interface TrainingCompletionProps {
  cell: DayCellValues;
  isSending: boolean;
  hasError: boolean;
  onComplete: () => void;
}

/** The tick of the day's cell, at a size made for a finger. */
export function TrainingCompletion({ cell, isSending, hasError, onComplete }: TrainingCompletionProps) {
  const [wasTried, setTried] = useState(false);

  function complete() {
    setTried(true);
    onComplete();
  }

  if (cell.isTrainingDone) {
    return (
      <View style={styles.completion}>
        <Notice kind="success" text="Тренировка выполнена" />
      </View>
    );
  }
  if (cell.mark !== 'complete') return null;
  return (
    <View style={styles.completion}>
      <Button
        variant="secondary"
        icon="check"
        label="Отметить тренировку"
        busy={isSending}
        onPress={complete}
      />
      {/* The card that gives the reason may be out of sight from here. */}
      {wasTried && hasError && (
        <AppText variant="small" tone="soft" centered>
          Не удалось отметить. Попробуй ещё раз.
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ completion: { gap: space.sm, marginVertical: space.sm } });
