/*
 * Draws the story of a day as one section with a tagged paragraph for each beat that has a text,
 * in the order of BEATS, or nothing at all.
 */
import { StyleSheet, View } from 'react-native';
import { space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewNarrative } from '../records/dayReviewNarrative';
import { Prose } from './Prose';
import { ReadingSection } from './ReadingSection';
import { Tag } from './Tag';

const { champagne, red, green, violet } = vmPremiumTheme.colors;

/**
 * Each field must name a text of the story record, and the order here is the order on the screen.
 */
const BEATS = [
  { field: 'setup', label: 'фон', color: violet },
  { field: 'turn', label: 'перелом', color: champagne },
  { field: 'resolution', label: 'финал', color: green },
  { field: 'hidden_cost', label: 'что ещё важно', color: red },
] as const;

/** The day told as a story. */
export function StoryArcPanel({ story }: { story: NonNullable<DayReviewNarrative['story_arc']> }) {
  // A beat that was left out is an empty text and drops out here.
  const beats = BEATS.filter(({ field }) => story[field]);
  // A story with nothing but a title draws no section.
  if (!beats.length) return null;
  return (
    <ReadingSection kicker={story.title || 'как развивался день'} icon="book-open-page-variant">
      {beats.map(({ field, label, color }) => (
        <View key={field} style={styles.beat}>
          <Tag text={label} color={color} />
          <Prose>{story[field]}</Prose>
        </View>
      ))}
    </ReadingSection>
  );
}

const styles = StyleSheet.create({ beat: { gap: space.sm } });
