/*
 * Lays out the written reading of an evening, either in full or cut down to its advice. The full
 * form runs from the conclusion through the numbered grounds and the optional comparison of
 * versions to a note on how complete the data was. Texts may be empty at many points: a heading or
 * main line then falls back to a fixed phrase, while an optional paragraph is left out.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, space } from '@/ui/theme';
import { Prose } from '../reading/Prose';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';

interface EveningDetailsProps {
  narrative: DayReviewNarrative | null;
  /** Only what to do tomorrow. */
  actionOnly?: boolean;
  /** Whether the member was asked for a version of their own. */
  showHypothesis?: boolean;
}

/** The reading at length. */
export function EveningDetails({ narrative, actionOnly, showHypothesis }: EveningDetailsProps) {
  // This check precedes actionOnly, so without a narrative both forms show the same sentence and
  // the code below can read its fields freely.
  if (!narrative) return <Prose>Разбор появится после сохранения вечерних ответов.</Prose>;
  if (actionOnly) return <Recommendation advice={narrative.advice} />;

  // The headline falls back to the body of reveal_frame and then to a fixed title, so the level 2
  // heading is not left blank. The frame with the versions may be absent, which is why it is
  // tested along with showHypothesis before its labels are read.
  const { headline, reveal_frame, reason, why_cards, self_hypothesis_frame: versions } = narrative;
  return (
    <View style={styles.details}>
      <View style={styles.opening}>
        <Kicker>ВЫВОД</Kicker>
        <AppText variant="heading" role="heading" aria-level={2}>
          {headline || reveal_frame.body || 'Разбор дня'}
        </AppText>
        {!!reason && <Prose>{reason}</Prose>}
        <SmallLine>
          Это интерпретация отмеченных данных. Совпадение наблюдений ещё не доказывает причину.
        </SmallLine>
      </View>
      {why_cards.map(({ title, body }, index) => (
        <Part key={index} kicker={`ОСНОВАНИЕ ${index + 1}`}>
          {!!title && <AppText variant="subheading">{title}</AppText>}
          {!!body && <Prose>{body}</Prose>}
        </Part>
      ))}
      {showHypothesis && versions && (
        <Part kicker="ТВОЯ ВЕРСИЯ И ДАННЫЕ">
          <AppText>Твоя версия: {versions.user_label || 'не выбрана'}</AppText>
          <AppText>Версия системы: {versions.card_label || 'пока не определена'}</AppText>
          {!!versions.body && <Prose>{versions.body}</Prose>}
        </Part>
      )}
      <Completeness narrative={narrative} />
    </View>
  );
}

/**
 * Shows the advice in full, unlike the overview, which cuts it to one sentence. Empty advice gives
 * a sentence saying there is none, so the panel still has content.
 */
function Recommendation({ advice }: { advice: string }) {
  return (
    <View style={styles.opening}>
      <Kicker>РЕКОМЕНДАЦИЯ СИСТЕМЫ</Kicker>
      <AppText variant="subheading">{advice || 'В этом разборе пока нет отдельной рекомендации.'}</AppText>
      <SmallLine>
        Вечерний совет сам по себе не изменяет назначенный план. Наблюдения сохраняются для дальнейшего
        анализа.
      </SmallLine>
    </View>
  );
}

/** How much of the day the reading rests on. */
function Completeness({ narrative }: { narrative: DayReviewNarrative }) {
  // The confidence record may be missing altogether, hence the optional chaining below;
  // precision_line belongs to the narrative itself and can stand in for the label.
  const { data_confidence: confidence, precision_line } = narrative;
  // Tests for a number instead of truthiness so that a zero is still reported: 0 missed meals
  // gives "Неотмеченных приёмов: 0", while null or undefined gives false and the line is skipped.
  const count = (label: string, value: number | null | undefined, unit = '') =>
    typeof value === 'number' && `${label}: ${value}${unit}`;
  // The precision line is a note only when there is a label. Without one it already serves as the
  // main text of the part, and listing it here would print it twice.
  const notes = [
    confidence?.guidance,
    confidence?.label && precision_line,
    count('Приёмов пищи отмечено', confidence?.confirmed_meals_count),
    count('Полнота дневника', confidence?.logging_quality_1_5, '/5'),
    count('Неотмеченных приёмов', confidence?.missing_meals_count),
  ];
  return (
    <Part kicker="ПОЛНОТА КАРТИНЫ">
      <AppText>{confidence?.label || precision_line || 'Полнота данных не указана.'}</AppText>
      {notes.map((note, index) => !!note && <SmallLine key={index}>{note}</SmallLine>)}
    </Part>
  );
}

/** The panel is one page to be read, so its parts have a line between them and no ground of their own. */
function Part({ kicker, children }: { kicker: string; children: ReactNode }) {
  return (
    <View style={styles.part}>
      <Kicker>{kicker}</Kicker>
      {children}
    </View>
  );
}

/**
 * Takes a single string, so a kicker with a number in it has to be built as one template string,
 * as is done for the numbered grounds.
 */
const Kicker = ({ children }: { children: string }) => (
  <AppText variant="eyebrow" tone="accentSoft">
    {children}
  </AppText>
);

const SmallLine = ({ children }: { children: string }) => (
  <AppText variant="small" tone="muted">
    {children}
  </AppText>
);

const styles = StyleSheet.create({
  details: { gap: space.xl },
  opening: { gap: space.md },
  part: { gap: space.sm, paddingTop: space.xl, borderTopWidth: 1, borderTopColor: lines.soft },
});
