/*
 * Shows up to two tiles for an archived day: how far its data is trusted and how the member
 * reacted to its reading. Each tile has its own condition, and the section disappears when neither
 * holds. reactionOf reduces the feedback record to the props that MemoryCell takes.
 */
import { AppText } from '@/ui/AppText';
import { withOpacity } from '@/ui/theme';
import { Tile, Tiles } from '@/ui/Tiles';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { feedbackToneLabel, feedbackValueLabel, isAccuracy } from '../feedback/feedbackChoices';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import { ReadingSection } from '../reading/ReadingSection';
import { archiveConfidenceHint, archiveConfidenceValue, confidenceTone } from './confidenceTexts';

const { champagne, green } = vmPremiumTheme.colors;

/** How far a saved day's data could be trusted, and what the member said of its reading. */
export function ArchiveDossierMemory({ item }: { item: DayReviewArchiveItem }) {
  const { data_confidence: confidence } = item;
  // A level or a label alone is enough; a missing confidence record counts as unknown.
  const isConfidenceKnown = !!confidence?.level || !!confidence?.label;
  const reaction = reactionOf(item);
  if (!isConfidenceKnown && !reaction) return null;
  return (
    <ReadingSection icon="archive-search-outline" kicker="память этого дня">
      <Tiles>
        {isConfidenceKnown && (
          <MemoryCell
            kicker="уверенность"
            color={confidenceTone(confidence)}
            value={archiveConfidenceValue(confidence)}
            hint={archiveConfidenceHint(confidence, item)}
          />
        )}
        {!!reaction && <MemoryCell kicker="реакция" {...reaction} />}
      </Tiles>
    </ReadingSection>
  );
}

/**
 * Null, for no feedback or no label to show, drops the tile. Otherwise the keys must match
 * MemoryCell's props, since the result is spread into it.
 */
function reactionOf({ review_feedback: feedback }: DayReviewArchiveItem) {
  if (!feedback) return null;
  // An explicit accuracy wins. Without one the general value stands in, but just where isAccuracy
  // accepts it; any other value still gets its label below and the green colour.
  const accuracy = feedback.accuracy || (isAccuracy(feedback.value) ? feedback.value : '');
  const value = feedbackValueLabel(accuracy || feedback.value);
  if (!value) return null;
  const missed = accuracy === 'miss';
  // The hint is the first non-empty text: the reason, the tone's label, then a fixed phrase.
  return {
    value,
    color: missed ? champagne : green,
    hint:
      feedback.reason_label ||
      feedbackToneLabel(feedback.tone) ||
      (missed ? 'причина не выбрана' : 'ответ сохранён'),
  };
}

interface MemoryCellProps {
  kicker: string;
  color: string;
  value: string;
  hint: string;
}

function MemoryCell({ kicker, color, value, hint }: MemoryCellProps) {
  return (
    <Tile style={{ borderColor: withOpacity(color, 0.3) }}>
      <AppText variant="eyebrow" color={color}>
        {kicker}
      </AppText>
      <AppText variant="bodyStrong">{value}</AppText>
      <AppText variant="small" tone="muted">
        {hint}
      </AppText>
    </Tile>
  );
}
