/*
 * Shows a dialog about the tab until it has been dismissed, and remembers the dismissal in the
 * key-value store. The mark is read once on mount; dismissing closes the dialog at once and writes
 * the mark in the background.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { keyValueStore } from '@/platform/keyValueStore';
import { Button } from '@/ui/Button';
import { Dialog } from '@/ui/Dialog';

const SEEN_KEY = 'dorvak.progress_intro_seen.v1';
const SEEN = '1';

/** Explains the tab on the first visit. Where the phone can't keep that, once for each start of the app. */
export function ProgressIntro() {
  const focused = useIsFocused();
  // Starts as false, so nothing flashes up for a returning member while the mark is still being
  // read.
  const [isUnseen, setUnseen] = useState(false);

  useEffect(() => {
    // A failed read becomes null, which differs from the mark and so counts as unseen.
    void keyValueStore
      .get(SEEN_KEY)
      .catch(() => null)
      .then((mark) => setUnseen(mark !== SEEN));
  }, []);

  // The dialog closes before the write and whatever its outcome. A failed write is swallowed, and
  // the dialog then returns after the next start.
  const dismiss = () => {
    setUnseen(false);
    void keyValueStore.set(SEEN_KEY, SEEN).catch(() => {});
  };

  // Focus is part of the condition, so the dialog can't cover another screen while this one stays
  // mounted behind it.
  return (
    <Dialog
      open={isUnseen && focused}
      title="Как работает вкладка «Прогресс»"
      message="В конце 7-дневного периода добавьте свежие замеры. Система сравнит их с прошлой неделей, подтверждённым питанием, тренировками и восстановлением, а затем покажет решение на следующую неделю и фактическое КБЖУ до и после. Фото остаётся визуальным дневником: пока анализ обучается, оно само по себе не меняет питание или тренировочную стратегию."
      footer={<Button label="Продолжить" onPress={dismiss} />}
      onClose={dismiss}
    />
  );
}
