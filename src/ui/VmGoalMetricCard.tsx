/*
 * Shows one measure against its goal: icon and label on top, the value over its target, and a rail
 * beneath. The props it doesn't use up itself are gathered as rail and handed on to VmGoalRail, so
 * figures and rail start from the same numbers. With onPress the same content is wrapped in a
 * button, without it in a plain box.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { AppText } from './AppText';
import { formatMetric } from './goalRailGeometry';
import { Icon, type IconName } from './Icon';
import { Tappable } from './Tappable';
import { withOpacity } from './theme';
import { usePastFirstFrame } from './usePastFirstFrame';
import { VmGoalRail, type VmGoalRailProps } from './VmGoalRail';
import { vmPremiumTheme } from './vmPremiumTheme';

interface VmGoalMetricCardProps extends VmGoalRailProps {
  icon: IconName;
  label: string;
  unit?: string;
  /** Shown in place of the rounded numbers; the rail still follows the numbers. */
  valueLabel?: string;
  targetLabel?: string;
  /** The target is a guess, not the one set for this member. */
  isEstimate?: boolean;
  /**
   * Colours the figure only; the icon and the rail keep color.
   */
  valueColor?: string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
}

export function VmGoalMetricCard({
  icon,
  label,
  unit,
  valueLabel,
  targetLabel,
  isEstimate,
  valueColor,
  onPress,
  style,
  ...rail
}: VmGoalMetricCardProps) {
  // An empty label counts as none, here and for the target, and gives way to the formatted number.
  const value = valueLabel || formatMetric(rail.current);
  const target = targetLabel || formatMetric(rail.target);
  // The two ornaments join after the first frame. Both are positioned absolutely, so nothing else
  // moves when they appear.
  const adorned = usePastFirstFrame();
  // The target begins with a line break, so it stands under the value: 120 with the unit г reads
  // "/ 120 г", or "≈120 г" when estimated. Without a unit the space at the end is trimmed; trimEnd
  // leaves the leading break alone.
  const content = (
    <>
      {adorned && <View style={styles.topHairline} />}
      {adorned && <View style={styles.sideTick} />}
      <View style={styles.top}>
        <Icon name={icon} size={14} color={rail.color} />
        <AppText variant="meta" tone="soft" numberOfLines={1} style={styles.label}>
          {label}
        </AppText>
      </View>
      <View style={styles.middle}>
        <AppText style={styles.figures}>
          <AppText color={valueColor ?? rail.color}>{value}</AppText>
          <AppText tone="muted" style={styles.target}>
            {`\n${isEstimate ? '≈' : '/ '}${target} ${unit ?? ''}`.trimEnd()}
          </AppText>
        </AppText>
        {onPress && <Icon name="chevron-right" size={14} tone="accentSoft" />}
      </View>
      <VmGoalRail {...rail} />
    </>
  );

  // The handler is called without the press event, since onPress takes no arguments. In both forms
  // the caller's style comes last and wins over the card's own.
  if (!onPress) return <View style={[styles.card, style]}>{content}</View>;
  return (
    <Tappable
      aria-label={`Открыть разбор: ${label}`}
      // The label hides the card's own text from a screen reader.
      accessibilityHint={`${value} из ${isEstimate ? 'примерно ' : ''}${target} ${unit ?? ''}`.trim()}
      onPress={() => onPress()}
      style={[styles.card, styles.button, style]}
    >
      {content}
    </Tappable>
  );
}

const { colors } = vmPremiumTheme;
const champagne = (opacity: number) => withOpacity(colors.champagne, opacity);

const styles = StyleSheet.create({
  card: {
    minHeight: 56,
    overflow: 'hidden',
    paddingHorizontal: 9,
    paddingVertical: 6,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: champagne(0.145),
    backgroundColor: withOpacity(colors.silver, 0.03),
  },
  button: { borderColor: champagne(0.28), backgroundColor: champagne(0.05) },
  topHairline: {
    position: 'absolute',
    top: 0,
    left: 9,
    right: 7,
    height: 1,
    backgroundColor: champagne(0.105),
  },
  sideTick: {
    position: 'absolute',
    top: 13,
    right: 0,
    width: 1,
    height: 28,
    backgroundColor: champagne(0.06),
  },
  top: { flexDirection: 'row', alignItems: 'center', gap: 4, marginBottom: 3 },
  label: { flex: 1, fontWeight: '600' },
  middle: { flexDirection: 'row', alignItems: 'center' },
  figures: { flex: 1, fontSize: 18, lineHeight: 18, fontWeight: '800', fontVariant: ['tabular-nums'] },
  target: { fontSize: 12, fontWeight: '400' },
});
