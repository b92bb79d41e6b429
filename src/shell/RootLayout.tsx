import { DarkTheme, Stack, ThemeProvider } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { setBackgroundColorAsync } from 'expo-system-ui';
import { useEffect } from 'react';
import { errorFields, log } from '@/lib/log';
import { appEvents } from '@/platform/appEvents';
import { AlertHost } from '@/ui/AlertHost';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { useStartOver } from './useStartOver';

const { colors } = vmPremiumTheme;

const navigationTheme = {
  ...DarkTheme,
  colors: { ...DarkTheme.colors, background: colors.bg, card: colors.surface, text: colors.ink },
};

/** Mounted for the life of the process. The routes wait for nothing that stands beside them. */
export function RootLayout() {
  const startOver = useStartOver();

  useEffect(() => appEvents.listen('velmo.auth.session.invalidated', () => startOver('index')), [startOver]);

  useEffect(() => {
    setBackgroundColorAsync(colors.black).catch((error: unknown) =>
      log.warn('system ui background setup failed', errorFields(error)),
    );
  }, []);

  return (
    <ThemeProvider value={navigationTheme}>
      <Stack screenOptions={{ headerShown: false }}>
        <Stack.Screen name="index" options={{ animation: 'none' }} />
        <Stack.Screen name="modal" options={{ presentation: 'modal', headerShown: true, title: 'Modal' }} />
      </Stack>
      <AlertHost />
      <StatusBar style="light" />
    </ThemeProvider>
  );
}
