import { Tabs } from 'expo-router/js-tabs';
import { enableScreens } from 'react-native-screens';
import { coachingTabLayout } from '@/coaching/boundary/CoachingPlanBoundary';
import { IndexScreen } from '../IndexScreen';
import { TabBar } from './TabBar';

// A phone does this by itself. A browser would leave the tabs out of sight within reach of the keyboard.
enableScreens();

/** Every route of the group is a tab; `TabBar` says which of them have a button. */
export function TabLayout() {
  return (
    <IndexScreen>
      <Tabs
        backBehavior="history"
        screenOptions={{ headerShown: false }}
        screenLayout={coachingTabLayout}
        tabBar={({ state, navigation }) => <TabBar state={state} navigation={navigation} />}
      >
        <Tabs.Screen name="index" />
      </Tabs>
    </IndexScreen>
  );
}
