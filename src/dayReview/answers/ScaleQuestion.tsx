/*
 * Draws one scale of the evening as five marks, with its question above and the meaning of both
 * ends below. A tap on a mark sends up a change that holds this scale alone, and the new value
 * comes back down as a prop. Both components are memoized, which works only while the caller
 * passes the same onChange function from one render to the next.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { EveningScaleKey } from '@/lib/dayReview/dayReviewAnswers';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import type { EveningScales } from '../records/storedAnswers';
import { eveningScales } from './eveningScales';

interface ScaleQuestionProps {
  scale: EveningScaleKey;
  /**
   * Null checks no mark, and neither does a stored value between two marks, such as 2.5, because
   * marks are compared exactly.
   */
  value: number | null;
  onChange: (answer: Partial<EveningScales>) => void;
}

/** Memoized like its marks, so that a tap draws anew only what it changes. */
export const ScaleQuestion = memo(function ScaleQuestion({ scale, value, onChange }: ScaleQuestionProps) {
  const { label, question, low, high } = eveningScales[scale];
  return (
    <View style={styles.question}>
      <View>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {label}
        </AppText>
        <AppText tone="soft">{question}</AppText>
      </View>
      <View role="radiogroup" aria-label={label} style={styles.marks}>
        {[1, 2, 3, 4, 5].map((mark) => (
          <Mark key={mark} scale={scale} mark={mark} isChosen={value === mark} onChange={onChange} />
        ))}
      </View>
      <View aria-hidden style={styles.ends}>
        <AppText variant="small" tone="muted" style={styles.end}>
          {low}
        </AppText>
        <AppText variant="small" tone="muted" style={[styles.end, styles.high]}>
          {high}
        </AppText>
      </View>
    </View>
  );
});

/**
 * Takes a ready yes or no in place of the value, so that a mark's props change only when its own
 * state does.
 */
interface MarkProps extends Omit<ScaleQuestionProps, 'value'> {
  mark: number;
  isChosen: boolean;
}

/**
 * When a value goes from 2 to 4, marks 2 and 4 are drawn again and 1, 3 and 5 are skipped. Passing
 * a fresh closure from the question would undo this.
 */
const Mark = memo(function Mark({ scale, mark, isChosen, onChange }: MarkProps) {
  // The visible text is a bare digit, so the spoken label adds the scale's name and the range.
  return (
    <Tappable
      role="radio"
      aria-label={`${eveningScales[scale].label}: ${mark} из 5`}
      aria-checked={isChosen}
      onPress={() => onChange({ [scale]: mark })}
      style={[styles.mark, isChosen && selectedLook]}
      pressedStyle={styles.pressed}
    >
      <AppText variant="subheading" tone={isChosen ? 'accent' : 'soft'} centered>
        {mark}
      </AppText>
    </Tappable>
  );
});

const styles = StyleSheet.create({
  question: { gap: space.md },
  marks: { flexDirection: 'row', gap: space.sm },
  mark: {
    flex: 1,
    minHeight: 56,
    borderWidth: 1,
    borderRadius: radius.control,
    borderColor: lines.control,
  },
  pressed: { backgroundColor: surfaces.selected },
  ends: { flexDirection: 'row', gap: space.md, marginTop: -space.xs },
  end: { flex: 1 },
  high: { textAlign: 'right' },
});
