/*
 * Gives an accented box for any content, and a labelled list of names that is set in such a box.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, radius, space, surfaces } from '@/ui/theme';

/** Sets off what the day should be remembered by. */
export const MarkedBox = (props: ViewProps) => <View style={styles.box} {...props} />;

/** Nothing without any names. */
export function MarkedNames({ label, names }: { label: string; names: string[] }) {
  // Without this an empty list would still draw the border and the label, with nothing under them.
  if (!names.length) return null;
  return (
    <MarkedBox>
      <AppText variant="eyebrow" tone="accent">
        {label}
      </AppText>
      <AppText>{names.join(', ')}</AppText>
    </MarkedBox>
  );
}

const styles = StyleSheet.create({
  box: {
    gap: space.sm,
    padding: space.md,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: lines.accent,
    backgroundColor: surfaces.selected,
  },
});
