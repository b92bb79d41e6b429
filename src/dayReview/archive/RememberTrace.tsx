/*
 * Shows a recalled day in one of two forms, chosen by whether onOpen is given. With it the trace
 * is a highlighted card that can be pressed and carries a call to open the dossier; without it, a
 * quiet row under a dividing line. The same content serves both.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { Prose } from '../reading/Prose';

interface RememberTraceProps {
  item: DayReviewNarrative['remember_days'][number];
  /** Only when the archive holds the day. */
  onOpen?: () => void;
}

/** An earlier day that today's reading recalls. */
export function RememberTrace({ item, onOpen }: RememberTraceProps) {
  // With large text the icon is left out, which gives its width to the words. No meaning is lost,
  // since the call to action is also written out.
  const largeText = useLargeText();
  const content = (
    <>
      {!largeText && (
        <Icon
          name={onOpen ? 'file-search' : 'history'}
          color={onOpen ? vmPremiumTheme.colors.champagne : vmPremiumTheme.colors.violet}
        />
      )}
      <View style={styles.texts}>
        <AppText variant="eyebrow">{item.title || 'похожий день'}</AppText>
        {!!item.body && <Prose>{item.body}</Prose>}
        {!!onOpen && (
          <AppText variant="eyebrow" tone="accent" style={styles.action}>
            Открыть досье
          </AppText>
        )}
      </View>
    </>
  );
  return onOpen ? (
    <Tappable onPress={onOpen} style={[styles.trace, styles.card]}>
      {content}
    </Tappable>
  ) : (
    <View style={[styles.trace, styles.row]}>{content}</View>
  );
}

/**
 * trace holds the layout common to both forms, while card and row add the frame and are never
 * combined.
 */
const styles = StyleSheet.create({
  trace: { flexDirection: 'row', justifyContent: 'flex-start', gap: space.md },
  card: { ...selectedLook, padding: space.lg, borderWidth: 1, borderRadius: radius.row },
  row: { paddingTop: space.lg, borderTopWidth: 1, borderTopColor: lines.soft },
  texts: { flex: 1, gap: space.xs },
  action: { marginTop: space.xs },
});
