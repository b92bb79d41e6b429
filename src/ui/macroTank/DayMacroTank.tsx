import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { radius, space, withOpacity } from '../theme';
import { useLargeText } from '../useLargeText';
import { vmPremiumTheme } from '../vmPremiumTheme';
import { PulseMetricRow } from './PulseMetricRow';
import { normLabel, type TankInputs, tankMetrics } from './tankMetrics';

export const TANK_WIDTH = 360;

interface DayMacroTankProps extends TankInputs {
  contextLabel?: string;
  /** Chooses the header when there is no `contextLabel`. */
  mode?: 'actual' | 'forecast';
  align?: 'start' | 'end';
  /** How far from its targets a day may be and still be called the norm. */
  tolerancePercent?: number | string | null;
  /** For a panel that holds nothing else, whose frame would double the tank's own. */
  frameless?: boolean;
}

/** The day's food against its targets: a line each for energy, protein, fat and carbohydrates. Nothing in it moves. */
export function DayMacroTank({
  contextLabel,
  mode,
  align,
  tolerancePercent,
  frameless,
  ...inputs
}: DayMacroTankProps) {
  const largeText = useLargeText();
  const metrics = tankMetrics(inputs);
  const norm = normLabel(metrics, tolerancePercent);

  return (
    <View
      style={[
        styles.tank,
        largeText && styles.roomy,
        !frameless && styles.frame,
        align === 'start' && styles.atStart,
      ]}
    >
      <View style={[styles.header, largeText && styles.stacked]}>
        <AppText variant="smallStrong" tone="soft" numberOfLines={1} style={styles.context}>
          {contextLabel || (mode === 'actual' ? 'Подтверждено за день' : 'Если подтвердить текущий приём')}
        </AppText>
        {!!norm && (
          <AppText variant="meta" tone="success">
            {norm}
          </AppText>
        )}
      </View>
      {metrics.map((metric, rowIndex) => (
        <PulseMetricRow key={metric.key} metric={metric} rowIndex={rowIndex} />
      ))}
    </View>
  );
}

const { colors } = vmPremiumTheme;

const styles = StyleSheet.create({
  tank: {
    alignSelf: 'flex-end',
    width: '100%',
    maxWidth: TANK_WIDTH,
    paddingHorizontal: space.md - 1,
    paddingVertical: space.sm,
  },
  roomy: { gap: space.xs },
  frame: {
    borderRadius: radius.panel,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: withOpacity(colors.black, 0.32),
  },
  atStart: { alignSelf: 'flex-start' },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: space.sm,
    marginBottom: space.xs,
  },
  stacked: { flexDirection: 'column', alignItems: 'flex-start' },
  context: { flexShrink: 1 },
});
