import { StyleSheet, View } from 'react-native';
import type { Countdown } from '@/lib/countdown';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { IconButton } from '@/ui/IconButton';
import { ProgressBar } from '@/ui/ProgressBar';
import { radius, space, surfaces } from '@/ui/theme';
import { useCountdown } from '@/ui/useCountdown';
import { useLargeText } from '@/ui/useLargeText';
import { formatTimerClock } from '../workout/rest';

interface RestTimerBoxProps {
  title: string;
  countdown: Countdown;
  onClose: () => void;
}

export function RestTimerBox({ title, countdown, onClose }: RestTimerBoxProps) {
  const { totalSeconds, remainingSeconds, running } = useCountdown(countdown);
  const largeText = useLargeText();
  const isOver = remainingSeconds === 0;
  const pace = running ? 'Идёт отдых' : 'Пауза';
  const toggleRestTimer = countdown.toggle;
  const resetRestTimer = () => countdown.start();
  const time = (
    <AppText role="timer" variant="display" tone={isOver ? 'success' : 'accent'} style={styles.time}>
      {formatTimerClock(remainingSeconds)}
    </AppText>
  );

  return (
    <Appear style={[styles.box, isOver && styles.over]}>
      <View style={styles.head}>
        {!largeText && time}
        <View style={styles.words}>
          <AppText variant="meta" tone="muted" numberOfLines={1}>
            Отдых · {title}
          </AppText>
          <View aria-live="polite">
            <AppText variant="smallStrong" tone={isOver ? 'success' : 'text'}>
              {isOver ? 'Отдых завершён' : pace}
            </AppText>
          </View>
        </View>
        <IconButton icon="close" label="Закрыть таймер" onPress={onClose} style={styles.close} />
      </View>
      {largeText && time}
      <ProgressBar label="Осталось отдыха" value={remainingSeconds} max={totalSeconds} />
      <ButtonRow>
        <Button
          variant="quiet"
          label={running ? 'Пауза' : 'Старт'}
          icon={running ? 'pause' : 'play'}
          disabled={isOver}
          onPress={toggleRestTimer}
        />
        <Button variant="quiet" label="Сброс" icon="restore" onPress={resetRestTimer} />
      </ButtonRow>
    </Appear>
  );
}

const styles = StyleSheet.create({
  box: {
    gap: space.xs,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    backgroundColor: surfaces.selected,
  },
  over: { backgroundColor: surfaces.success },
  head: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  time: { fontVariant: ['tabular-nums'] },
  words: { flex: 1 },
  close: { marginHorizontal: -space.md },
});
