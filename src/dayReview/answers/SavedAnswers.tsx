/*
 * Lists a stored evening: each required scale with its figure and marks, then those of the other
 * facts that exist, then the comment. Everything is worked out from the one record passed in, and
 * nothing is sent back.
 */
import { StyleSheet, View } from 'react-native';
import { DAY_REVIEW_REQUIRED_ANSWER_KEYS } from '@/lib/dayReview/dayReviewAnswers';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import type { StoredAnswers } from '../records/storedAnswers';
import { Marks } from '../room/Marks';
import { SELF_HYPOTHESIS_CHOICES } from './eveningForm';
import { eveningScales } from './eveningScales';

/** What the service holds of the evening. It can't be changed here. */
export function SavedAnswers({ saved }: { saved: StoredAnswers }) {
  const { steps, target_steps, self_hypothesis, comment } = saved;
  // An id that is no longer among the choices still gets a line, with a general word in place of
  // its label. For 'logistics' the line ends in 'Работа и логистика'.
  const ownVersion = SELF_HYPOTHESIS_CHOICES.find(({ id }) => id === self_hypothesis)?.label ?? 'сохранена';
  // Steps and goal are compared with null, so a stored 0 is still shown, while an empty version is
  // left out. With 8000 steps, no goal and 'unsure', two lines remain.
  const facts = [
    steps !== null && `Шаги: ${steps}`,
    target_steps !== null && `Цель шагов: ${target_steps}`,
    !!self_hypothesis && `Твоя версия: ${ownVersion}`,
  ].filter(Boolean);

  // A scale without an answer keeps its row, with a dash for the figure and no marks filled. The
  // facts can serve as their own keys because each begins with a different word.
  return (
    <View style={styles.answers}>
      <AppText variant="eyebrow" tone="accentSoft">
        ВАШИ ОТВЕТЫ · СОХРАНЕНЫ
      </AppText>
      {DAY_REVIEW_REQUIRED_ANSWER_KEYS.map((key) => (
        <View key={key} style={styles.answer}>
          <View style={styles.line}>
            <AppText style={styles.label}>{eveningScales[key].label}</AppText>
            <AppText variant="bodyStrong" style={styles.figure}>
              {saved[key] ?? '—'} / 5
            </AppText>
          </View>
          <Marks filled={saved[key] ?? 0} count={5} />
        </View>
      ))}
      {!!facts.length && (
        <View style={styles.facts}>
          {facts.map((fact) => (
            <AppText key={String(fact)}>{fact}</AppText>
          ))}
        </View>
      )}
      {!!comment && <AppText tone="soft">{comment}</AppText>}
      <AppText variant="small" tone="muted">
        Эти ответы использованы в разборе дня и доступны недельному анализу.
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  answers: { gap: space.lg },
  answer: { gap: space.sm },
  line: { flexDirection: 'row', alignItems: 'baseline', gap: space.md },
  label: { flex: 1 },
  figure: { fontVariant: ['tabular-nums'] },
  facts: { gap: space.xs },
});
