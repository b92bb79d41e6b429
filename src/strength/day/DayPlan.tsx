/*
 * Lays out the day's task for reading: date and kind of day, the target, its purpose, the sets, a
 * hint and a safety note. It keeps no state and offers nothing to edit. Texts that are empty drop
 * out in Line, while optional parts with a heading are tested before they are drawn, so that no
 * heading is left without its text.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Notice } from '@/ui/Notice';
import type { StrengthCalendarDay } from '../calendar/strengthCalendar';
import { humanizeStrengthCopy, type PlannedSet, type StrengthFocus } from '../calendar/strengthFocus';
import { Columns } from '../Columns';
import { looks } from '../looks';

/** Two lists stand side by side while their labels are no longer than «102,5 кг × 5». */
const SHORT_LABEL_CHARS = 12;

/** The day's task as the plan words it. */
export function DayPlan({ day, focus }: { day: StrengthCalendarDay; focus: StrengthFocus }) {
  const { preview, warmup_sets: warmups } = focus;
  // Work sets without a label would leave a bare number, so they are dropped; if none is left, the
  // heading goes too.
  const workSets = focus.work_sets.filter((set) => set.label);
  // The filter removes the false entries, so the length below counts only lists that are drawn.
  // The keys are needed because the lists are rendered as an array.
  const lists = [
    warmups.length > 0 && <Sets key="warmup" icon="fire" title="Разминка" sets={warmups} />,
    workSets.length > 0 && <Sets key="work" icon="weight-lifter" title="Рабочие подходы" sets={workSets} />,
  ].filter(Boolean);
  // One long label in either list stacks both: «102,5 кг × 5» has 12 characters and still fits,
  // «102,5 кг × 10» has 13 and doesn't.
  const areShort = [...warmups, ...workSets].every(({ label }) => label.length <= SHORT_LABEL_CHARS);
  return (
    <>
      <View>
        <View style={looks.ends}>
          <View style={looks.line}>
            <Icon name="calendar-today-outline" size={18} tone="accent" />
            <AppText variant="subheading" role="heading" aria-level={2}>
              {day.weekday || '—'} · {day.shortDate || day.ymd || '—'}
            </AppText>
          </View>
          <AppText variant="smallStrong" tone="accent">
            {focus.day_type_label || 'Силовая задача'}
          </AppText>
        </View>
        <Line text={day.workoutTitle && `Основная тренировка: ${day.workoutTitle}`} tone="muted" />
        <Line text={day.ymd && `Дата: ${day.ymd}`} tone="muted" />
      </View>
      <View style={looks.box}>
        <Block icon="target" title="План на день">
          <AppText variant="heading">{preview.today_label || '—'}</AppText>
          <Line text={preview.sets_label} />
          <Line text={focus.load_help} tone="muted" />
        </Block>
        {!!focus.purpose_text && (
          <View>
            <AppText variant="smallStrong">Зачем этот день</AppText>
            <Line text={humanizeStrengthCopy(focus.purpose_text)} />
          </View>
        )}
      </View>
      {lists.length > 1 && areShort ? <Columns alignTop>{lists}</Columns> : lists}
      {!!focus.hint_text && (
        <Block icon="lightbulb-on-outline" title="Подсказка">
          <Line text={focus.hint_text} />
        </Block>
      )}
      {!!focus.safety_text && <Notice kind="warning" text={focus.safety_text} />}
    </>
  );
}

/**
 * The rest props carry icon and title on to Block. The number shown is the plan's set_number; the
 * index serves only as the key.
 */
function Sets({ sets, ...block }: { icon: IconName; title: string; sets: PlannedSet[] }) {
  return (
    <Block {...block}>
      {sets.map((set, at) => (
        <Line key={at} text={`Подход ${set.set_number}: ${set.label}`} />
      ))}
    </Block>
  );
}

function Block({ icon, title, children }: { icon: IconName; title: string; children: ReactNode }) {
  return (
    <View style={looks.tight}>
      <View style={looks.line}>
        <Icon name={icon} size={16} tone="accent" />
        <AppText variant="smallStrong" style={looks.grow}>
          {title}
        </AppText>
      </View>
      <View>{children}</View>
    </View>
  );
}

/**
 * Draws nothing for an empty text. Callers rely on this when they pass `day.ymd && …`, which stays
 * an empty string when there is no date.
 */
function Line({ text, tone = 'soft' }: { text: string; tone?: 'soft' | 'muted' }) {
  if (!text) return null;
  return (
    <AppText variant="small" tone={tone}>
      {text}
    </AppText>
  );
}
