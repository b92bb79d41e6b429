/*
 * Shows a saved evening read-only, or else a form of three steps for filling it in. The answers
 * belong to the caller: each question sends its change up and is redrawn from the props that come
 * back, while the form itself holds just the current step and whether the optional part is open.
 * Those two are lost when the form leaves the screen, so a new form begins at step 1. Submitting
 * is offered on the last step alone, once the whole set of answers is complete.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  DAY_REVIEW_REQUIRED_ANSWER_KEYS,
  eveningAnswerCount,
  eveningScaleValue,
  hasCompleteDayReviewAnswers,
} from '@/lib/dayReview/dayReviewAnswers';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Button } from '@/ui/Button';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { StoredAnswers } from '../records/storedAnswers';
import { Marks } from '../room/Marks';
import type { DayReviewAnswers, SelfHypothesis } from './eveningForm';
import { OptionalAnswers } from './OptionalAnswers';
import { OwnVersion } from './OwnVersion';
import { SavedAnswers } from './SavedAnswers';
import { ScaleQuestion } from './ScaleQuestion';

export interface EveningFormProps {
  answers: DayReviewAnswers;
  submitting: boolean;
  /** Ask what the member thinks shaped the day. */
  psychologyVariant: boolean;
  /** The day's step goal, if there is one. */
  suggestedTargetSteps: number | null;
  /**
   * Carries just the changed fields, so the caller has to merge them into the answers it holds.
   */
  onChange: (changes: Partial<DayReviewAnswers>) => void;
  /**
   * Gets the text as typed, so turning it into a number is left to the caller.
   */
  onNumber: (field: 'steps', text: string) => void;
  onSubmit: () => void;
  onHypothesis: (choice: SelfHypothesis) => void;
}

interface EveningAnswersProps extends EveningFormProps {
  saved: StoredAnswers | null;
  submitted: boolean;
}

/** Scrolls by itself and pins its buttons: give it a panel whose own `scroll` is off. */
export function EveningAnswers({ saved, submitted, ...form }: EveningAnswersProps) {
  // Both conditions count: an evening marked as submitted but with nothing saved has nothing to
  // show, so the form stays.
  if (!submitted || !saved) return <EveningForm {...form} />;
  return (
    <Body bottomInset={0}>
      <SavedAnswers saved={saved} />
    </Body>
  );
}

/**
 * Three steps of two scales make the six answers that the progress line counts to, so these
 * numbers change together.
 */
const LAST_STEP = 3;

function EveningForm({
  answers,
  submitting,
  psychologyVariant,
  suggestedTargetSteps,
  onChange,
  onNumber,
  onSubmit,
  onHypothesis,
}: EveningFormProps) {
  const [step, setStep] = useState(1);
  // Held here and not in OptionalAnswers, because the key on Body mounts its contents anew at each
  // step and would close the part again.
  const [isMoreOpen, setMoreOpen] = useState(false);
  const largeText = useLargeText();
  // Two scales a step: step 1 takes places 0 and 1, step 2 takes 2 and 3, step 3 takes 4 and 5.
  const scales = DAY_REVIEW_REQUIRED_ANSWER_KEYS.slice(2 * step - 2, 2 * step);
  const isLast = step === LAST_STEP;
  // Earlier steps wait for their own two scales; the last one checks the full set, since its
  // button submits.
  const isComplete = isLast
    ? hasCompleteDayReviewAnswers(answers)
    : scales.every((scale) => eveningScaleValue(answers[scale]) !== null);

  // On step 1 this is false, which React draws as nothing.
  const back = step > 1 && <Button variant="secondary" label="Назад" onPress={() => setStep(step - 1)} />;
  const onward = (
    <Button
      label={isLast ? 'Сохранить и открыть разбор' : 'Далее'}
      disabled={!isComplete}
      busy={submitting}
      onPress={isLast ? onSubmit : () => setStep(step + 1)}
    />
  );
  // With large text the footer keeps the onward button alone, and the way back moves into the
  // scrolled body.
  const footer = largeText ? (
    onward
  ) : (
    <View style={styles.buttons}>
      {back}
      <View style={styles.onward}>{onward}</View>
    </View>
  );

  return (
    // Each step begins at its top.
    <Body key={step} bottomInset={0} footer={footer}>
      <View style={styles.progress}>
        <AppText variant="eyebrow" tone="accentSoft">
          ШАГ {step} ИЗ {LAST_STEP} · {eveningAnswerCount(answers)}/6 ОТВЕТОВ
        </AppText>
        <Marks filled={step} count={LAST_STEP} />
      </View>
      <View style={styles.questions}>
        {step === 1 && psychologyVariant && (
          <OwnVersion chosen={answers.self_hypothesis} onPick={onHypothesis} />
        )}
        {scales.map((scale) => (
          <ScaleQuestion key={scale} scale={scale} value={answers[scale]} onChange={onChange} />
        ))}
        {isLast && (
          <OptionalAnswers
            open={isMoreOpen}
            onToggle={() => setMoreOpen(!isMoreOpen)}
            {...{ answers, suggestedTargetSteps, onChange, onNumber }}
          />
        )}
      </View>
      {largeText && back}
      <AppText variant="small" tone="muted" centered>
        Закрытие панели не сбросит ответы на этом экране.
      </AppText>
    </Body>
  );
}

const styles = StyleSheet.create({
  progress: { gap: space.sm },
  buttons: { flexDirection: 'row', gap: space.sm },
  onward: { flex: 1 },
  questions: { gap: space.xxl, paddingVertical: space.md },
});
