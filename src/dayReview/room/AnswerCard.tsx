/*
 * Renders the card that opens the evening answers. The count of given answers is worked out once
 * and feeds the status wording, the "n/6" figure and the row of marks, so the three agree. Whether
 * the evening is unlocked decides the colour, the trailing icon and whether a press does anything.
 */
import { StyleSheet, View } from 'react-native';
import { eveningAnswerCount } from '@/lib/dayReview/dayReviewAnswers';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space } from '@/ui/theme';
import { eveningColors } from './eveningColors';
import { eveningOpenTime } from './eveningSummary';
import { Marks } from './Marks';

interface AnswerCardProps {
  answers: object;
  unlocked: boolean;
  submitted: boolean;
  /**
   * Hour named in the status of a locked card; the value, null included, goes straight to
   * eveningOpenTime.
   */
  openHour: number | null;
  onPress: () => void;
}

const { gold, ink } = eveningColors;

/**
 * Gives a pair of status and call to action, used both as visible text and inside the
 * accessibility label. The lock is checked first, so a locked card names its opening time even if
 * answers were submitted. With 3 given and nothing submitted it returns "3 из 6 готовы" and
 * "Продолжить"; with 0 the action becomes "Ответить на вопросы".
 */
function wordingOf({ unlocked, submitted, openHour }: AnswerCardProps, given: number) {
  if (!unlocked) return [`После ужина или с ${eveningOpenTime(openHour)}`, 'Откроются вечером'];
  if (submitted) return ['Сохранены', 'Посмотреть ответы'];
  return [`${given} из 6 готовы`, given > 0 ? 'Продолжить' : 'Ответить на вопросы'];
}

/** The evening's main action, and how far it has come. */
export function AnswerCard(props: AnswerCardProps) {
  const { answers, unlocked, onPress } = props;
  // The total of 6 is written out in the wording, the figure and the marks, so all of these have
  // to change together if the number of questions does.
  const given = eveningAnswerCount(answers);
  const [status, action] = wordingOf(props, given);
  return (
    <Tappable
      aria-label={`Вечерние ответы. ${status}. ${action}`}
      disabled={!unlocked}
      onPress={onPress}
      style={[styles.card, !unlocked && styles.locked]}
    >
      <View style={styles.line}>
        <Icon name="weather-night" color={ink} />
        <AppText variant="subheading" color={ink} style={styles.flexible}>
          Вечерние ответы
        </AppText>
        <AppText variant="bodyStrong" color={ink} style={styles.count}>
          {given}/6
        </AppText>
      </View>
      <AppText variant="small" color={ink}>
        Твои ощущения — основа разбора
      </AppText>
      <Marks filled={given} count={6} color="#646348" unfilledColor="#d0be93" />
      <View style={styles.line}>
        <View style={[styles.flexible, styles.words]}>
          <AppText variant="small" color={ink}>
            {status}
          </AppText>
          <AppText variant="bodyStrong" color={ink}>
            {action}
          </AppText>
        </View>
        <Icon name={unlocked ? 'chevron-right' : 'lock-outline'} color={ink} />
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { gap: space.md, padding: space.lg, borderRadius: radius.panel, backgroundColor: gold },
  // Paler instead of dimmed: when it opens has to be read.
  locked: { backgroundColor: '#e0d3b0', opacity: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { gap: space.xxs },
  flexible: { flex: 1 },
  count: { fontVariant: ['tabular-nums'] },
});
