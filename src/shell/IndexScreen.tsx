import { useIsFocused, useRoute } from 'expo-router';
import { getFocusedRouteNameFromRoute } from 'expo-router/react-navigation';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Spinner } from '@/ui/Spinner';
import { surfaces } from '@/ui/theme';
import { forgetFirstReads, whenFirstRead } from './firstReads';
import { useHeadStart } from './useHeadStart';
import { useStartOver } from './useStartOver';

/**
 * The way in at "/": on to the tabs, or to the welcome for somebody who has not been through it. A link to any
 * other tab passes. It stands in the tabs' place and is no route of its own, which would cost every start a
 * navigation and make "/" the address of two screens.
 */
export function IndexScreen({ children: tabs }: { children: ReactNode }) {
  const startOver = useStartOver();
  const focused = useIsFocused();
  const isAtEntry = (getFocusedRouteNameFromRoute(useRoute()) ?? 'index') === 'index';
  const [way, setWay] = useState<'unknown' | 'tabs' | 'welcome'>('unknown');
  if (!isAtEntry && way !== 'tabs') setWay('tabs');
  useHeadStart(way === 'unknown');

  useEffect(() => {
    if (way !== 'unknown') return forgetFirstReads();
    let wanted = true;
    void whenFirstRead().then((seen) => wanted && setWay(seen ? 'tabs' : 'welcome'));
    return () => void (wanted = false);
  }, [way]);

  useEffect(() => {
    // Behind a screen that a link has opened, the welcome waits its turn.
    if (way === 'welcome' && focused) startOver('welcome');
  }, [way, focused, startOver]);

  if (way === 'tabs') return tabs;
  return (
    <View style={styles.screen}>
      <Spinner size={32} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: surfaces.screen },
});
