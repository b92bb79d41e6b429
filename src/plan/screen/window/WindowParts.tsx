/** What the food and the activity window have in common. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import type { IconName } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { lines, space, type Tone } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

export function WindowHeader({ title, subtitle, icon }: { title: string; subtitle: string; icon: IconName }) {
  return (
    <View style={styles.header}>
      <View style={styles.words}>
        <AppText variant="subheading">{title}</AppText>
        <AppText variant="small" tone="muted" numberOfLines={1}>
          {subtitle}
        </AppText>
      </View>
      {!useLargeText() && <IconRing name={icon} />}
    </View>
  );
}

interface WindowRowProps {
  mark: ReactNode;
  title: string;
  value: string;
  valueTone?: Tone;
  /** For a row whose mark says something. */
  spoken?: string;
  /** The value goes under the title, because neither is short. */
  isLong?: boolean;
}

export function WindowRow({ mark, title, value, valueTone = 'soft', spoken, isLong }: WindowRowProps) {
  const stacked = useLargeText() || isLong;
  return (
    <View accessible={!!spoken} role={spoken ? 'group' : undefined} aria-label={spoken} style={styles.row}>
      {mark}
      <View style={[styles.words, !stacked && styles.inLine]}>
        <AppText numberOfLines={1} style={styles.title}>
          {title}
        </AppText>
        <AppText variant="small" tone={valueTone} numberOfLines={1} style={styles.value}>
          {value}
        </AppText>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingBottom: space.sm },
  words: { flex: 1 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingVertical: 7,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  inLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.md },
  title: { flexShrink: 1 },
  value: { flexShrink: 1, fontVariant: ['tabular-nums'] },
});
