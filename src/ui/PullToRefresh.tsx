import { RefreshControl, type ViewProps } from 'react-native';
import { surfaces, tones } from './theme';

export interface Refresh {
  refreshing: boolean;
  onRefresh: () => unknown;
}

/** The `refreshControl` of a scroll view, which hands it its own style and itself as the child. */
export function PullToRefresh({ onRefresh, ...rest }: Refresh & ViewProps) {
  return (
    <RefreshControl
      colors={[tones.accent]}
      progressBackgroundColor={surfaces.raised}
      onRefresh={() => void onRefresh()}
      {...rest}
    />
  );
}
