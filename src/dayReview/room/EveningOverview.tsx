/*
 * Draws the main page of the evening: header, answers card, state of the day, links to the panels
 * and a quick rating. The props carry the state and nothing is kept here; taps go out through
 * onOpen with the id of a panel, or through the refresh and feedback callbacks. A day passes
 * through locked, out of date, unanswered and current, and what is shown follows from the first of
 * these that applies. The links to the facts and the rating wait for a current reading, while the
 * history can be opened in every state.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ListRow } from '@/ui/ListRow';
import { lines, radius, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { EveningPanelId } from '../dayReviewState';
import type { Accuracy, FeedbackChoice } from '../feedback/feedbackChoices';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import type { ReviewFeedback } from '../records/reviewFeedback';
import type { EveningScales } from '../records/storedAnswers';
import { AnswerCard } from './AnswerCard';
import { eveningColors } from './eveningColors';
import { EveningPanel } from './EveningPanel';
import { eveningFirstSentence, eveningOpenTime, eveningSummary } from './eveningSummary';
import { QuickFeedback } from './QuickFeedback';
import { SummaryPanel } from './SummaryPanel';

/**
 * The room extends these props with its panel state and passes its whole object down, so a field
 * added here becomes required of the room's caller too.
 */
export interface EveningOverviewProps {
  ymd: string;
  unlocked: boolean;
  openHour: number | null;
  submitted: boolean;
  /**
   * Outranks submitted: an unlocked day with this flag shows the request to rebuild, even without
   * submitted answers.
   */
  stale: boolean;
  /**
   * Enables the rebuild button; the out-of-date panel itself is shown either way.
   */
  refreshAvailable: boolean;
  /** The reading is being rebuilt. */
  refreshing: boolean;
  /** Why the reading is out of date; may be empty. */
  freshnessReason: string;
  /** The saved answers, or the form while there are none. */
  answers: EveningScales;
  narrative: DayReviewNarrative | null;
  archiveCount: number;
  feedback: ReviewFeedback | null;
  /**
   * The choice being sent, or null when nothing is; while it is set, the quick rating takes no
   * further press.
   */
  feedbackSubmitting: FeedbackChoice | null;
  onRefreshReview: () => void;
  onFeedback: (choice: Accuracy) => void;
  onOpen: (panel: EveningPanelId) => void;
}

export function EveningOverview(evening: EveningOverviewProps) {
  const { unlocked, submitted, stale, archiveCount, onOpen } = evening;
  // DayState derives the summary again from the same props. Here it only decides whether there is
  // something to rate, so a current day without a summary shows neither the summary panel nor the
  // question.
  const summary = eveningSummary(evening);
  // Matches the conditions under which DayState gets past its three early returns. Change the two
  // together, or the rating could appear beside a notice that the reading is out of date.
  const isCurrent = unlocked && submitted && !stale;
  return (
    <View style={styles.overview}>
      <Header ymd={evening.ymd} onHistory={() => onOpen('history')} />
      <AnswerCard {...evening} onPress={() => onOpen('answers')} />
      <DayState {...evening} />
      <View>
        {isCurrent && (
          <ListRow
            icon="file-search-outline"
            title="Из чего сложился день"
            subtitle="Питание · движение · наблюдения"
            onPress={() => onOpen('facts')}
          />
        )}
        <ListRow
          icon="history"
          title="Что повторяется"
          subtitle={
            archiveCount > 0
              ? `Сохранённых дней: ${archiveCount} · история и сравнение`
              : 'Здесь появятся сохранённые дни'
          }
          onPress={() => onOpen('history')}
        />
      </View>
      {isCurrent && summary && (
        <QuickFeedback
          feedback={evening.feedback}
          submitting={evening.feedbackSubmitting}
          onFeedback={evening.onFeedback}
          onMore={() => onOpen('feedback')}
        />
      )}
    </View>
  );
}

/**
 * With large text the eyebrow is dropped, which leaves more room for the title and the date line.
 */
function Header({ ymd, onHistory }: { ymd: string; onHistory: () => void }) {
  const largeText = useLargeText();
  // Turns "2025-03-12" into "12.03.2025" by reversing its parts. An empty ymd stays empty, and the
  // separator after the date is then left out as well.
  const day = ymd.split('-').reverse().join('.');
  return (
    <View style={styles.header}>
      <View style={styles.titles}>
        {!largeText && (
          <AppText variant="eyebrow" color={eveningColors.gold}>
            ВАШ ВЕЧЕРНИЙ РАЗБОР
          </AppText>
        )}
        <AppText variant="title" role="heading">
          Вечерняя карта
        </AppText>
        <AppText variant="small" color={eveningColors.muted}>
          {day && `${day} · `}Понять день. Упростить завтра.
        </AppText>
      </View>
      <IconButton
        icon="history"
        label="История вечерних карт"
        tone="accent"
        onPress={onHistory}
        style={styles.history}
      />
    </View>
  );
}

/** What there is to say about the day, as far as it has come. */
function DayState(evening: EveningOverviewProps) {
  // The order of the checks matters. The lock comes first, so a day that is still running never
  // asks for a rebuild; staleness comes before the invitation to answer, so an outdated conclusion
  // is not shown.
  const { unlocked, submitted, stale, openHour, freshnessReason, answers, onOpen } = evening;
  if (!unlocked) {
    return (
      <EveningPanel kicker="ДЕНЬ ЕЩЁ ПРОДОЛЖАЕТСЯ" title="Дай дню сложиться">
        <AppText tone="soft">
          Разбор откроется после отметки ужина или в {eveningOpenTime(openHour)} по твоему времени. Прошлые
          карты уже доступны в истории.
        </AppText>
      </EveningPanel>
    );
  }
  // The conclusion is withheld here, not just marked as old. An empty freshnessReason is replaced
  // by a general explanation.
  if (stale) {
    return (
      <EveningPanel kicker="ПОЯВИЛИСЬ НОВЫЕ ФАКТЫ" title="Разбор нужно обновить">
        <AppText tone="soft">
          {freshnessReason || 'После разбора изменились записи дня. Прежний вывод может быть неактуален.'}
        </AppText>
        <AppText variant="small" color={eveningColors.muted}>
          Вечерние ответы сохранены.
        </AppText>
        <Button
          label="Пересобрать карту"
          disabled={!evening.refreshAvailable}
          busy={evening.refreshing}
          onPress={evening.onRefreshReview}
        />
      </EveningPanel>
    );
  }
  if (!submitted) {
    return (
      <View style={styles.invitation}>
        <AppText variant="subheading" role="heading" aria-level={2}>
          Сначала — как ты себя чувствовал
        </AppText>
        <AppText tone="soft">
          Еда и активность дают часть картины. Шесть вечерних ответов помогут системе связать факты с твоим
          самочувствием.
        </AppText>
      </View>
    );
  }

  // Reached only when the day is unlocked, submitted and not stale.
  const summary = eveningSummary(evening);
  // The summary can be null even for submitted answers; the page then goes straight from the
  // answers card to the links.
  if (!summary) return null;
  return (
    <>
      <SummaryPanel summary={summary} answers={answers} onWhy={() => onOpen('why')} />
      {!!summary.advice && <Tomorrow advice={summary.advice} onMore={() => onOpen('action')} />}
    </>
  );
}

/**
 * A teaser: the first sentence of the advice, held to four lines, with the button leading to the
 * full text. The caller leaves the block out when the advice is empty, so there is no fallback
 * here.
 */
function Tomorrow({ advice, onMore }: { advice: string; onMore: () => void }) {
  return (
    <View style={styles.tomorrow}>
      <View style={styles.kicker}>
        <Icon name="weather-sunset-up" color={eveningColors.gold} />
        <AppText variant="eyebrow" color={eveningColors.gold}>
          ШАГ НА ЗАВТРА
        </AppText>
      </View>
      <AppText variant="subheading" numberOfLines={4}>
        {eveningFirstSentence(advice)}
      </AppText>
      <Button compact variant="quiet" label="Посмотреть рекомендацию" onPress={onMore} style={styles.link} />
    </View>
  );
}

/**
 * In link, the negative vertical margin cancels the gap that tomorrow puts above the button, and
 * the negative left margin moves the button outwards by space.lg.
 */
const styles = StyleSheet.create({
  overview: { gap: space.xl, paddingTop: space.sm },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: space.md },
  titles: { flex: 1, gap: space.xs },
  history: { borderWidth: 1, borderRadius: radius.pill, borderColor: lines.accent },
  invitation: { gap: space.sm },
  tomorrow: { gap: space.sm },
  kicker: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  link: { marginLeft: -space.lg, marginVertical: -space.sm },
});
