/*
 * Lists up to three comparisons of days by condition behind a gate. The gate's state is local and
 * governs only the second and third cards, as the first is drawn either way. Each comparison is
 * spread into ComparisonCard, which takes its colours from the tone.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { radius, space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewArchiveBrief } from '../records/dayReviewArchive';
import { Gate } from '../reading/Gate';
import { LabelledText } from '../reading/LabelledText';
import { Prose } from '../reading/Prose';
import { shortDate } from '../reading/shortDate';
import { softTone } from '../reading/softTones';
import { SectionHeading } from '../reading/ReadingSection';
import { Tag } from '../reading/Tag';

type Comparison = DayReviewArchiveBrief['condition_comparisons'][number];

/** Days that share a condition beside the others. The first comparison is always in sight. */
export function ConditionComparisonList({ items }: { items: Comparison[] }) {
  const [open, setOpen] = useState(false);
  // Cut before counting, so five items make the gate say 3. That number includes the card already
  // in sight.
  const comparisons = items.slice(0, 3);
  if (!comparisons.length) return null;
  return (
    <View style={styles.list}>
      <Gate
        loud
        open={open}
        icon="source-branch"
        iconColor={vmPremiumTheme.colors.violet}
        text={`сравнение по условиям · ${comparisons.length}`}
        label={open ? 'Скрыть сравнение по условиям' : 'Открыть сравнение по условиям'}
        onPress={() => setOpen(!open)}
      />
      {comparisons.slice(0, open ? 3 : 1).map((comparison, index) => (
        <ComparisonCard key={index} {...comparison} />
      ))}
    </View>
  );
}

/**
 * The props are the record's own fields, so a renamed field must be renamed here too. softTone's
 * title is a colour and is renamed to keep it apart from the heading's text. A zero count gets no
 * tag, and at most three dates are listed, as plain tags that don't open anything.
 */
function ComparisonCard({ lens, title, tone, count, body, read, watch, days }: Comparison) {
  const { color, border, title: titleColor, badge } = softTone(tone);
  return (
    <View style={[styles.card, { borderColor: border }]}>
      <SectionHeading
        kicker={lens || 'условие дня'}
        kickerColor={titleColor}
        title={title || 'условие дня'}
        aside={!!count && <Tag text={String(count)} color={color} fill={badge} />}
      />
      {!!body && <Prose>{body}</Prose>}
      <LabelledText label="чтение">{read}</LabelledText>
      <LabelledText label="смотреть">{watch}</LabelledText>
      {!!days.length && (
        <View style={styles.days}>
          {days.slice(0, 3).map((ymd, index) => (
            <Tag key={index} text={shortDate(ymd)} />
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: space.md },
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  card: { gap: space.md, padding: space.lg, borderWidth: 1, borderRadius: radius.row },
});
