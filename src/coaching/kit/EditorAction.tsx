/*
 * Draws an ordinary button, or, when a badge is given, a pressable row with the label and a count
 * in a pill. The variant reaches the ordinary button only; the row has one look, which changes
 * with the size of the text and with whether the count is zero.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

type EditorActionProps = Pick<
  ComponentProps<typeof Button>,
  'label' | 'onPress' | 'disabled' | 'variant' | 'busy'
> & {
  /** How many requests wait for an answer; 0 is shown too. */
  badge?: number | string | null;
};

/** A button of the coaching screens. The one main action of a screen takes the variant "primary". */
export function EditorAction({ badge, variant = 'secondary', ...button }: EditorActionProps) {
  // Called before the early return, because hooks have to run in the same order when a badge comes
  // or goes between renders.
  const largeText = useLargeText();
  // Compared with undefined and null by name: a plain truth test would also send 0 down this path
  // and lose the count.
  if (badge === undefined || badge === null) return <Button variant={variant} {...button} />;

  const { label, onPress, disabled, busy } = button;
  // A string badge is converted first: "0" gives 0 and stays muted, "3" gives 3 and is
  // highlighted. Text such as "9+" gives NaN, which differs from 0 and so is highlighted too.
  const isWaiting = Number(badge) !== 0;
  return (
    <Tappable
      aria-label={`${label}. Ожидают ответа: ${badge}`}
      disabled={disabled || busy}
      onPress={onPress}
      style={[styles.row, largeText && styles.stacked]}
      pressedStyle={styles.pressed}
    >
      <AppText variant="bodyStrong" tone="accent" style={!largeText && styles.label}>
        {label}
      </AppText>
      <View style={[styles.badge, isWaiting && styles.waiting]}>
        <AppText variant="smallStrong" tone={isWaiting ? 'onAccent' : 'muted'} centered style={styles.count}>
          {badge}
        </AppText>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.accent,
  },
  stacked: { flexDirection: 'column', alignItems: 'flex-start', gap: space.xs },
  pressed: { backgroundColor: surfaces.selected },
  label: { flex: 1 },
  badge: {
    minWidth: 30,
    paddingHorizontal: space.sm,
    paddingVertical: space.xxs,
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
  waiting: { backgroundColor: tones.accent },
  count: { fontWeight: '700' },
});
