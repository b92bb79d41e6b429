/*
 * Lays out the reasoning behind one archived day: its story, hidden cost, day type, evidence,
 * personal features and similar days. The lists are first cut and cleared of empty entries, then a
 * single check decides whether there is anything to show at all. After that each part appears only
 * if it has content of its own, so a sparse day gives a short section without empty headings.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import { IconLine } from '../reading/IconLine';
import { InsightLine } from '../reading/InsightLine';
import { LabelledText } from '../reading/LabelledText';
import { Prose } from '../reading/Prose';
import { RailStep } from '../reading/RailStep';
import { PartHeading, ReadingSection, SectionHeading } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { Tag } from '../reading/Tag';
import { DayRow } from './DayRow';

const { champagne, green, violet, steel } = vmPremiumTheme.colors;

/**
 * The order here is the order on the rail, and each field names a text in the day's story.
 */
const STORY = [
  { field: 'setup', label: 'завязка', color: champagne },
  { field: 'turn', label: 'что произошло дальше', color: violet },
  { field: 'resolution', label: 'исход', color: green },
] as const;

/** In the archive, a piece of evidence is told by how sure it is. */
const TRAIL_KINDS = new Map<string, { label: string; color: string }>([
  ['fact', { label: 'факт', color: green }],
  ['pattern', { label: 'повторение', color: violet }],
  ['hypothesis', { label: 'гипотеза', color: champagne }],
  ['boundary', { label: 'граница', color: steel }],
]);
/**
 * Stands in for a kind of evidence that the map doesn't know, so that the piece is still shown.
 */
const OTHER_KIND = { label: 'данные', color: steel };

/** How the reading of a saved day came about. */
export function ArchiveCaseFile({ item }: { item: DayReviewArchiveItem }) {
  const { story_arc: story, deep_reading: deep, behavior_signature: signature } = item;
  // Beats without text are dropped before drawing, so the rail ends at the last one that is shown.
  // With a setup and a resolution but no turn, two steps remain and the resolution is the last.
  const beats = STORY.flatMap(({ field, ...look }) => {
    const text = story?.[field];
    return text ? [{ ...look, text }] : [];
  });
  // At most three pieces, in their stored order; a day without a deep reading gives an empty list.
  const trail = deep?.evidence_trail.slice(0, 3) ?? [];
  const features = item.personal_features.slice(0, 2);
  const similarDays = item.similar_days.slice(0, 2);
  // The title doesn't count: alone it would make a heading with nothing under it. When one of the
  // three is there and the title is empty, a general heading is used.
  const isSigned = !!signature.driver || !!signature.risk || !!signature.leverage;
  // A new list part has to be added here too, or a day that holds nothing else would be hidden by
  // the check below.
  const lists = [beats, trail, features, similarDays];
  // The hidden cost and the day type are no lists, so they are asked for by themselves; any one of
  // them is enough to keep the section.
  if (!story?.hidden_cost && !isSigned && lists.every((list) => !list.length)) return null;

  // An empty label falls back to the plain confidence value, and if that is empty too no tag is
  // drawn.
  const confidence = deep?.confidence_label || deep?.confidence;
  // Of the features, the first is presented as the trait and the second as its repetition, by
  // place alone. A similar day with a score of 0 still shows '0%', and only a null score leaves
  // the note empty.
  return (
    <ReadingSection
      kicker="объяснение вывода"
      title="как система пришла к выводу"
      aside={!!confidence && <Tag loud text={confidence} />}
    >
      {!!beats.length && (
        <View>
          {beats.map(({ label, color, text }, index) => (
            <RailStep key={label} color={color} last={index === beats.length - 1}>
              <AppText variant="eyebrow" color={color} style={styles.beat}>
                {label}
              </AppText>
              <Prose>{text}</Prose>
            </RailStep>
          ))}
        </View>
      )}
      {!!story?.hidden_cost && <IconLine icon="eye-lock-outline">{story.hidden_cost}</IconLine>}
      {isSigned && (
        <View style={styles.part}>
          <SectionHeading icon="fingerprint" kicker={signature.title || 'тип дня'} />
          {!!signature.driver && <Prose>{signature.driver}</Prose>}
          <LabelledText label="риск">{signature.risk}</LabelledText>
          <LabelledText label="что поможет">{signature.leverage}</LabelledText>
        </View>
      )}
      {!!trail.length && (
        <View style={styles.part}>
          <PartHeading>доказательства</PartHeading>
          {trail.map(({ kind, title, body }, index) => {
            // A map finds just the kinds put into it, where a plain object would also answer to
            // inherited names such as 'constructor'.
            const { label, color } = TRAIL_KINDS.get(kind) ?? OTHER_KIND;
            return (
              <View key={index} style={styles.evidence}>
                <Tag loud text={label} color={color} />
                <AppText variant="eyebrow">{title || 'факт'}</AppText>
                {!!body && <Prose>{body}</Prose>}
              </View>
            );
          })}
        </View>
      )}
      {!!features.length && (
        <View style={styles.part}>
          <PartHeading>личный отпечаток</PartHeading>
          {features.map((feature, index) =>
            index === 0 ? (
              <InsightLine key={index} icon="fingerprint" title="особенность" body={feature} />
            ) : (
              <InsightLine key={index} icon="account-search" title="повтор" body={feature} tone={violet} />
            ),
          )}
        </View>
      )}
      {!!similarDays.length && (
        <View style={styles.part}>
          <PartHeading>похожие раскрытые дни</PartHeading>
          {similarDays.map(({ ymd, similarity_score: score, day_type, similarity_reason }, index) => (
            <DayRow
              key={index}
              date={shortDate(ymd) || 'день'}
              note={score === null ? '' : `${score}%`}
              title={day_type || 'похожий день'}
            >
              {!!similarity_reason && (
                <AppText variant="small" tone="muted">
                  {similarity_reason}
                </AppText>
              )}
            </DayRow>
          ))}
        </View>
      )}
    </ReadingSection>
  );
}

const styles = StyleSheet.create({
  // As high as the label of the other steps, which the dot is set by.
  beat: { lineHeight: 24 },
  part: { gap: space.md, marginTop: space.sm },
  evidence: { gap: space.xs },
});
