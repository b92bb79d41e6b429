/*
 * Draws the recurring patterns of the archive as cards that fold out into a dossier. The panel
 * holds no state: the parent passes selectedId and gets the next one through onSelect, so the open
 * card changes only when the parent feeds the new id back. A card carries just the dates of its
 * days, and PatternDossier looks these up in archiveItems to get full records for its rows. A
 * press on such a row goes back to the parent through onOpenDay.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { plural } from '@/lib/plural';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewArchiveBrief, DayReviewArchiveItem } from '../records/dayReviewArchive';
import { IconLine } from '../reading/IconLine';
import { Prose } from '../reading/Prose';
import { ReadingSection, SectionHeading } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { Tag } from '../reading/Tag';
import { DayRow } from './DayRow';

const { champagne, green, red } = vmPremiumTheme.colors;

type PatternMemory = DayReviewArchiveBrief['pattern_memory'];
type PatternCard = PatternMemory['cards'][number];

/**
 * Two tone names mean green. Whatever else arrives, an unknown tone included, falls to the
 * champagne look in both helpers below.
 */
const isGreen = (tone: string) => tone === 'good' || tone === 'green';
const patternCardBorderColor = (tone: string) =>
  isGreen(tone) ? 'rgba(61,218,120,0.26)' : 'rgba(231,210,168,0.22)';
const patternCardHeaderColor = (tone: string) => (isGreen(tone) ? green : champagne);

interface ArchivePatternMemoryPanelProps {
  memory: PatternMemory;
  /** The id of the open card. */
  selectedId: string | null;
  archiveItems: DayReviewArchiveItem[];
  onSelect: (id: string | null) => void;
  onOpenDay: (ymd: string) => void;
}

/** What keeps recurring in the member's days. */
export function ArchivePatternMemoryPanel({
  memory,
  selectedId,
  archiveItems,
  onSelect,
  onOpenDay,
}: ArchivePatternMemoryPanelProps) {
  // The cap comes before the selection is looked at, so a selectedId that belongs to a fourth card
  // opens nothing.
  const cards = memory.cards.slice(0, 3);
  // A headline without cards still makes a section, and so do cards without a headline. A title
  // alone doesn't.
  if (!cards.length && !memory.headline) return null;
  return (
    <ReadingSection
      kicker={memory.title || 'что повторяется'}
      title="что обычно ломает и спасает"
      icon="chart-timeline-variant"
    >
      {!!memory.headline && <Prose>{memory.headline}</Prose>}
      {cards.map((card, index) => {
        // Selection goes by id while the React key is the index. Pressing the open card sends
        // null, which closes it; pressing another sends that card's id and so replaces the
        // previous choice in one step.
        const open = card.id === selectedId;
        return (
          <Pattern key={index} card={card} open={open} onPress={() => onSelect(open ? null : card.id)}>
            <PatternDossier card={card} archiveItems={archiveItems} onOpenDay={onOpenDay} />
          </Pattern>
        );
      })}
    </ReadingSection>
  );
}

interface PatternProps {
  card: PatternCard;
  open: boolean;
  onPress: () => void;
  /** Shown on the open card only. */
  children: ReactNode;
}

/**
 * The card's head is the button, and the effects below it lie outside the touch area. That leaves
 * the day rows in the open dossier free to take presses of their own.
 */
function Pattern({ card, open, onPress, children }: PatternProps) {
  const title = card.title || 'повтор дня';
  // A zero or missing count gives the bare word without a number. The same text is shown in the
  // head and read out in its label.
  const count = card.count ? `${card.count} ${plural(card.count, 'день', 'дня', 'дней')}` : 'повтор';
  // A closed card shows one effect of each kind, an open one two.
  const shown = open ? 2 : 1;
  const breaks = card.breaks.slice(0, shown);
  const helps = card.helps.slice(0, shown);
  // Counts what opening the card would add, not all that the record holds, hence the cap of 2 on
  // both sides. With five breaks and one help, a closed card has 2 + 1 - 1 - 1 = 1 hidden. On an
  // open card the result is 0, so the tag goes away. Change the 2 here together with the one in
  // shown.
  const hidden =
    Math.min(card.breaks.length, 2) + Math.min(card.helps.length, 2) - breaks.length - helps.length;
  return (
    <View style={[styles.card, { borderColor: patternCardBorderColor(card.tone) }, open && styles.open]}>
      <Tappable
        aria-label={`${open ? 'Скрыть повтор' : 'Открыть повтор'}: ${title}, ${count}`}
        aria-expanded={open}
        onPress={onPress}
        style={styles.head}
        pressedStyle={styles.pressed}
      >
        <View style={styles.titles}>
          <AppText variant="smallStrong" color={patternCardHeaderColor(card.tone)}>
            {count}
          </AppText>
          <AppText variant="subheading">{title}</AppText>
          {!!card.days.length && (
            <AppText variant="meta" tone="muted">
              {card.days.map((ymd) => shortDate(ymd) || '—').join(' · ')}
            </AppText>
          )}
        </View>
        <Icon name={open ? 'chevron-up' : 'file-search-outline'} tone={open ? 'accent' : 'muted'} />
      </Tappable>

      <View style={styles.body}>
        {breaks.map(({ title: what, body }, index) => (
          <Effect
            key={index}
            icon="alert-circle-outline"
            color={red}
            title={what || 'что ломает'}
            body={body}
          />
        ))}
        {helps.map(({ title: what, body }, index) => (
          <Effect
            key={index}
            icon="check-circle-outline"
            color={green}
            title={what || 'что помогает'}
            body={body}
          />
        ))}
        {hidden > 0 && <Tag text={`ещё ${hidden} наблюдения внутри досье`} />}
        {open && children}
      </View>
    </View>
  );
}

interface EffectProps {
  icon: IconName;
  color: string;
  title: string;
  body: string;
}

/**
 * One effect, harmful or helpful; the caller's icon and colour make the difference. An empty body
 * leaves just the title line.
 */
function Effect({ icon, color, title, body }: EffectProps) {
  return (
    <View style={styles.effect}>
      <View style={styles.effectTitle}>
        <Icon name={icon} size={18} color={color} />
        <AppText variant="smallStrong" color={color} style={styles.flexible}>
          {title}
        </AppText>
      </View>
      {!!body && <Prose>{body}</Prose>}
    </View>
  );
}

/**
 * Taken from the panel's props, so both signatures stay in step.
 */
type PatternDossierProps = Pick<ArchivePatternMemoryPanelProps, 'archiveItems' | 'onOpenDay'> & {
  card: PatternCard;
};

/** What to check next, and the days that the pattern was found in. */
function PatternDossier({ card, archiveItems, onOpenDay }: PatternDossierProps) {
  // An archive date is cut to its first ten characters, so '2024-05-03T08:00' matches
  // '2024-05-03'. The card's dates are compared as they are and must already have that short form.
  // At most four rows result, in the archive's order. With no match the tag falls back to the
  // card's own number of days: six dates outside the archive give 6, and the note below explains
  // the missing rows.
  const days = archiveItems.filter(({ ymd }) => card.days.includes(ymd.slice(0, 10))).slice(0, 4);
  return (
    <Appear style={styles.dossier}>
      {!!card.next_probe && (
        <IconLine icon="magnify-scan" tone="accent">
          {card.next_probe}
        </IconLine>
      )}
      <SectionHeading
        icon="file-search-outline"
        kicker="секретное досье"
        title="в каких днях это встречалось"
        aside={<Tag text={`${days.length || card.days.length} дней`} color={tones.accent} />}
      />
      {days.map((day, index) => (
        <PatternDay key={index} day={day} onOpen={() => onOpenDay(day.ymd)} />
      ))}
      {!days.length && (
        <AppText variant="small" tone="muted">
          Похожие дни уже найдены, но их карточки не попали в текущие 7 дней архива.
        </AppText>
      )}
    </Appear>
  );
}

/**
 * Only null becomes a dash; a real 0 stays '0'. The suffix goes with a number alone, so 82.6 with
 * ' г' gives '83 г' and null gives no stray unit.
 */
const fmt = (value: number | null, suffix = '') => (value === null ? '—' : `${Math.round(value)}${suffix}`);

/**
 * The row shows a short date but opens the day by its full ymd. Hunger, unlike the macros, turns 0
 * into a dash as well as an absent value. The sweet badge needs at least one example in the list.
 */
function PatternDay({ day, onOpen }: { day: DayReviewArchiveItem; onOpen: () => void }) {
  const date = shortDate(day.ymd);
  const title = day.day_type || 'раскрытый день';
  const { kcal, protein } = day.macros;
  return (
    <DayRow date={date} title={title} aria-label={`Открыть досье дня ${date}: ${title}`} onPress={onOpen}>
      <FigureLine>
        {`${fmt(kcal)} ккал · Б ${fmt(protein, ' г')} · голод ${day.answer_metrics.hunger_1_5 || '—'}/5`}
      </FigureLine>
      <View style={styles.badges}>
        {!!day.fast_carb_examples.length && <Tag text="есть сладкое" color={champagne} />}
        {day.training.completed && <Tag text="зал был" color={green} />}
      </View>
    </DayRow>
  );
}

/**
 * Clipping the card's overflow keeps the head's pressed background inside the rounded corners. The
 * body has no top padding because the head above already ends with its own. In the head, flex on
 * titles pushes the icon to the far edge and makes long titles wrap.
 */
const styles = StyleSheet.create({
  card: { overflow: 'hidden', borderWidth: 1, borderRadius: radius.row },
  open: { backgroundColor: 'rgba(231,210,168,0.055)' },
  head: {
    flexDirection: 'row',
    justifyContent: 'flex-start',
    alignItems: 'flex-start',
    gap: space.md,
    padding: space.lg,
  },
  pressed: { backgroundColor: surfaces.selected },
  titles: { flex: 1, gap: space.xs },
  body: { gap: space.md, paddingHorizontal: space.lg, paddingBottom: space.lg },
  effect: { gap: space.xxs },
  effectTitle: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  flexible: { flex: 1 },
  dossier: {
    gap: space.md,
    marginTop: space.xs,
    paddingTop: space.lg,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
});
