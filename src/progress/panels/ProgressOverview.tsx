/*
 * Lays out the week's period, the decision, the figures for food, training, body and strength, the
 * body response and a link to the week's facts. It holds no state and works only with ready props,
 * apart from turning calories into text. Nearly every part calls `open` from `useProgressPanels`
 * with the name of a panel; strength alone calls back to its owner. `WeeklyReportButton` stands
 * apart because the screen's footer renders it, but it opens its panel in the same way.
 */
import { StyleSheet, View } from 'react-native';
import { roundTo } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Button, type ButtonVariant } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { IconRing } from '@/ui/IconRing';
import { useProgressPanels } from '@/ui/ProgressWorkspace';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import { Pressed, TileButton, Tiles } from '@/ui/Tiles';
import type { SeriesPoint } from '../records/bodySeries';
import type { KnownMacros } from '../records/weeklyHistory';
import { FigureTile } from './FigureTile';

interface ProgressOverviewProps {
  /** The week that everything here is about. */
  period: string;
  title: string;
  /**
   * When empty, its line is left out of the decision card altogether.
   */
  summary: string;
  /** The day from which the decision holds. */
  appliedFrom: string | null;
  /**
   * Null here or in `after`, or a missing `kcal` inside, shows as a dash.
   */
  before: KnownMacros | null;
  after: KnownMacros | null;
  training: string;
  weight: string;
  waist: string;
  weightDelta: string;
  waistDelta: string;
  /**
   * Without these the weight tile has no sparkline at all. An empty array gives the request for
   * another measurement instead.
   */
  weightPoints?: SeriesPoint[];
  waistPoints?: SeriesPoint[];
  strengthValue: string;
  /**
   * Goes into the tile's `hint`, despite the name of the next prop.
   */
  strengthDetail: string;
  /**
   * Drawn as an accented line under the detail, as the tile's child.
   */
  strengthHint: string;
  /**
   * The one tile that opens no panel here; what the press leads to is the owner's choice.
   */
  onStrength: () => void;
  responseTitle: string;
  /** With its sign; empty while there is nothing to judge by. */
  responsePercent: string;
}

/** The tab at a glance. Each part opens the panel of its workspace that tells more. */
export function ProgressOverview(props: ProgressOverviewProps) {
  // The names given to `open` must match the `name` of a `ProgressPanel` in the same workspace.
  // `ProgressPanels` declares "history", "decision", "body", "response" and "week". "decision" is
  // opened from three places: the hero card and the tiles for food and training.
  const { open } = useProgressPanels();
  // Both are made into text first, because `after` is shown twice: as the tile's value and at the
  // end of its hint. With 2100 before and nothing after, the value reads "— ккал" and the hint
  // "2100 → —".
  const before = kcalText(props.before);
  const after = kcalText(props.after);
  return (
    <View style={styles.overview}>
      <Tappable onPress={() => open('history')} style={styles.period}>
        <AppText variant="smallStrong" tone="soft">
          {props.period}
        </AppText>
        <Icon name="chevron-down" size={18} tone="accent" />
      </Tappable>

      <Pressed onPress={() => open('decision')}>
        <Card variant="hero" contentStyle={styles.decision}>
          <AppText variant="eyebrow" tone="accentSoft">
            {props.appliedFrom ? `ПРИМЕНЕНО С ${props.appliedFrom}` : 'ВЫВОД СИСТЕМЫ'}
          </AppText>
          <AppText variant="heading">{props.title}</AppText>
          {!!props.summary && (
            <AppText variant="small" tone="soft" numberOfLines={2}>
              {props.summary}
            </AppText>
          )}
          <AppText variant="smallStrong" tone="accent">
            Почему такое решение →
          </AppText>
        </Card>
      </Pressed>

      <Tiles>
        <FigureTile
          label="Питание"
          value={`${after} ккал`}
          hint={`${before} → ${after}`}
          onPress={() => open('decision')}
        />
        <FigureTile
          label="Тренировки"
          value="Нагрузка"
          hint={props.training}
          onPress={() => open('decision')}
        />
      </Tiles>

      <AppText variant="subheading" role="heading" aria-level={2}>
        Изменения тела
      </AppText>
      <Tiles>
        <FigureTile
          label="Вес"
          value={props.weight}
          hint={props.weightDelta}
          points={props.weightPoints}
          onPress={() => open('body')}
        />
        <FigureTile
          label="Талия"
          value={props.waist}
          hint={props.waistDelta}
          points={props.waistPoints}
          onPress={() => open('body')}
        />
      </Tiles>

      <Tiles>
        <FigureTile
          label="Силовой прогресс"
          value={props.strengthValue}
          hint={props.strengthDetail}
          onPress={props.onStrength}
        >
          <AppText variant="smallStrong" tone="accent">
            {props.strengthHint}
          </AppText>
        </FigureTile>
      </Tiles>

      <Tiles>
        <TileButton onPress={() => open('response')} style={styles.response}>
          <IconRing name="human-male-height" />
          <View style={styles.grow}>
            <AppText variant="bodyStrong">{`Отклик тела ${props.responsePercent}`}</AppText>
            <AppText variant="small" tone="muted" numberOfLines={2}>
              {props.responseTitle}
            </AppText>
          </View>
          <Icon name="chevron-right" tone="muted" />
        </TileButton>
      </Tiles>

      <Button variant="quiet" label="Питание, самочувствие и факты недели →" onPress={() => open('week')} />
    </View>
  );
}

/** For the screen's footer, where it is always in reach. */
export function WeeklyReportButton({ badge, variant }: { badge: string; variant?: ButtonVariant }) {
  // Has to be rendered inside the same workspace as the panels. The "report" panel is not among
  // those of `ProgressPanels`; it comes in as the children of `ProgressPage`.
  const { open } = useProgressPanels();
  return <Button variant={variant} label={`Фото и замеры · ${badge}`} onPress={() => open('report')} />;
}

const kcalText = (targets: KnownMacros | null) => {
  // Missing targets and missing calories both end up as null. The check is against null and not
  // for truth, so that a real 0 prints as "0" and not as a dash.
  const kcal = targets?.kcal ?? null;
  return kcal === null ? '—' : String(roundTo(kcal, 0));
};

/**
 * The negative vertical margins of `period` take `space.sm` back on both sides, so the row sits
 * closer to its neighbours than the common gap of `space.md` would put it.
 */
const styles = StyleSheet.create({
  overview: { gap: space.md },
  period: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-start',
    alignSelf: 'flex-start',
    gap: space.xs,
    marginVertical: -space.sm,
  },
  decision: { gap: space.sm },
  grow: { flex: 1 },
  response: { flexDirection: 'row', alignItems: 'center', gap: space.md },
});
