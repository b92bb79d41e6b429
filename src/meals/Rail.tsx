import { View } from 'react-native';
import { RAIL_END, RAIL_START } from '@/ui/goalRailGeometry';
import { VmGoalRail, type VmGoalRailProps } from '@/ui/VmGoalRail';

const OVERHANG = `${(-100 * RAIL_START) / (RAIL_END - RAIL_START)}%` as const;

/** A goal rail whose ends line up with the text above it. */
export function Rail(props: VmGoalRailProps) {
  return (
    <View>
      <View style={{ marginHorizontal: OVERHANG }}>
        <VmGoalRail {...props} />
      </View>
    </View>
  );
}
