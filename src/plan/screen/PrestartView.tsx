/*
 * Shows the screen before the plan has begun: a short explanation and one large round start
 * button. The view keeps no state; both flags come from the tab's state and a press goes straight
 * to `onStart`. While the start is running, the button swaps its icon and words and cannot be
 * pressed.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Screen } from '@/ui/Screen';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import type { PlanTabState } from '../state/planTabState';
import { PlanTitle } from './header/PlanTitle';

interface PrestartViewProps extends Pick<PlanTabState, 'isStarting' | 'isRequestingPlan'> {
  onStart: () => void;
}

/**
 * Either flag blocks the button, so a start cannot be sent while a plan is being requested. Only
 * `isStarting` changes its look, because a request alone is not a start.
 */
export function PrestartView({ isStarting, isRequestingPlan, onStart }: PrestartViewProps) {
  return (
    <Screen>
      <PlanTitle />
      <Card variant="hero" contentStyle={styles.card}>
        <AppText variant="heading" role="heading" aria-level={2} centered>
          План ещё не запущен
        </AppText>
        <AppText tone="muted" centered>
          Нажми «СТАРТ», чтобы зафиксировать неделю и получить план тренировок и питания. После старта отмечай
          выполненные тренировки. Если пропустил — не отмечай.
        </AppText>
        <StartButton isStarting={isStarting} disabled={isStarting || isRequestingPlan} onPress={onStart} />
      </Card>
    </Screen>
  );
}

interface StartButtonProps {
  isStarting: boolean;
  disabled: boolean;
  onPress: () => void;
}

function StartButton({ isStarting, disabled, onPress }: StartButtonProps) {
  // The diameter grows with the text: 72 + 96 × 1 = 168 at normal size, 72 + 96 × 1.5 = 216 at one
  // and a half. The fixed 72 leaves out the part that need not scale, such as the 36-point icon.
  // The height is only a minimum, so longer content stretches the button instead of being cut off.
  const side = 72 + 96 * useTextScale();
  // The spoken name stays the same while the visible words change; `aria-busy` tells a screen
  // reader that the start is running.
  return (
    <View style={styles.ring}>
      <Tappable
        aria-label="Запустить план на неделю"
        aria-busy={isStarting}
        disabled={disabled}
        style={[styles.button, { width: side, minHeight: side }, isStarting && styles.busy]}
        pressedStyle={styles.pressed}
        onPress={onPress}
      >
        {isStarting ? <Spinner size={36} tone="onAccent" /> : <Icon name="play" size={36} tone="onAccent" />}
        <AppText variant="heading" tone="onAccent" style={styles.word}>
          {isStarting ? 'ЗАПУСК…' : 'СТАРТ'}
        </AppText>
        <AppText variant="meta" tone="onAccent">
          {isStarting ? 'Собираем план' : 'План недели'}
        </AppText>
      </Tappable>
    </View>
  );
}

/**
 * `busy` comes after the base style and sets full opacity, so that a running start does not look
 * like a faded button.
 */
const styles = StyleSheet.create({
  card: { alignItems: 'center', paddingVertical: space.xxl },
  ring: {
    marginTop: space.md,
    padding: space.md,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.selected,
  },
  button: { alignItems: 'center', gap: space.xxs, borderRadius: radius.pill, backgroundColor: tones.accent },
  busy: { opacity: 1 },
  pressed: { backgroundColor: tones.accentSoft },
  word: { letterSpacing: 1.5 },
});
