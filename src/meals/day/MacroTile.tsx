/*
 * Draws one tile of the day's goals: the amount eaten, the target, a rail and a line on how they
 * compare. A null amount means an unknown day, and a target of 0 or less means none is set; both
 * show as a dash, so neither is mistaken for a real figure.
 */
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { isOverGoal } from '@/ui/isOverGoal';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { NUTRIENTS } from '../nutrients';
import { Rail } from '../Rail';
import { formatAmount, macroStateText, withUnit } from './dayFigures';

const ICONS = { kcal: 'fire', protein: 'arm-flex-outline', fat: 'oil', carbs: 'molecule' } as const;

interface MacroTileProps {
  id: keyof Macros;
  /** Null while the day is unknown. */
  current: number | null;
  target: number;
}

export function MacroTile({ id, current, target }: MacroTileProps) {
  const { title, unit, color } = NUTRIENTS[id];
  // An unknown amount is compared as 0, while the figure itself stays a dash. The one result sets
  // the tone of the figure and of the state text as well as the rail's overflowRisk, so the three
  // agree.
  const isOver = isOverGoal(current ?? 0, target);
  return (
    <View accessible style={styles.tile}>
      <View style={styles.heading}>
        <Icon name={ICONS[id]} color={color} size={16} />
        <AppText variant="smallStrong" color={color}>
          {title}
        </AppText>
      </View>
      <AppText variant="figure" tone={isOver ? 'danger' : 'text'}>
        {current === null ? '—' : formatAmount(current)}
        <AppText variant="meta" tone="muted">{` / ${target > 0 ? withUnit(target, unit) : '—'}`}</AppText>
      </AppText>
      <Rail current={current} target={target} color={color} overflowRisk={isOver} />
      {current !== null && (
        <AppText variant="meta" tone={isOver ? 'danger' : 'muted'}>
          {macroStateText(current, target)}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tile: {
    flexGrow: 1,
    gap: space.xs,
    padding: space.md,
    borderWidth: 1,
    borderColor: lines.soft,
    borderRadius: radius.row,
    backgroundColor: surfaces.raised,
  },
  heading: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
});
