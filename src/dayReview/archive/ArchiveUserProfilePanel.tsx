/*
 * Draws the member's working portrait: a summary that is in sight at once and further layers that
 * a gate unfolds. The summary takes the title, archetype, days observed, headline, evidence and
 * leverage. countLayers decides whether there is a gate and what number it names, and Layers then
 * draws the same blocks under the same conditions, so the two have to change together. Dates
 * inside the layers lead to a day's dossier through onOpenDay, when the parent provides it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { plural } from '@/lib/plural';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, space, surfaces, withOpacity } from '@/ui/theme';
import { Tile, Tiles } from '@/ui/Tiles';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { highlightToneColor } from '../reading/readingTones';
import type { ArchiveUserProfile } from '../records/dayReviewArchive';
import { BulletList } from '../reading/BulletList';
import { Gate } from '../reading/Gate';
import { LabelledText } from '../reading/LabelledText';
import { Prose } from '../reading/Prose';
import { PartHeading, ReadingSection, SectionHeading } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { Tag } from '../reading/Tag';
import { DayRow } from './DayRow';

const { champagne, green, violet, steel } = vmPremiumTheme.colors;

/**
 * Two tone names are settled here as violet; the rest go to the shared highlight colours. Lenses
 * and counterexamples both take their colour from this.
 */
const layerColor = (tone: string) =>
  ['personal', 'violet'].includes(tone) ? violet : highlightToneColor(tone);

/**
 * Colours the tag with the days observed. A confidence that isn't listed gets steel from the
 * fallback at the lookup.
 */
const CONFIDENCE_COLORS = new Map<string, string>([
  ['strong', green],
  ['medium', champagne],
]);

interface ArchiveUserProfilePanelProps {
  profile: ArchiveUserProfile | null;
  /**
   * Without it the days are still listed, but can't be pressed.
   */
  onOpenDay?: (ymd: string) => void;
}

/** The member's portrait as the archive draws it. Most of it waits behind a gate. */
export function ArchiveUserProfilePanel({ profile, onOpenDay }: ArchiveUserProfilePanelProps) {
  // The hook stands before the early return because React needs the same hooks on each render,
  // also when profile goes from null to loaded. The portrait starts closed.
  const [open, setOpen] = useState(false);
  // Either a headline or an archetype is needed. Evidence or layers without them show nothing.
  if (!profile?.headline && !profile?.archetype) return null;

  // Zero removes the gate and also keeps Layers from rendering, even if open is still true from an
  // earlier profile.
  const layerCount = countLayers(profile);
  return (
    <ReadingSection
      kicker={profile.title || 'рабочий портрет'}
      title={profile.archetype || 'режим ещё проявляется'}
      icon="account-search-outline"
      aside={
        <Tag
          loud
          text={`${profile.days_observed ?? 0} дн.`}
          color={CONFIDENCE_COLORS.get(profile.confidence) ?? steel}
        />
      }
    >
      {!!profile.headline && <Prose>{profile.headline}</Prose>}
      {!!profile.evidence.length && (
        <Tiles>
          {profile.evidence.slice(0, 4).map(({ label, value, hint }, index) => (
            <Tile key={index}>
              <AppText variant="eyebrow" tone="muted">
                {label || 'наблюдение'}
              </AppText>
              <AppText variant="bodyStrong">{value || '-'}</AppText>
              {!!hint && (
                <AppText variant="small" tone="muted">
                  {hint}
                </AppText>
              )}
            </Tile>
          ))}
        </Tiles>
      )}
      <LabelledText label="что помогает">{profile.leverage}</LabelledText>
      {layerCount > 0 && (
        <Gate
          loud
          open={open}
          icon="account-details-outline"
          text={
            open
              ? 'Скрыть полный портрет'
              : `Полный портрет · ${layerCount} ${plural(layerCount, 'слой', 'слоя', 'слоёв')}`
          }
          label={open ? 'Скрыть полный рабочий портрет' : 'Открыть полный рабочий портрет'}
          onPress={() => setOpen(!open)}
        />
      )}
      {open && layerCount > 0 && <Layers profile={profile} onOpenDay={onOpenDay} />}
    </ReadingSection>
  );
}

/**
 * Each entry stands for one block of Layers, and filter(Boolean) drops zeros and empty texts, so
 * blocks are counted rather than the items in them. Strengths and risks share an entry because
 * they share a block. Three lenses, no counterexamples, a challenge with two checks, some
 * strengths, no communication and a privacy line give 3, 0, 2, a length, empty and a text: 4
 * layers. A new block in Layers needs its entry here.
 */
const countLayers = (profile: ArchiveUserProfile) =>
  [
    profile.condition_lenses.length,
    profile.counterexamples.length,
    profile.challenge.body || profile.challenge.checks.length,
    profile.strengths.length || profile.risks.length,
    profile.communication,
    profile.privacy_line,
  ].filter(Boolean).length;

/**
 * Each block checks its own data, so a heading never stands over an empty list. Lists are cut to
 * three lenses, two counterexamples and three checks, while the gate's number is unaffected by
 * these cuts. A counterexample gets an onPress only with both a date and a handler; without one
 * DayRow draws a plain row, with no chevron.
 */
function Layers({ profile, onOpenDay }: { profile: ArchiveUserProfile; onOpenDay?: (ymd: string) => void }) {
  const { challenge, strengths, risks } = profile;
  return (
    <Appear style={styles.layers}>
      {!!profile.condition_lenses.length && (
        <View style={styles.list}>
          <SectionHeading icon="account-filter-outline" kicker="когда тебя надо читать иначе" />
          {profile.condition_lenses.slice(0, 3).map((lens, index) => (
            <Lens key={index} lens={lens} onOpenDay={onOpenDay} />
          ))}
        </View>
      )}

      {!!profile.counterexamples.length && (
        <View style={styles.list}>
          <SectionHeading icon="source-branch-check" kicker="что не идеально вписывается" />
          {profile.counterexamples.slice(0, 2).map(({ ymd, tone, title, body }, index) => (
            <DayRow
              loud
              key={index}
              date={shortDate(ymd) || '—'}
              color={layerColor(tone)}
              title={title || 'день-исключение'}
              onPress={ymd && onOpenDay ? () => onOpenDay(ymd) : undefined}
            >
              {!!body && <Prose>{body}</Prose>}
            </DayRow>
          ))}
        </View>
      )}

      {(!!challenge.body || !!challenge.checks.length) && (
        <View style={styles.list}>
          <SectionHeading
            icon="flask-outline"
            iconColor={violet}
            kicker={challenge.title || 'проверка портрета'}
          />
          {!!challenge.body && <Prose>{challenge.body}</Prose>}
          <BulletList items={challenge.checks.slice(0, 3)} color={violet} />
        </View>
      )}

      {(!!strengths.length || !!risks.length) && (
        <View style={styles.columns}>
          <Column title="держит" items={strengths} color={green} />
          <Column title="рискует" items={risks} color={champagne} />
        </View>
      )}
      {!!profile.communication && <Prose>{profile.communication}</Prose>}
      {!!profile.privacy_line && (
        <AppText variant="meta" tone="muted">
          {profile.privacy_line}
        </AppText>
      )}
    </Appear>
  );
}

interface LensProps {
  lens: ArchiveUserProfile['condition_lenses'][number];
  onOpenDay?: (ymd: string) => void;
}

/** A condition under which the member is another. */
function Lens({ lens, onOpenDay }: LensProps) {
  const color = layerColor(lens.tone);
  // The shift is preferred and the read is its substitute, so the two are never shown together.
  // With neither, the paragraph is left out.
  const text = lens.shift || lens.read;
  return (
    <View style={[styles.lens, { borderColor: withOpacity(color, 0.3) }]}>
      <View style={styles.trigger}>
        <AppText variant="eyebrow" color={color} style={styles.flexible}>
          {lens.trigger || lens.title || 'условие дня'}
        </AppText>
        {!!lens.count && (
          <AppText variant="eyebrow" tone="muted">
            {lens.count} дн.
          </AppText>
        )}
      </View>
      {!!text && <Prose>{text}</Prose>}
      {!!lens.watch && (
        <AppText variant="small" tone="muted">
          проверка: {lens.watch}
        </AppText>
      )}
      {!!lens.days.length && (
        <View style={styles.days}>
          {lens.days.slice(0, 3).map((ymd, index) => (
            <Tappable
              key={index}
              aria-label={`Открыть досье дня ${shortDate(ymd)}`}
              disabled={!onOpenDay}
              onPress={() => onOpenDay?.(ymd)}
            >
              <View style={styles.day}>
                <AppText variant="smallStrong" tone="accent">
                  {shortDate(ymd)}
                </AppText>
              </View>
            </Tappable>
          ))}
        </View>
      )}
    </View>
  );
}

/**
 * Returns null for an empty list, and the other column then grows over the full width. At most two
 * items are shown.
 */
function Column({ title, items, color }: { title: string; items: string[]; color: string }) {
  if (!items.length) return null;
  return (
    <View style={styles.column}>
      <PartHeading color={color}>{title}</PartHeading>
      <BulletList items={items.slice(0, 2)} color={color} />
    </View>
  );
}

/**
 * The columns wrap by width: each asks for 240, so they stand side by side only where 480 plus the
 * gap fits, and otherwise one goes under the other and grows to the full line. In the trigger row,
 * flex on the text keeps the day count at the right edge while a long condition wraps.
 */
const styles = StyleSheet.create({
  layers: { gap: space.xl },
  list: { gap: space.md },
  lens: { gap: space.sm, padding: space.md, borderWidth: 1, borderRadius: radius.row },
  trigger: { flexDirection: 'row', gap: space.md },
  flexible: { flex: 1 },
  // The chips are lower than what a thumb needs, and their room counts as the card's own padding.
  days: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm, marginBottom: -space.xs },
  day: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  // Side by side only where a line of each holds a few words.
  columns: { flexDirection: 'row', flexWrap: 'wrap', gap: space.lg },
  column: { flexGrow: 1, flexBasis: 240, gap: space.sm },
});
