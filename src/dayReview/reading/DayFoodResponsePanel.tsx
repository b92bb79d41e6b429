/*
 * Explains how the day's food bore on fullness and hunger. Closed, the panel shows a tag with the
 * verdict and index and at most two lines of the main cause; open, it shows the whole cause and
 * `Details` with advice, signals and meals. A single `open` flag in the panel drives the cut of
 * the text, the chevron and `Details` alike. The colours and the tag's word both rest on
 * `foodResponseTone`, so they go by the same thresholds.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space } from '@/ui/theme';
import { foodResponseChipLabels, foodResponseLabel, foodResponseTone } from '../labels/foodResponseLabels';
import type { DayFoodResponse } from '../records/dayEvidence';
import { AccentBlock } from './AccentBlock';
import { LabelledText } from './LabelledText';
import { Prose } from './Prose';
import { SectionHeading } from './ReadingSection';
import { softTone } from './softTones';
import { Tag } from './Tag';

const NO_CAUSE = 'Данных достаточно только для описания еды; уверенного вывода о причине дня пока нет.';
/**
 * Stands in when the response brings no action, so that an empty string does not leave the advice
 * block blank.
 */
const NO_ACTION =
  'Сверь отмеченную еду с дневной целью и запиши, когда появился сильный голод. Не компенсируй еду тренировкой.';

/**
 * Null alone is unknown: 0 reads «0/100» and 69.6 reads «70/100». Each caller gives its own words
 * for null.
 */
const outOf100 = (index: number | null, whenUnknown: string) =>
  index === null ? whenUnknown : `${Math.round(index)}/100`;

/** What in the day's food may have shaped the evening's hunger. A touch anywhere unfolds it. */
export function DayFoodResponsePanel({ response }: { response: DayFoodResponse | null }) {
  const [open, setOpen] = useState(false);
  // Stands after `useState`, because hooks must run in the same order on each render, with a
  // response or without.
  if (!response) return null;

  const tone = foodResponseTone(response);
  // A neutral response borrows the warn colour for its icon, heading and tag text, while the
  // border and the tag's fill stay neutral.
  const { color } = softTone(tone === 'neutral' ? 'warn' : tone);
  const { border, badge } = softTone(tone);
  // Sets the opposite of what this render shows, so two calls from the same render would agree
  // rather than undo each other.
  const toggle = () => setOpen(!open);
  return (
    // Silent, because as a button it would swallow its own text. The chevron speaks for it.
    <Tappable
      role={undefined}
      accessible={false}
      tabIndex={-1}
      onPress={toggle}
      style={[styles.panel, { borderColor: border }]}
    >
      <SectionHeading
        icon="pulse"
        iconColor={color}
        kicker="что в питании повлияло на вечер"
        kickerColor={color}
        title="не новый подсчёт калорий, а объяснение сытости и голода"
      />
      <View style={styles.index}>
        <Tag
          loud
          text={`${foodResponseLabel(response)} · ${outOf100(response.response_index_avg, 'нет числа')}`}
          color={color}
          fill={badge}
        />
        <Tappable
          aria-label={open ? 'Свернуть пищевую улику дня' : 'Развернуть пищевую улику дня'}
          aria-expanded={open}
          onPress={toggle}
          style={styles.chevron}
        >
          <Icon name={open ? 'chevron-up' : 'chevron-down'} tone="muted" />
        </Tappable>
      </View>
      <Prose numberOfLines={open ? undefined : 2}>
        {response.main_cause || response.user_explanation || NO_CAUSE}
      </Prose>
      {open && <Details response={response} />}
    </Tappable>
  );
}

function Details({ response }: { response: DayFoodResponse }) {
  const chips = foodResponseChipLabels(response);
  // The meals are the first two in the order given. An empty cause is filtered out before joining,
  // so a meal with index 82 and no cause reads «82/100» with no separator left hanging.
  return (
    <Appear style={styles.details}>
      <LabelledText label="как это понять">
        Это не оценка качества еды и не новый подсчёт калорий. Чем выше число, тем вероятнее, что сочетание
        продуктов и время приёма усилили голод или снизили сытость. Калории считаем полностью.
      </LabelledText>
      <AccentBlock loud icon="target-variant" title="что сделать" body={response.next_action || NO_ACTION} />
      {!!chips.length && (
        <View style={styles.chips}>
          {chips.map((chip) => (
            <Tag key={chip} text={chip} />
          ))}
        </View>
      )}
      {response.high_response_meals.slice(0, 2).map((meal, index) => (
        <View key={index} style={styles.meal}>
          <AppText variant="bodyStrong">{meal.label || meal.meal_slot || 'приём пищи'}</AppText>
          <AppText variant="small" tone="muted">
            {[outOf100(meal.response_index, 'оценка без числового балла'), meal.main_cause]
              .filter(Boolean)
              .join(' · ')}
          </AppText>
        </View>
      ))}
    </Appear>
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.md, padding: space.lg, borderWidth: 1, borderRadius: radius.panel },
  index: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  // Its icon ends where the text does, and its room counts as the gaps above and below.
  chevron: { alignItems: 'flex-end', marginVertical: -space.md },
  details: { gap: space.lg, paddingTop: space.lg, borderTopWidth: 1, borderTopColor: lines.soft },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  meal: { gap: space.xxs },
});
