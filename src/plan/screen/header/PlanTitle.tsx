import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { space } from '@/ui/theme';

/** In the same place in every view of the tab, so that it stays put when the plan arrives. */
export function PlanTitle({ children }: { children?: ReactNode }) {
  return (
    <View style={styles.titles}>
      <AppText variant="title" role="heading">
        План
      </AppText>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ titles: { paddingTop: space.sm } });
