/*
 * Lays out a week's body figures as tiles, or nothing when there is no week. One signal per tile,
 * made from the field, the plan's mode and the change, gives the colour for both icons and the
 * change, so these agree.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { space } from '@/ui/theme';
import { Tile, Tiles } from '@/ui/Tiles';
import type { ProgressMode } from '../progressState';
import type { BodyField } from '../records/bodyFields';
import type { WeeklyHistoryWeek } from '../records/weeklyHistory';
import { measurementSignal } from './measurementSignal';
import { fmtNum } from '../figureTexts';

/**
 * The order of the tiles. `field` looks up both the figure and its change, so it has to be a key
 * of both records.
 */
const MEASUREMENTS: { field: BodyField; title: string; unit: string; icon: IconName }[] = [
  { field: 'waist_cm', title: 'Талия', unit: 'см', icon: 'tape-measure' },
  { field: 'biceps_cm', title: 'Бицепс', unit: 'см', icon: 'arm-flex' },
  { field: 'chest_cm', title: 'Грудь', unit: 'см', icon: 'human-male-height' },
  { field: 'neck_cm', title: 'Шея', unit: 'см', icon: 'account' },
  { field: 'hip_cm', title: 'Бёдра', unit: 'см', icon: 'human' },
  { field: 'weight_kg', title: 'Вес', unit: 'кг', icon: 'scale-bathroom' },
];

interface BodyMeasurementsPanelProps {
  week: WeeklyHistoryWeek | null;
  mode: ProgressMode;
}

/** A week's figures, each with its change since the report before. */
export function BodyMeasurementsPanel({ week, mode }: BodyMeasurementsPanelProps) {
  if (!week) return null;
  // The overview prefers the change since the plan's start, so its number may differ from the one
  // here for the same week.
  const { current, deltas } = week.measurements;
  return (
    <Tiles>
      {MEASUREMENTS.map(({ field, title, unit, icon }) => {
        const value = current[field];
        // Changes keep a decimal even where the figure has none: a waist of 90.4 after 90.0 reads
        // "90 см" with "+0.4 см". A 0 is a real comparison and is written "0.0", while null says
        // there is nothing to compare.
        const change = deltas[field];
        // Called before null is sorted out, so the signal has to cope with a missing change.
        const signal = measurementSignal(field, mode, change);
        return (
          <Tile key={field} accessible>
            <View style={styles.line}>
              <Icon name={icon} size={16} color={signal.color} />
              <AppText variant="small" tone="muted">
                {title}
              </AppText>
            </View>
            <AppText variant="figure">
              {value === null ? '—' : `${fmtNum(value, field === 'weight_kg' ? 1 : 0)} ${unit}`}
            </AppText>
            <View style={styles.line}>
              <Icon name={signal.icon} size={14} color={signal.color} />
              <AppText variant="meta" color={signal.color}>
                {change === null ? 'нет сравнения' : `${change > 0 ? '+' : ''}${fmtNum(change)} ${unit}`}
              </AppText>
            </View>
          </Tile>
        );
      })}
    </Tiles>
  );
}

const styles = StyleSheet.create({ line: { flexDirection: 'row', alignItems: 'center', gap: space.xs } });
