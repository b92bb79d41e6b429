/*
 * Draws a titled thought under a thin rule, with a framed icon in the colour of `tone` at its
 * side.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { lines, space, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { Prose } from './Prose';

interface InsightLineProps {
  icon: IconName;
  title: string;
  body: string;
  /** A colour. */
  tone?: string;
}

/** One thought of a list. */
export function InsightLine({ icon, title, body, tone = tones.accent }: InsightLineProps) {
  // With large text the icon is dropped, which leaves the width to the words. The colour goes with
  // it, as `tone` is used nowhere else.
  const largeText = useLargeText();
  return (
    <View style={styles.line}>
      {!largeText && (
        <View style={[styles.icon, { borderColor: withOpacity(tone, 0.45) }]}>
          <Icon name={icon} size={18} color={tone} />
        </View>
      )}
      <View style={styles.texts}>
        <AppText variant="eyebrow" tone="muted">
          {title}
        </AppText>
        {!!body && <Prose>{body}</Prose>}
      </View>
    </View>
  );
}

/**
 * `alignSelf` keeps the frame close round the icon; without it the row would stretch the box to
 * the height of the text.
 */
const styles = StyleSheet.create({
  line: {
    flexDirection: 'row',
    gap: space.md,
    paddingTop: space.lg,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  icon: { alignSelf: 'flex-start', padding: 6, borderWidth: 1, borderRadius: 10 },
  texts: { flex: 1, gap: space.xs },
});
