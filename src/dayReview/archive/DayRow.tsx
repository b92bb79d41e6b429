/*
 * Draws one day as a bordered row: the date on the left, the title with any children on the right.
 * The presence of onPress decides the rest: with it the row is a button with a chevron, without it
 * a plain view. Both forms share the same content and look.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

interface DayRowProps {
  /** As it is shown. */
  date: string;
  /** Under the date. */
  note?: string;
  /**
   * Tints the date and, at 0.26 opacity, the border.
   */
  color?: string;
  title: string;
  /** The title in capitals. */
  loud?: boolean;
  /** In place of all that the row says. */
  'aria-label'?: string;
  /** Opens the day's dossier. */
  onPress?: () => void;
  children?: ReactNode;
}

/** One of the archive's days in a list. */
export function DayRow({
  date,
  note,
  color = tones.accent,
  title,
  loud,
  onPress,
  children,
  ...spoken
}: DayRowProps) {
  // Large text stacks the date over the title. The texts then lose flex: 1, which shares out width
  // in a row but would act on height in a column.
  const largeText = useLargeText();
  const look = [styles.row, { borderColor: withOpacity(color, 0.26) }];
  const content = (
    <>
      <View style={[styles.content, largeText && styles.stacked]}>
        <View>
          <AppText variant="smallStrong" color={color} style={styles.date}>
            {date}
          </AppText>
          {!!note && (
            <AppText variant="meta" tone="muted">
              {note}
            </AppText>
          )}
        </View>
        <View style={[styles.texts, !largeText && styles.flexible]}>
          <AppText variant={loud ? 'eyebrow' : 'bodyStrong'} style={loud && styles.loud}>
            {title}
          </AppText>
          {children}
        </View>
      </View>
      {!!onPress && <Icon name="chevron-right" tone="muted" />}
    </>
  );
  // What is left in spoken, the aria-label, goes to the button alone; a plain row drops it and is
  // read by its texts.
  return onPress ? (
    <Tappable onPress={onPress} style={look} pressedStyle={styles.pressed} {...spoken}>
      {content}
    </Tappable>
  ) : (
    <View style={look}>{content}</View>
  );
}

/**
 * Tabular digits keep dates of the same length equally wide from row to row. A loud title has the
 * date's line height, so their first lines sit level.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'flex-start',
    alignItems: 'center',
    gap: space.sm,
    padding: space.md,
    borderWidth: 1,
    borderRadius: radius.row,
  },
  pressed: { backgroundColor: surfaces.selected },
  content: { flex: 1, flexDirection: 'row', gap: space.md },
  stacked: { flexDirection: 'column', gap: space.xs },
  loud: { lineHeight: 22 },
  date: { lineHeight: 22, fontVariant: ['tabular-nums'] },
  texts: { gap: space.xs },
  flexible: { flex: 1 },
});
