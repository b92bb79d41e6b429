/*
 * Shows how the body responded in a given period: a scanner with the overall percentage, an
 * optional explanation, the factors behind it and a row of short notes. The response arrives
 * already worked out; what is decided here is which parts have enough content to be drawn. An
 * unavailable response is replaced by a single sentence.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { BodyResponseScanner } from '@/ui/bodyMap/BodyResponseScanner';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { space, tones } from '@/ui/theme';
import { type bodyResponseCard, bodyResponseFactorIcon, bodyResponseFactorToneColor } from '../bodyResponse';
import { fmtNum } from '../figureTexts';
import type { ResponseFactor } from '../records/weeklyDecision';
import { Pill, Pills } from './Pill';

interface BodyResponsePanelProps {
  /** The days of the week that it is about. */
  period: string;
  /**
   * Derived from the function that builds the card, so a change to its result shows up here as a
   * type error. The import is type-only and adds nothing at run time.
   */
  response: ReturnType<typeof bodyResponseCard>;
}

export function BodyResponsePanel({ period, response }: BodyResponsePanelProps) {
  if (!response.isAvailable)
    return <AppText tone="muted">За выбранную неделю оценка отклика пока недоступна.</AppText>;

  // Notes with an empty text are skipped below. The icon serves as the React key, so no two notes
  // may share one.
  const notes: [icon: IconName, text: string][] = [
    ['silverware-fork-knife', response.nutritionTitle],
    ['dumbbell', response.trainingTitle],
    ['shield-check-outline', response.confidence],
    ['database-outline', response.dataQuality],
  ];
  // `!!` makes false of an empty text, which keeps bare strings from landing outside a text
  // component. Factors without an id are keyed by label, so those labels have to differ.
  return (
    <>
      <AppText variant="small" tone="accentSoft">
        {`Отклик тела за ${period}`}
      </AppText>
      <BodyResponseScanner percent={response.responsePercent} title={response.responseTitle} />
      {!!response.body && (
        <AppText tone="soft" numberOfLines={5}>
          {response.body}
        </AppText>
      )}
      {response.factors.length > 0 && (
        <Card contentStyle={styles.factors}>
          {response.factors.map((factor) => (
            <Factor key={factor.id || factor.label} {...factor} />
          ))}
        </Card>
      )}
      <Pills>
        {notes.map(
          ([icon, text]) => !!text && <Pill key={icon} icon={icon} text={text} color={tones.accent} />,
        )}
      </Pills>
    </>
  );
}

function Factor({ id, label, tone, score, score_label, summary }: ResponseFactor) {
  // A ready label wins over the number. Otherwise 64.6 reads "65%" and 0 reads "0%", while null
  // says that facts are still awaited.
  const scoreText = score_label || (score === null ? 'ждём факты' : `${fmtNum(score, 0)}%`);
  // Read out as one element. `tone` colours the score alone; the icon depends on `id` and keeps
  // the accent colour.
  return (
    <View accessible style={styles.factor}>
      <Icon name={bodyResponseFactorIcon(id)} tone="accent" />
      <View style={styles.words}>
        <View style={styles.ends}>
          <AppText variant="bodyStrong">{label}</AppText>
          <AppText variant="smallStrong" color={bodyResponseFactorToneColor(tone)}>
            {scoreText}
          </AppText>
        </View>
        {!!summary && (
          <AppText variant="small" tone="muted" numberOfLines={2}>
            {summary}
          </AppText>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  factors: { gap: space.lg },
  factor: { flexDirection: 'row', alignItems: 'flex-start', gap: space.md },
  words: { flex: 1, gap: space.xxs },
  ends: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.sm },
});
