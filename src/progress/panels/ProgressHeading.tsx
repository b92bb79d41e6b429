/*
 * Draws the header of the progress tab, with the mode named in the subtitle and repeated beside it
 * as a pill with an icon. The code of the mode only picks the icon; the words come from `label`.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { ScreenHeader } from '@/ui/Screen';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { ProgressMode } from '../progressState';

/**
 * Being a `Record` over `ProgressMode`, this fails to compile when a mode is added without an
 * icon, so the lookup below needs no fallback.
 */
const MODE_ICONS: Record<ProgressMode, IconName> = {
  gain: 'trending-up',
  cut: 'trending-down',
  recomp: 'sync',
  maintain: 'chart-line',
};

/** The mode by its code, and by the name that the member reads. */
export function ProgressHeading({ mode, label }: { mode: ProgressMode; label: string }) {
  // With large text the pill is dropped and nothing is lost, since the subtitle still names the
  // mode. For the same reason the pill is hidden from screen readers, which would otherwise hear
  // the name twice.
  const largeText = useLargeText();
  return (
    <ScreenHeader
      title="Прогресс"
      subtitle={`Режим: ${label}`}
      action={
        !largeText && (
          <View aria-hidden style={styles.pill}>
            <Icon name={MODE_ICONS[mode]} size={15} tone="accent" />
            <AppText variant="meta" tone="accent">
              {label}
            </AppText>
          </View>
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'center',
    gap: space.xs,
    // Icon buttons, for which the place is made, reach into the margin.
    marginRight: space.md,
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.selected,
  },
});
