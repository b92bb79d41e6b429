/*
 * Draws what the voice profile says: its headline, the active calibration directive and at most
 * two traits. It keeps no state and sends nothing, so what it shows changes only with the profile.
 * Empty texts fall back to fixed Russian labels or are left out, which lets a half-filled profile
 * still read well.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { lines, radius, space, tones, withOpacity } from '@/ui/theme';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { Prose } from '../reading/Prose';
import { highlightToneColor } from '../reading/readingTones';
import { ReadingSection } from '../reading/ReadingSection';
import { Tag } from '../reading/Tag';

/**
 * Taken from the narrative record, so a change in the reader reaches this panel through the types.
 * It may be null.
 */
export type VoiceProfile = DayReviewNarrative['voice_profile'];

/** What the ratings have taught the service about talking to this member. */
export function VoiceMemoryPanel({ profile }: { profile: VoiceProfile }) {
  if (!profile) return null;
  const { title, headline, total_feedback: total, calibration_directive: directive, next_prompt } = profile;
  const traits = mostTelling(profile.traits);
  // A title, a count or a next prompt is not enough to show the section: with just those there
  // would be a heading and nothing learned below it.
  if (!headline && !traits.length && !directive.active) return null;

  // Colours the border, icon and label of the directive, so the three cannot drift apart.
  const directiveColor = highlightToneColor(directive.tone);
  // A total of 0 draws no tag. The directive does not count towards the two traits, so up to three
  // blocks can follow the headline. Its text is the first that is not empty of the next question,
  // the claim rule and the summary. The index can serve as key because the trait rows hold no
  // state.
  return (
    <ReadingSection
      icon="brain"
      kicker={title || 'память карты'}
      title="как она учится говорить с тобой"
      aside={!!total && <Tag text={String(total)} color={tones.onAccent} fill={tones.accent} />}
    >
      {!!headline && <Prose>{headline}</Prose>}
      {directive.active && (
        <View style={[styles.directive, { borderColor: withOpacity(directiveColor, 0.34) }]}>
          <View style={styles.line}>
            <Icon name="map-search-outline" size={18} color={directiveColor} />
            <AppText variant="smallStrong" color={directiveColor} style={styles.flexible}>
              {directive.reason_label || 'калибровка'}
            </AppText>
          </View>
          <AppText variant="eyebrow">{directive.title || 'карта меняет следующий вывод'}</AppText>
          <Prose>{directive.next_question || directive.claim_rule || directive.summary}</Prose>
        </View>
      )}
      {traits.map(({ label, tone, title: what, body }, index) => (
        <View key={index} style={styles.trait}>
          <Tag text={label || 'наблюдение'} color={highlightToneColor(tone)} />
          <AppText variant="eyebrow">{what || 'настройка'}</AppText>
          {!!body && <Prose>{body}</Prose>}
        </View>
      ))}
      {!!next_prompt && (
        <AppText variant="small" tone="muted" style={styles.prompt}>
          {next_prompt}
        </AppText>
      )}
    </ReadingSection>
  );
}

/** Two: why a reading missed comes before all else. */
function mostTelling(traits: NonNullable<VoiceProfile>['traits']) {
  // Takes the first miss reason in the service's order; undefined when there is none.
  const missed = traits.find(({ id }) => id.startsWith('miss_reason_'));
  // Compared by identity, so just the trait moved to the front is left out of the rest and a
  // second miss reason keeps its place. The ids 1, 2, miss_reason_tone become miss_reason_tone, 1.
  // Without a miss reason the filter keeps the whole list, and an empty list stays empty.
  return [...(missed ? [missed] : []), ...traits.filter((trait) => trait !== missed)].slice(0, 2);
}

/**
 * `flexible` lets a long directive label wrap beside its icon instead of pushing past the edge.
 */
const styles = StyleSheet.create({
  directive: { gap: space.xs, padding: space.md, borderWidth: 1, borderRadius: radius.row },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  flexible: { flex: 1 },
  trait: { gap: space.xs },
  prompt: { paddingTop: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
});
