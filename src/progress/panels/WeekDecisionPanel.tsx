/*
 * Lays out one described week: the verdict, the daily targets before and after, what was kept, the
 * week's focus and details that unfold. The panel holds no state of its own: the parent keeps
 * which side is open, and a press asks it for a change. The sentences come with the decision,
 * while target figures and detail lines are worked out during rendering by strategyTargetText and
 * weekDetailLines. A decision with neither a dossier nor an explanation gets no detail tabs,
 * whatever mode the parent holds.
 */
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Segmented } from '@/ui/Segmented';
import { space, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DetailMode } from '../progressState';
import { Pill, Pills } from './Pill';
import { strategyTargetText, type WeekDecision, weekDetailLines } from './weekDecision';

/**
 * Rows appear in this order, and one key reads the same nutrient from the old and the new targets.
 */
const TARGETS: [key: keyof Macros, name: string][] = [
  ['kcal', 'Калории'],
  ['protein', 'Белки'],
  ['fat', 'Жиры'],
  ['carbs', 'Углеводы'],
];

/**
 * The values go unchanged to setDetailMode and weekDetailLines, so they have to be DetailMode
 * values.
 */
const DETAIL_TABS: { value: DetailMode; label: string }[] = [
  { value: 'nutrition', label: 'Еда подробно' },
  { value: 'training', label: 'Тренировки подробно' },
];

interface WeekDecisionPanelProps {
  decision: WeekDecision;
  /**
   * Null while both sides are folded.
   */
  detailMode: DetailMode | null;
  /**
   * Receives null when the open side is pressed again, and otherwise the side that was pressed,
   * which replaces the open one.
   */
  setDetailMode: (mode: DetailMode | null) => void;
}

/** What the service decided for a week, what that changed, and why. */
export function WeekDecisionPanel({ decision, detailMode, setDetailMode }: WeekDecisionPanelProps) {
  // Null when no decision was applied. An empty list of kept things joins to an empty string, and
  // without a dossier `kept` is undefined; the `!!` further down hides both and keeps a bare
  // string from landing outside a text element.
  const { appliedDossier: dossier, appliesFrom } = decision;
  const kept = dossier?.kept_unchanged.join(', ').toLowerCase();
  // Where the service says nothing of its own, one sentence has to serve as both.
  const reason = decision.reason !== decision.summary && (
    <AppText variant="small" tone="muted">
      {decision.reason}
    </AppText>
  );
  const focus = dossier?.weekly_experiment.action;
  return (
    <>
      <Card variant="hero" contentStyle={styles.verdict}>
        <View style={styles.line}>
          <AppText variant="small" tone="accentSoft" style={styles.grow}>
            {`Итоги за ${decision.period}${appliesFrom ? ` · в плане с ${appliesFrom}` : ''}`}
          </AppText>
          <Icon name="chart-line" tone="accent" />
        </View>
        <AppText variant="heading" role="heading" aria-level={2} numberOfLines={2}>
          {decision.title}
        </AppText>
        <AppText variant="small" tone="soft" numberOfLines={4}>
          {decision.summary}
        </AppText>
        {dossier && (
          <Pills>
            <Pill icon="check" text="Применено к плану" color={tones.success} />
            {!!dossier.confidence.label && <Pill text={dossier.confidence.label} />}
          </Pills>
        )}
      </Card>

      {decision.hasTargets ? (
        <Card title="КБЖУ в день">
          <View style={styles.targets}>
            {TARGETS.map(([key, name]) => (
              <Target
                key={key}
                name={name}
                before={strategyTargetText(decision.targetsBefore, key)}
                after={strategyTargetText(decision.targetsAfter, key)}
              />
            ))}
          </View>
          {reason}
        </Card>
      ) : (
        reason
      )}

      {!!kept && (
        <AppText variant="small" tone="soft" numberOfLines={3}>
          {`Сохранено: ${kept}.`}
        </AppText>
      )}
      {!!focus && (
        <AppText variant="small" tone="soft" numberOfLines={3}>
          {`Фокус недели: ${focus}`}
        </AppText>
      )}

      {(dossier ?? decision.progressExplanation) && (
        <>
          <Segmented
            label="Подробности решения"
            options={DETAIL_TABS}
            selected={detailMode}
            onPress={(mode) => setDetailMode(mode === detailMode ? null : mode)}
          />
          {detailMode && <Details lines={weekDetailLines(decision, detailMode)} mode={detailMode} />}
        </>
      )}
    </>
  );
}

/**
 * `accessible` makes the row one element for a screen reader, so a name is read together with its
 * figures. With large text the name moves above the figures, and the fixed column width is dropped
 * to leave them room.
 */
function Target({ name, before, after }: { name: string; before: string; after: string }) {
  const largeText = useLargeText();
  return (
    <View accessible style={[styles.target, largeText && styles.stacked]}>
      <AppText variant="small" tone="soft" style={!largeText && styles.grow}>
        {name}
      </AppText>
      <View style={styles.line}>
        <AppText variant="small" tone="muted" style={[styles.figure, !largeText && styles.column]}>
          {before}
        </AppText>
        <AppText variant="small" tone="muted">
          →
        </AppText>
        <AppText variant="smallStrong" style={[styles.figure, !largeText && styles.column]}>
          {after}
        </AppText>
      </View>
    </View>
  );
}

function Details({ lines, mode }: { lines: string[]; mode: DetailMode }) {
  // One look carries a tone and the other a colour, so the whole object is spread into Icon. `as
  // const` keeps the icon names literal instead of widening them to string.
  const look =
    mode === 'nutrition'
      ? ({ name: 'silverware-fork-knife', tone: 'success' } as const)
      : ({ name: 'dumbbell', color: vmPremiumTheme.colors.blue } as const);
  // Reachable although the tabs are shown: a dossier whose training summary and reason are both
  // empty has no lines for that side.
  if (lines.length === 0) {
    return (
      <AppText variant="small" tone="muted">
        Подробностей пока нет.
      </AppText>
    );
  }
  // The index is the key because two lines may have the same text, and equal keys would clash. The
  // rows keep no state, so nothing is lost when lines shift.
  return (
    <View style={styles.details}>
      {lines.map((line, at) => (
        <View key={at} style={styles.detail}>
          <Icon size={18} {...look} />
          <AppText variant="small" tone="soft" style={styles.grow}>
            {line}
          </AppText>
        </View>
      ))}
    </View>
  );
}

/**
 * `column` and `figure` work together: a minimum width, right alignment and digits of equal width
 * keep the figures of all rows under one another. `stacked` has to follow `target` in the style
 * array, since it overrides its direction, alignment and gap.
 */
const styles = StyleSheet.create({
  verdict: { gap: space.sm },
  line: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  grow: { flex: 1 },
  targets: { gap: space.sm },
  target: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  stacked: { flexDirection: 'column', alignItems: 'flex-start', gap: 0 },
  figure: { fontVariant: ['tabular-nums'] },
  column: { minWidth: 76, textAlign: 'right' },
  details: { gap: space.md },
  detail: { flexDirection: 'row', alignItems: 'flex-start', gap: space.md },
});
