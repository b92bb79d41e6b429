import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Onward } from '@/ui/Onward';
import { Tappable } from '@/ui/Tappable';
import { lines, space } from '@/ui/theme';
import { activityDayParamsOf } from './activityDayParams';
import type { DayRow, PlanTabState } from '../../state/planTabState';
import { isNextWeekRow } from '../../state/weekRows';
import { activityWindowOf } from './activityWindow';
import { WindowHeader, WindowRow } from './WindowParts';

/** The plan's own workout of a day, as against one that a trainer has set. */
export function LegacyActivityPanel({ day, plan }: { day: DayRow; plan: PlanTabState['apiPlan'] }) {
  const { subtitle, rows, openLine } = activityWindowOf(day);
  const summary = (
    <>
      <WindowHeader title="Активность" subtitle={subtitle} icon="shoe-sneaker" />
      {rows.map(({ icon, ...row }) => (
        <WindowRow key={icon} mark={<Icon name={icon} tone="accentSoft" />} {...row} />
      ))}
    </>
  );

  if (isNextWeekRow(day)) {
    return (
      <>
        {summary}
        <AppText variant="small" tone="muted" style={styles.lastLine}>
          {openLine}
        </AppText>
      </>
    );
  }
  return (
    <Tappable
      onPress={() => router.push({ pathname: '/plan/activity-day', params: activityDayParamsOf(day, plan) })}
    >
      {summary}
      <View style={[styles.lastLine, styles.atEnd]}>
        <Onward word={openLine} />
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  lastLine: { paddingTop: space.md, paddingBottom: space.xs, borderTopWidth: 1, borderTopColor: lines.soft },
  atEnd: { alignItems: 'flex-end' },
});
