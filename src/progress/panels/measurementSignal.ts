/*
 * Turns the change of one body measurement into a colour, an arrow and a word. The arrow follows
 * the direction alone, while colour and word also depend on the field and, for weight, on the
 * plan's mode.
 */
import type { IconName } from '@/ui/Icon';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { ProgressMode } from '../progressState';
import type { BodyField } from '../records/bodyFields';

const { steel, green, amber } = vmPremiumTheme.colors;

const SMALLEST_CHANGE = 0.1;

interface MeasurementSignal {
  color: string;
  icon: IconName;
  label: string;
}

/** Whether a week's change leads where the plan wants to go. */
export function measurementSignal(
  field: BodyField,
  mode: ProgressMode,
  change: number | null,
): MeasurementSignal {
  // Zero ends here too, so further down "not above zero" means a loss. A change of exactly 0.1
  // already counts.
  if (change === null || Math.abs(change) < SMALLEST_CHANGE)
    return { color: steel, icon: 'minus', label: 'без изменений' };

  const grows = change > 0;
  const [color, label] = verdictOf(field, mode, grows);
  return { color, icon: grows ? 'arrow-top-right' : 'arrow-bottom-right', label };
}

function verdictOf(field: BodyField, mode: ProgressMode, grows: boolean): [color: string, label: string] {
  // Judged alike in every mode, even when weight is to be gained.
  if (field === 'waist_cm') return grows ? [amber, 'следим'] : [green, 'хорошо'];
  if (field === 'weight_kg' && mode === 'cut') return grows ? [amber, 'следим'] : [green, 'снижается'];
  if (field === 'weight_kg' && mode === 'gain') return grows ? [green, 'набор'] : [amber, 'следим'];
  if (field === 'biceps_cm' || field === 'chest_cm') return grows ? [green, 'рост'] : [steel, 'меньше'];
  // Weight gets here in modes other than cut and gain: +0.5 in "maintain" is a neutral "больше".
  return grows ? [steel, 'больше'] : [green, 'меньше'];
}
