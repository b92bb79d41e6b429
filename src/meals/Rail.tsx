import { useDeferredValue } from 'react';
import { View } from 'react-native';
import { VmGoalRail, type VmGoalRailProps } from '@/ui/VmGoalRail';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

/** The drawing's margins, less its round ends. */
const OVERHANG = '-3%';

/** A goal rail whose ends line up with the text above it. */
export function Rail(props: VmGoalRailProps) {
  // Rails come by the dozen here and cost more than all their figures, which must not wait for them.
  const isDrawn = useDeferredValue(true, false);
  return (
    <View style={{ height: vmPremiumTheme.rails.hitHeight }}>
      {isDrawn && (
        <View style={{ marginHorizontal: OVERHANG }}>
          <VmGoalRail {...props} />
        </View>
      )}
    </View>
  );
}
