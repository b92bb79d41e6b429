/*
 * Turns a metric's change into a colour and a short label. A dead band per metric settles small
 * changes first; what is left is judged by its direction and, for weight alone, by the plan's mode
 * too.
 */
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { ProgressMode } from './planGoal';

const { steel, green, red, amber, blue } = vmPremiumTheme.colors;

export type Metric = 'weight' | 'waist' | 'bodyfat' | 'strength';

/** Whether a chart leads where the plan wants to go. */
interface MetricSignal {
  color: string;
  label: string;
}

const STEADY_WEIGHT_KG = 0.8;

/** Smaller changes are no trend. */
const DEAD_BAND: Record<Metric, number> = { weight: 0.35, waist: 0.3, bodyfat: 0.2, strength: 0.35 };

/** Takes the change between the ends of the whole series. */
export function metricSignal(metric: Metric, mode: ProgressMode, delta: number | null): MetricSignal {
  if (delta === null || Math.abs(delta) < DEAD_BAND[metric]) return { color: steel, label: 'ровно' };
  const [color, label] = verdictOf(metric, mode, delta);
  return { color, label };
}

function verdictOf(metric: Metric, mode: ProgressMode, delta: number): [color: string, label: string] {
  const grows = delta > 0;
  if (metric === 'strength') return grows ? [green, 'рост'] : [red, 'просадка'];
  // Waist and body fat end here: growth counts against them in whatever mode.
  if (metric !== 'weight') return grows ? [red, 'контроль'] : [green, 'лучше'];
  switch (mode) {
    case 'gain':
      return grows ? [green, 'набор'] : [amber, 'проверь питание'];
    case 'cut':
      return grows ? [red, 'растёт'] : [green, 'снижение'];
    case 'recomp':
      return [blue, grows ? 'мышцы/вода' : 'легче'];
    case 'maintain':
      // Changes under 0.35 kg were settled by the dead band, so 0.5 kg in either direction reads
      // as stable and 1.0 kg as worth watching.
      return Math.abs(delta) > STEADY_WEIGHT_KG ? [amber, 'следим'] : [green, 'стабильно'];
  }
}
