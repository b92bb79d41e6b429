/*
 * Draws the part of the evening form that may be left empty: steps, the day's step goal and a
 * comment. It keeps no state, so whether it is open and what it holds both come from the form
 * above, and each edit goes back up through a callback. While it is closed its fields are not
 * mounted, yet their values stay in the answers.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { Gate } from '../reading/Gate';
import type { EveningFormProps } from './EveningAnswers';

/**
 * Picked from the form's own props so that the two can't drift apart; the type-only import leaves
 * no circular import at run time.
 */
interface OptionalAnswersProps extends Pick<
  EveningFormProps,
  'answers' | 'suggestedTargetSteps' | 'onChange' | 'onNumber'
> {
  open: boolean;
  onToggle: () => void;
}

export function OptionalAnswers({
  open,
  onToggle,
  answers,
  suggestedTargetSteps,
  onChange,
  onNumber,
}: OptionalAnswersProps) {
  // One text serves both as what is seen and as the spoken label, so the two change together on
  // opening.
  const offer = `${open ? 'Скрыть' : 'Добавить'} шаги и комментарий · необязательно`;
  // Null and 0 both count as no goal taken; the button then shows the suggested number and no
  // check mark.
  const isGoalTaken = !!answers.target_steps;
  return (
    <View style={styles.more}>
      <Gate open={open} icon="plus" text={offer} label={offer} onPress={onToggle} />
      {open && (
        <>
          <TextField
            label="Шаги за день"
            placeholder="Если известны"
            inputMode="numeric"
            value={answers.steps === null ? '' : String(answers.steps)}
            onChangeText={(text) => onNumber('steps', text)}
          />
          {suggestedTargetSteps !== null && (
            <Button
              compact
              variant="secondary"
              icon={isGoalTaken ? 'check' : undefined}
              label={`Цель дня: ${answers.target_steps || suggestedTargetSteps} шагов`}
              onPress={() => onChange({ target_steps: suggestedTargetSteps })}
            />
          )}
          <View style={styles.comment}>
            <AppText aria-hidden variant="smallStrong" tone="soft">
              Что ещё важно учесть?
            </AppText>
            <TextField
              label="Комментарий к дню"
              labelHidden
              placeholder="Необычный график, дорога, стресс…"
              multiline
              value={answers.comment}
              onChangeText={(comment) => onChange({ comment })}
            />
          </View>
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  more: { gap: space.lg },
  comment: { gap: space.sm },
});
