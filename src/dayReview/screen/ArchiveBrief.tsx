/*
 * Draws the conclusion from the archive: a headline, the profile of the user, the grounds behind a
 * fold and the experiment of the week behind another. The component keeps no state: the folds, the
 * picked cluster and the picked pattern come in through props, and taps go back out through
 * callbacks. `ArchiveBrief` decides which parts have anything to show and hands all its props on
 * to `Explanation`, while `WeeklyExperiment` gets the experiment and its own fold.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import { plural } from '@/lib/plural';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { radius, space } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { ArchivePatternMemoryPanel } from '../archive/ArchivePatternMemoryPanel';
import { ArchiveUserProfilePanel } from '../archive/ArchiveUserProfilePanel';
import { ClusterStrip } from '../archive/ClusterStrip';
import { ConditionComparisonList } from '../archive/ConditionComparisonList';
import { Gate } from '../reading/Gate';
import { IconLine } from '../reading/IconLine';
import { LabelledText } from '../reading/LabelledText';
import { Prose } from '../reading/Prose';
import { ReadingSection } from '../reading/ReadingSection';
import { softTone } from '../reading/softTones';
import { Tag } from '../reading/Tag';
import type { DayReviewArchiveBrief, DayReviewArchiveItem } from '../records/dayReviewArchive';
import { MarkedBox } from './MarkedBox';
import type { useGate } from './useGate';

type GateState = ReturnType<typeof useGate>;

export interface ArchiveBriefProps {
  brief: DayReviewArchiveBrief;
  archiveItems: DayReviewArchiveItem[];
  /**
   * The fold of the grounds. Its `open` counts for something only while there are grounds to show.
   */
  explanation: GateState;
  /** How the experiment of the week is checked. */
  protocol: GateState;
  /**
   * Both picks are passed on as `selectedId`. A new pick leaves through the callback and comes
   * back as a prop, so the owner has to store it for the selection to change.
   */
  activeClusterId: string | null;
  activePatternId: string | null;
  onPickCluster: (id: string | null) => void;
  onPickPattern: (id: string | null) => void;
  onOpenDay: (ymd: string) => void;
}

/** What the saved days say together. */
export function ArchiveBrief(props: ArchiveBriefProps) {
  const { brief, explanation, protocol, onOpenDay } = props;
  // `??` passes over null and undefined only: a weekly experiment with an empty title is still
  // taken before `next_move`.
  const experiment = brief.weekly_experiment ?? brief.next_move;
  // Only the length of this joined list is used. No signals, two clusters, no cards and one
  // comparison give 3, so the button appears; with 0 both the button and the explanation stay
  // away, even if the fold was left open. A depth note is not counted, so it does not bring up the
  // button by itself.
  const grounds = [
    brief.signals,
    brief.clusters,
    brief.pattern_memory.cards,
    brief.condition_comparisons,
  ].flat();
  return (
    <>
      <ReadingSection
        icon="shield-search"
        iconColor={vmPremiumTheme.colors.violet}
        kicker={brief.title || 'сводка по истории'}
        title={brief.headline}
      />
      <ArchiveUserProfilePanel profile={brief.user_profile} onOpenDay={onOpenDay} />
      {!!grounds.length && (
        <Gate
          open={explanation.open}
          icon="text-search"
          text={explanation.open ? 'Скрыть объяснение' : 'На каких данных основан вывод'}
          label={explanation.open ? 'Скрыть объяснение вывода' : 'Показать объяснение вывода'}
          onPress={explanation.toggle}
        />
      )}
      {!!grounds.length && explanation.open && <Explanation {...props} />}
      {experiment && <WeeklyExperiment experiment={experiment} protocol={protocol} />}
    </>
  );
}

/**
 * `picks` gathers the props that are not named here, the two folds among them; only the selections
 * and their callbacks are read from it.
 */
function Explanation({ brief, archiveItems, onOpenDay, ...picks }: ArchiveBriefProps) {
  const { depth_note: note } = brief;
  return (
    <Appear style={styles.explanation}>
      <ClusterStrip
        clusters={brief.clusters}
        selectedId={picks.activeClusterId}
        onSelect={picks.onPickCluster}
        {...{ archiveItems, onOpenDay }}
      />
      <ArchivePatternMemoryPanel
        memory={brief.pattern_memory}
        selectedId={picks.activePatternId}
        onSelect={picks.onPickPattern}
        {...{ archiveItems, onOpenDay }}
      />
      {note && <LabelledText label={note.title || 'на чём держится вывод'}>{note.body}</LabelledText>}
      <ConditionComparisonList items={brief.condition_comparisons} />
      {brief.signals.map(({ tone, title, body }, index) => (
        <View key={index} style={styles.signal}>
          <View style={styles.signalTitle}>
            <View style={[styles.dot, { backgroundColor: softTone(tone).color }]} />
            <AppText variant="bodyStrong" style={styles.flexible}>
              {title || 'наблюдение архива'}
            </AppText>
          </View>
          {!!body && <Prose>{body}</Prose>}
        </View>
      ))}
    </Appear>
  );
}

/**
 * The order here is the order on the screen. `as const` keeps each `field` a literal key, which
 * lets the compiler check `experiment[field]` and the comparison with 'evening_question' below.
 */
const CHECKS = [
  { field: 'hypothesis', label: 'что проверяем' },
  { field: 'trigger', label: 'когда' },
  { field: 'success_metric', label: 'успех' },
  { field: 'evening_question', label: 'вечером' },
] as const;

/**
 * Takes the same props as `MarkedBox`, so that either can serve as the frame of a check. The
 * spread comes after `style`: a style passed in would replace this one, not add to it.
 */
const Check = (props: ViewProps) => <View style={styles.check} {...props} />;

interface WeeklyExperimentProps {
  /**
   * The type of the weekly experiment without null. `next_move` is passed in its place, so it has
   * to fit this type as well.
   */
  experiment: NonNullable<DayReviewArchiveBrief['weekly_experiment']>;
  protocol: GateState;
}

function WeeklyExperiment({ experiment, protocol }: WeeklyExperimentProps) {
  // Fields that are empty or missing drop out here, before anything is counted. With three of the
  // four filled in, the closed button reads "Как проверить · 3 пункта"; with none, neither the
  // button nor the list is drawn.
  const checks = CHECKS.filter(({ field }) => experiment[field]);
  const count = `${checks.length} ${plural(checks.length, 'пункт', 'пункта', 'пунктов')}`;
  // The checklist stands outside the fold: its first three entries are seen while the way of
  // checking is still hidden, and a fourth is never drawn.
  return (
    <ReadingSection
      framed
      icon="target-account"
      kicker="эксперимент недели"
      title={experiment.title || 'следующий эксперимент'}
      note={experiment.basis_title && `основано на: ${experiment.basis_title}`}
    >
      {!!experiment.body && <Prose>{experiment.body}</Prose>}
      {!!checks.length && (
        <Gate
          open={protocol.open}
          icon="clipboard-pulse-outline"
          text={protocol.open ? 'Скрыть способ проверки' : `Как проверить · ${count}`}
          label={protocol.open ? 'Скрыть способ проверки' : 'Показать способ проверки'}
          onPress={protocol.toggle}
        />
      )}
      {!!checks.length && protocol.open && (
        <Appear style={styles.checks}>
          {checks.map(({ field, label }) => {
            // The question for the evening is set off in the accented box, the other checks get a
            // plain one. The name needs its capital letter, or JSX would take it for a built-in
            // element and not for this variable.
            const Frame = field === 'evening_question' ? MarkedBox : Check;
            return (
              <Frame key={field}>
                <Tag text={label} />
                <Prose>{experiment[field]}</Prose>
              </Frame>
            );
          })}
        </Appear>
      )}
      {!!experiment.checklist.length && (
        <View style={styles.checklist}>
          {experiment.checklist.slice(0, 3).map((entry, index) => (
            <IconLine key={index} icon="check">
              {entry}
            </IconLine>
          ))}
        </View>
      )}
    </ReadingSection>
  );
}

const styles = StyleSheet.create({
  explanation: { gap: space.lg },
  signal: { gap: space.xs },
  signalTitle: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  dot: { width: 8, height: 8, borderRadius: radius.pill },
  flexible: { flex: 1 },
  checks: { gap: space.lg },
  check: { gap: space.sm },
  checklist: { gap: space.sm },
});
