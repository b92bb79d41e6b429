/** What the food and the activity window have in common. */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { lines, space, type Tone } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useShortScreen } from '@/ui/useShortScreen';

export function WindowHeader({ title, subtitle, icon }: { title: string; subtitle: string; icon: IconName }) {
  const largeText = useLargeText();
  const inOneLine = useShortScreen() && !largeText;
  return (
    <View style={styles.header}>
      <View style={[styles.words, inOneLine && styles.oneLine]}>
        <AppText variant={inOneLine ? 'bodyStrong' : 'subheading'}>{title}</AppText>
        <AppText variant={inOneLine ? 'meta' : 'small'} tone="muted" numberOfLines={1}>
          {subtitle}
        </AppText>
      </View>
      {!largeText && (inOneLine ? <Icon name={icon} size={18} tone="accent" /> : <IconRing name={icon} />)}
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
  const shortScreen = useShortScreen();
  const stacked = useLargeText() || isLong;
  return (
    <View
      accessible={!!spoken}
      role={spoken ? 'group' : undefined}
      aria-label={spoken}
      style={[styles.row, shortScreen && styles.lowRow]}
    >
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
  oneLine: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: space.sm },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingVertical: 7,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  lowRow: { paddingVertical: 5 },
  inLine: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: space.md },
  title: { flexShrink: 1 },
  value: { flexShrink: 1, fontVariant: ['tabular-nums'] },
});
