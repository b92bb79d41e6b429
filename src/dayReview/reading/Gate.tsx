import { StyleSheet } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';

interface GateProps {
  open: boolean;
  icon: IconName;
  iconColor?: string;
  text: string;
  /** What a screen reader says in place of the text. */
  label: string;
  /** How much lies behind it. */
  count?: number;
  /** In capitals. */
  loud?: boolean;
  onPress: () => void;
}

/** Opens and closes what stands under it. */
export function Gate({ open, icon, iconColor = tones.accent, text, label, count, loud, onPress }: GateProps) {
  return (
    <Tappable
      aria-label={label}
      aria-expanded={open}
      onPress={onPress}
      style={styles.gate}
      pressedStyle={styles.pressed}
    >
      <Icon name={icon} color={iconColor} />
      <AppText variant={loud ? 'eyebrow' : 'smallStrong'} style={styles.text}>
        {text}
      </AppText>
      {count !== undefined && (
        <AppText variant="smallStrong" tone="accent" style={styles.count}>
          {count}
        </AppText>
      )}
      <Icon name={open ? 'chevron-up' : 'chevron-down'} tone="muted" />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  gate: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderWidth: 1,
    borderRadius: radius.control,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  pressed: { backgroundColor: surfaces.selected },
  text: { flex: 1 },
  count: { fontVariant: ['tabular-nums'] },
});
