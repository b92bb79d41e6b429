import { router } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { Spinner } from '@/ui/Spinner';
import { surfaces } from '@/ui/theme';
import { useStartOver } from './useStartOver';
import { getHasSeenWelcome } from './welcomeFlag';

/** The way in: to the tabs, or to the welcome for somebody who has not been through it. */
export function IndexScreen() {
  const startOver = useStartOver();

  useEffect(() => {
    let mounted = true;
    void getHasSeenWelcome().then((seen) => {
      if (!mounted) return;
      // The tabs may lie beneath as the stack's anchor: they must be neither doubled nor left behind the welcome.
      if (seen) router.dismissTo('/(tabs)');
      else startOver('welcome');
    });
    return () => void (mounted = false);
  }, [startOver]);

  return (
    <View style={styles.screen}>
      <Spinner size={32} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: surfaces.screen },
});
