import { View } from 'react-native';
import { VmGoalRail, type VmGoalRailProps } from '@/ui/VmGoalRail';

/** The drawing's margins, less its round ends. */
const OVERHANG = '-3%';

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
