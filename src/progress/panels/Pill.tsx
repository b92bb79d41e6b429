/*
 * Draws a small framed text with an optional icon, and a wrapping row to hold several of them. One
 * colour serves text, icon and frame, the frame at an opacity of 0.45.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { radius, space, tones, withOpacity } from '@/ui/theme';

/** A short fact in a frame of its colour. */
export function Pill({ text, icon, color = tones.soft }: { text: string; icon?: IconName; color?: string }) {
  return (
    <View style={[styles.pill, { borderColor: withOpacity(color, 0.45) }]}>
      {icon && <Icon name={icon} size={14} color={color} />}
      <AppText variant="meta" color={color} style={styles.pillText}>
        {text}
      </AppText>
    </View>
  );
}

export function Pills({ children }: { children: ReactNode }) {
  return <View style={styles.pills}>{children}</View>;
}

/**
 * `maxWidth` on the frame and `flexShrink` on its text work together: a long text is narrowed to
 * the room there is and does not push the pill past its parent.
 */
const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    // Two letters stand in as wide a frame as a dash.
    minWidth: 42,
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderWidth: 1,
    borderRadius: radius.row,
  },
  pillText: { flexShrink: 1 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
});
