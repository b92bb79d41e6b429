/*
 * Shows the strength goal with its exercise, present level, next step and latest conclusion.
 * GoalCard has standingOf merge the saved goal with the day's focus, then gives the same result to
 * the level boxes and to GoalEditor, so the two agree. It holds no form state: a non-null form
 * opens the editor inside the card, while presses and edits go back to the parent through onToggle
 * and onChange. Level only splits a finished text for display and works out no load.
 */
import { StyleSheet, View } from 'react-native';
import { findStrengthExercise } from '@/lib/strength/strengthExercises';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { space, type Tone } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { StrengthFocus } from '../calendar/strengthFocus';
import { looks } from '../looks';
import { GoalEditor } from './GoalEditor';
import type { GoalForm } from './goalForm';
import { getProgressStatusTitle, showConclusion, showStrengthGoalInfo, standingOf } from './goalWording';

interface GoalCardProps {
  goal: StrengthGoal;
  focus: StrengthFocus | null;
  /** Null while the editor is closed. */
  form: GoalForm | null;
  onToggle: () => void;
  onChange: (changes: Partial<GoalForm>) => void;
}

export function GoalCard({ goal, focus, form, onToggle, onChange }: GoalCardProps) {
  const largeText = useLargeText();
  // Read from the saved goal and the focus, not from the form, so typing in the open editor leaves
  // the levels and the title as they are.
  const standing = standingOf(goal, focus);
  // Without an interpretation the line that opens the conclusion is gone, and styles.closed then
  // adds the bottom padding; an open editor needs it too. In the first box an observed level goes
  // before the manual one, and the prompt for a first result stands only when both are empty.
  const { interpretation, observed, manual, next } = standing;
  // A day trained before the goal was changed names another exercise than the one whose levels stand here.
  const isOfGoal = !focus?.exercise_id || focus.exercise_id === goal.exercise_id;
  return (
    <Card
      variant="hero"
      contentStyle={[styles.card, (!interpretation || form) && styles.closed, largeText && styles.roomy]}
    >
      <View>
        <View style={looks.line}>
          {!largeText && <Icon name="dumbbell" size={18} tone="accent" />}
          <AppText variant="eyebrow" tone="muted" style={looks.grow}>
            ТЕКУЩАЯ ДИСЦИПЛИНА
          </AppText>
          <IconButton
            icon="help-circle-outline"
            label="Как работает силовая цель"
            onPress={showStrengthGoalInfo}
            style={styles.help}
          />
        </View>
        <View style={[looks.ends, !largeText && styles.titleLine]}>
          <AppText variant="subheading" role="heading" aria-level={2} style={styles.title}>
            {(isOfGoal && focus?.exercise_title) ||
              findStrengthExercise(goal.exercise_id)?.title ||
              'Силовой блок'}
          </AppText>
          <Tappable aria-expanded={!!form} onPress={onToggle}>
            <AppText variant="smallStrong" tone="accent">
              {form ? 'Закрыть' : 'Изменить'}
            </AppText>
          </Tappable>
        </View>
        <View style={[styles.levels, !largeText && styles.sideBySide]}>
          <Level label="Сейчас" text={observed || manual || 'Нужен первый результат'} tone="text" />
          <Level label="Следующий шаг" text={next || 'После оценки результата'} tone="accent" />
        </View>
        {interpretation && (
          <Tappable onPress={() => showConclusion(interpretation)}>
            <AppText variant="small" tone="soft">
              {getProgressStatusTitle(interpretation.status)} ·{' '}
              <AppText tone="accent">{'Почему?\u00a0›'}</AppText>
            </AppText>
          </Tappable>
        )}
      </View>
      {form && <GoalEditor form={form} state={goal.resolved_state} standing={standing} onChange={onChange} />}
    </Card>
  );
}

/** The kilograms, where the text begins with them, are its one large figure. */
function Level({ label, text, tone }: { label: string; text: string; tone: Tone }) {
  const largeText = useLargeText();
  // From "+12,5 кг × 5" the figure is "+12,5 кг" and the rest " × 5", trimmed before display. A
  // text that does not begin with kilograms leaves the figure empty and is shown whole in the bold
  // variant. The ?? [] covers a text with a line break, which the pattern does not match.
  const [, figure = '', rest] = /^(\+?[\d,]+ кг)?(.*)$/.exec(text) ?? [];
  return (
    <View
      accessible
      aria-label={`${label}: ${text}`}
      role="group"
      style={[looks.box, styles.level, !largeText && looks.grow]}
    >
      <AppText variant="meta" tone="muted">
        {label}
      </AppText>
      {!!figure && (
        <AppText variant="figure" tone={tone}>
          {figure}
        </AppText>
      )}
      <AppText variant={figure ? 'meta' : 'bodyStrong'} tone={figure ? 'soft' : tone}>
        {rest?.trim()}
      </AppText>
    </View>
  );
}

/**
 * With large text roomy comes after closed in the card's style list, so its paddings win. The
 * negative margin of help cancels the card's side padding and lets the button reach the edge.
 */
const styles = StyleSheet.create({
  card: { paddingTop: 0, paddingBottom: 0, paddingHorizontal: space.md },
  closed: { paddingBottom: space.md },
  roomy: { paddingTop: space.md, paddingBottom: space.md },
  help: { marginRight: -space.md },
  titleLine: { flexWrap: 'nowrap', marginTop: -space.md },
  title: { flexShrink: 1 },
  levels: { gap: space.sm },
  sideBySide: { flexDirection: 'row' },
  level: { gap: 0, paddingVertical: space.sm, paddingRight: space.xs },
});
