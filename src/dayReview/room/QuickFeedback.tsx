/*
 * Asks whether the reading fits the day and offers three answers as a radio group. The component
 * keeps no selection: a press reports the value through onFeedback, and the mark moves once the
 * feedback prop carries it. While a choice is being sent the group is disabled. A further button
 * leads to the more detailed feedback.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Spinner } from '@/ui/Spinner';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Accuracy, FeedbackChoice } from '../feedback/feedbackChoices';
import type { ReviewFeedback } from '../records/reviewFeedback';

interface QuickFeedbackProps {
  feedback: ReviewFeedback | null;
  /** The choice that is being sent. */
  submitting: FeedbackChoice | null;
  onFeedback: (choice: Accuracy) => void;
  onMore: () => void;
}

/**
 * The const assertion keeps the values as literal types; widened to string, they would no longer
 * fit the Accuracy that onFeedback takes.
 */
const CHOICES = [
  { value: 'hit', label: 'Да' },
  { value: 'partial', label: 'Частично' },
  { value: 'miss', label: 'Нет' },
] as const;

/**
 * Used both as the visible heading and as the name of the radio group, so the two cannot drift
 * apart.
 */
const QUESTION = 'Похоже на твой день?';

export function QuickFeedback({ feedback, submitting, onFeedback, onMore }: QuickFeedbackProps) {
  // With large text each choice takes a full row, because the "whole" basis of 100% makes the
  // wrapping row break after every one.
  const largeText = useLargeText();
  // Prefers accuracy and falls back to value when it is empty. With neither set, no choice is
  // checked and the note about the saved rating stays hidden.
  const given = feedback?.accuracy || feedback?.value;
  return (
    <View style={styles.feedback}>
      <AppText variant="subheading" role="heading" aria-level={2}>
        {QUESTION}
      </AppText>
      <View role="radiogroup" aria-label={QUESTION} style={styles.choices}>
        {CHOICES.map(({ value, label }) => (
          <Tappable
            key={value}
            role="radio"
            aria-label={label}
            aria-checked={value === given}
            aria-busy={value === submitting}
            disabled={!!submitting}
            onPress={() => onFeedback(value)}
            style={[styles.choice, largeText && styles.whole, value === given && selectedLook]}
            pressedStyle={styles.pressed}
          >
            {value === submitting ? (
              <Spinner />
            ) : (
              <AppText variant="bodyStrong" tone={value === given ? 'accent' : 'text'} centered>
                {label}
              </AppText>
            )}
          </Tappable>
        ))}
      </View>
      {!!given && (
        <AppText variant="small" tone="muted">
          Твоя оценка сохранена. Это обратная связь, а не доказательство причины.
        </AppText>
      )}
      <Button
        compact
        variant="quiet"
        label="Уточнить контекст, тон и глубину"
        onPress={onMore}
        style={styles.link}
      />
    </View>
  );
}

/**
 * A choice starts from a basis of 88 and grows to share the row, wrapping when three do not fit.
 * The selected look is applied after these styles, so it can override the border.
 */
const styles = StyleSheet.create({
  feedback: { gap: space.md },
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  choice: {
    flexGrow: 1,
    flexBasis: 88,
    alignItems: 'center',
    paddingHorizontal: space.sm,
    borderWidth: 1,
    borderRadius: radius.control,
    borderColor: lines.control,
  },
  whole: { flexBasis: '100%' },
  pressed: { backgroundColor: surfaces.selected },
  link: { marginLeft: -space.lg, marginTop: -space.sm },
});
