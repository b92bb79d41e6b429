/*
 * Shows two labelled figures side by side, the state before a change and the one after it, with
 * the second accented. They stand in boxes by default and turn into plain wrapping text when
 * height is short or the text is large.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/**
 * The label doubles as the React key, so the two figures of a pair need different labels.
 */
type Figure = { label: string; value: string };

interface FigureBoxesProps {
  before: Figure;
  after: Figure;
  /** One line without boxes, where height is short. */
  slim?: boolean;
}

export function FigureBoxes({ before, after, slim }: FigureBoxesProps) {
  // The hook stands on the left of the || on purpose: after slim it would be skipped whenever slim
  // is true, and a change of slim would then break React's order of hooks.
  const inLine = useLargeText() || slim;
  return (
    <View style={[styles.figures, inLine ? styles.wrapping : styles.boxes]}>
      {[before, after].map((figure) => (
        <View
          key={figure.label}
          accessible
          style={inLine ? styles.inLine : [styles.box, figure === after && styles.whole]}
        >
          <AppText variant="meta" tone="muted">
            {figure.label}
          </AppText>
          <FigureLine
            variant={inLine ? 'smallStrong' : 'bodyStrong'}
            tone={figure === after ? 'accent' : 'text'}
          >
            {figure.value}
          </FigureLine>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', justifyContent: 'space-between', columnGap: space.sm },
  boxes: { alignItems: 'stretch' },
  wrapping: { flexWrap: 'wrap' },
  box: {
    flexGrow: 1,
    flexShrink: 1,
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  // Always one short figure, which would break inside the word.
  whole: { flexShrink: 0 },
  inLine: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: space.sm,
    maxWidth: '100%',
  },
});
