/*
 * Shows kinds of days as a wrapping set of chips, with a folder below for the chosen one. The
 * choice lives in the parent: a chip reports an id or null through onSelect, and selectedId comes
 * back to mark the chip and pick the folder. ClusterFolder matches the cluster's dates with the
 * archive's records and lists the days found, whose presses go out through onOpenDay.
 */
import { StyleSheet, View } from 'react-native';
import { plural } from '@/lib/plural';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, selectedLook, space, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { fmt } from '../labels/fmt';
import type { DayReviewArchiveBrief, DayReviewArchiveItem } from '../records/dayReviewArchive';
import { Prose } from '../reading/Prose';
import { SectionHeading } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { softTone } from '../reading/softTones';
import { Tag } from '../reading/Tag';
import { DayRow } from './DayRow';

type Cluster = DayReviewArchiveBrief['clusters'][number];

interface ClusterStripProps {
  clusters: Cluster[];
  /** The id of the open cluster. */
  selectedId: string | null;
  archiveItems: DayReviewArchiveItem[];
  onSelect: (id: string | null) => void;
  onOpenDay: (ymd: string) => void;
}

/** Kinds of days that come again. The chosen one unfolds its days. */
export function ClusterStrip({ clusters, selectedId, archiveItems, onSelect, onOpenDay }: ClusterStripProps) {
  const shown = clusters.slice(0, 6);
  // Searched among the six shown, not in the whole list, so a folder can't appear without its
  // chip. The folder is keyed by this id: switching clusters mounts a new one instead of updating
  // the old, and Appear starts afresh.
  const open = shown.find(({ id }) => id === selectedId);
  if (!shown.length) return null;
  return (
    <View style={styles.strip}>
      <View style={styles.chips}>
        {shown.map((cluster, index) => (
          <ClusterChip
            key={index}
            cluster={cluster}
            open={cluster.id === selectedId}
            onPress={() => onSelect(cluster.id === selectedId ? null : cluster.id)}
          />
        ))}
      </View>
      {open && (
        <ClusterFolder key={open.id} cluster={open} archiveItems={archiveItems} onOpenDay={onOpenDay} />
      )}
    </View>
  );
}

const titleOf = (cluster: Cluster) => cluster.title || 'тип дня';
/**
 * Empty for a zero or missing count, which callers rely on to leave the number out.
 */
const daysOf = ({ count }: Cluster) => (count ? `${count} ${plural(count, 'день', 'дня', 'дней')}` : '');

/**
 * In the style list later entries win: with large text, whole replaces the chip's 40% basis, and
 * selectedLook comes last so that it can override the tone's border.
 */
function ClusterChip({ cluster, open, onPress }: { cluster: Cluster; open: boolean; onPress: () => void }) {
  const largeText = useLargeText();
  const { color, border } = softTone(cluster.tone);
  // Dropping empty parts avoids a trailing comma: a cluster without a count is read out by its
  // title alone.
  const spoken = [titleOf(cluster), daysOf(cluster)].filter(Boolean).join(', ');
  return (
    <Tappable
      aria-label={`${open ? 'Скрыть похожие дни' : 'Открыть похожие дни'}: ${spoken}`}
      aria-expanded={open}
      onPress={onPress}
      style={[styles.chip, { borderColor: border }, largeText && styles.whole, open && selectedLook]}
    >
      <View style={styles.mark}>
        <View style={[styles.dot, { backgroundColor: color }]} />
        <AppText variant="eyebrow" tone="muted" style={styles.days}>
          {daysOf(cluster)}
        </AppText>
        <Icon name={open ? 'chevron-up' : 'folder-outline'} size={18} tone={open ? 'accent' : 'muted'} />
      </View>
      <AppText variant="smallStrong" numberOfLines={2}>
        {titleOf(cluster)}
      </AppText>
    </Tappable>
  );
}

type ClusterFolderProps = Pick<ClusterStripProps, 'archiveItems' | 'onOpenDay'> & { cluster: Cluster };

function ClusterFolder({ cluster, archiveItems, onOpenDay }: ClusterFolderProps) {
  const { border, title } = softTone(cluster.tone);
  // Archive dates are cut to ten characters before the comparison, so the cluster's own dates must
  // have the YYYY-MM-DD form. The first four matches are kept in the archive's order. No match
  // isn't an error: the folder stays open with its reason and a note in place of rows.
  const days = archiveItems.filter(({ ymd }) => cluster.days.includes(ymd.slice(0, 10))).slice(0, 4);
  return (
    <Appear style={[styles.folder, { borderColor: border }]}>
      <SectionHeading
        icon="folder-outline"
        iconColor={title}
        kicker="похожие дни"
        kickerColor={title}
        title={titleOf(cluster)}
        aside={!!cluster.count && <Tag loud text={daysOf(cluster)} color={tones.accent} />}
      />
      {!!cluster.why && <Prose>{cluster.why}</Prose>}
      {days.map((day, index) => (
        <ClusterDay key={index} day={day} onOpen={() => onOpenDay(day.ymd)} />
      ))}
      {!days.length && (
        <AppText variant="small" tone="muted">
          Похожие дни уже найдены, но их карточки не попали в текущий архив.
        </AppText>
      )}
    </Appear>
  );
}

/**
 * The short date is for show and speech; opening uses the record's full ymd.
 */
function ClusterDay({ day, onOpen }: { day: DayReviewArchiveItem; onOpen: () => void }) {
  const date = shortDate(day.ymd);
  const title = day.day_type || 'раскрытый день';
  return (
    <DayRow date={date} title={title} aria-label={`Открыть досье дня ${date}: ${title}`} onPress={onOpen}>
      <FigureLine>{`${fmt(day.macros.kcal)} ккал · Б ${fmt(day.macros.protein, ' г')}`}</FigureLine>
    </DayRow>
  );
}

/**
 * A basis of 40% lets two chips share a line but not three, as 3 × 40% exceeds the width. Growth
 * fills the rest, so an odd last chip takes a whole line.
 */
const styles = StyleSheet.create({
  strip: { gap: space.md },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  chip: {
    flexGrow: 1,
    flexBasis: '40%',
    justifyContent: 'flex-start',
    gap: space.xs,
    padding: space.md,
    borderWidth: 1,
    borderRadius: radius.row,
  },
  whole: { flexBasis: '100%' },
  mark: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  dot: { width: 8, height: 8, borderRadius: radius.pill },
  days: { flex: 1 },
  folder: { gap: space.md, padding: space.lg, borderWidth: 1, borderRadius: radius.panel },
});
