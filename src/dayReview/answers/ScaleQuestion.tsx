import { StyleSheet, View } from 'react-native';
import type { EveningScaleKey } from '@/lib/dayReview/dayReviewAnswers';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { eveningScales } from './eveningScales';

interface ScaleQuestionProps {
  scale: EveningScaleKey;
  value: number | null;
  onChange: (value: number) => void;
}

export function ScaleQuestion({ scale, value, onChange }: ScaleQuestionProps) {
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
          <Tappable
            key={mark}
            role="radio"
            aria-label={`${label}: ${mark} из 5`}
            aria-checked={value === mark}
            onPress={() => onChange(mark)}
            style={[styles.mark, value === mark && selectedLook]}
            pressedStyle={styles.pressed}
          >
            <AppText variant="subheading" tone={value === mark ? 'accent' : 'soft'} centered>
              {mark}
            </AppText>
          </Tappable>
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
}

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
