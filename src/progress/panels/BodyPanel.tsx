/*
 * Puts the selected week's measurements above charts of the whole cycle. Choosing another week
 * changes the tiles alone; the charts keep the full series, coloured by the change between their
 * ends.
 */
import { AppText } from '@/ui/AppText';
import { deltaText } from '../figureTexts';
import { metricSignal } from '../metricSignal';
import { seriesDelta } from '../overviewFigures';
import type { ProgressState } from '../progressState';
import { BodyMeasurementsPanel } from './BodyMeasurementsPanel';
import { MiniLineChart } from './MiniLineChart';

type BodyPanelProps = Pick<ProgressState, 'selectedWeek' | 'mode' | 'series' | 'strengthProgress'>;

/** The selected week's figures, and how the whole cycle has gone. */
export function BodyPanel({ selectedWeek, mode, series, strengthProgress }: BodyPanelProps) {
  // With fewer than two points this is null: the hint then reads "нет тренда" and the chart takes
  // the neutral colour.
  const weight = seriesDelta(series.weight_kg);
  const waist = seriesDelta(series.waist_cm);
  const bodyfat = seriesDelta(series.bodyfat_final);
  // The change comes ready-made and isn't derived from the points. The chart still needs two of
  // them, and is left out otherwise, unlike the three above it.
  const strength = strengthProgress && metricSignal('strength', mode, strengthProgress.deltaE1rm);
  // Hint and colour have different thresholds: a weight change of 0.2 kg is written "+0.2 кг", yet
  // stays neutral, being under the 0.35 dead band.
  return (
    <>
      <BodyMeasurementsPanel week={selectedWeek} mode={mode} />
      <AppText variant="small" tone="muted">
        Графики ниже — вся история текущего цикла.
      </AppText>
      <MiniLineChart
        title="Вес"
        unit=" кг"
        icon="scale-bathroom"
        points={series.weight_kg}
        color={metricSignal('weight', mode, weight).color}
        hint={`${deltaText(weight, ' кг')} · от старта`}
      />
      <MiniLineChart
        title="Талия"
        unit=" см"
        icon="tape-measure"
        points={series.waist_cm}
        color={metricSignal('waist', mode, waist).color}
        hint={`${deltaText(waist, ' см')} · от старта`}
      />
      <MiniLineChart
        title="% жира"
        unit="%"
        icon="percent"
        points={series.bodyfat_final}
        color={metricSignal('bodyfat', mode, bodyfat).color}
        hint={`${deltaText(bodyfat, '%')} · с первого замера`}
      />
      {strengthProgress && strength && strengthProgress.points.length > 1 && (
        <MiniLineChart
          title="Силовой прогресс"
          unit=" кг"
          icon="weight-lifter"
          points={strengthProgress.points}
          color={strength.color}
          hint={`${deltaText(strengthProgress.deltaE1rm, ' кг')} · ${strength.label}`}
        />
      )}
    </>
  );
}
