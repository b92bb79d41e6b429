import { DarkTheme, Stack, ThemeProvider } from 'expo-router';
import { StatusBar } from 'expo-status-bar';
import { setBackgroundColorAsync } from 'expo-system-ui';
import { useEffect } from 'react';
import { errorFields, log } from '@/lib/log';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { AlertHost } from './AlertHost';
import { StartUpHost } from './StartUpHost';

const { colors } = vmPremiumTheme;

const navigationTheme = {
  ...DarkTheme,
  colors: { ...DarkTheme.colors, background: colors.bg, card: colors.surface, text: colors.ink },
};

/** Mounted for the life of the process. The routes wait for nothing that stands beside them. */
export function RootLayout() {
  useEffect(() => {
    setBackgroundColorAsync(colors.black).catch((error: unknown) =>
      log.warn('system ui background setup failed', errorFields(error)),
    );
  }, []);

  return (
    <ThemeProvider value={navigationTheme}>
      <Stack screenOptions={{ headerShown: false }}>
        <Stack.Screen name="(tabs)" options={{ animation: 'none' }} />
      </Stack>
      <StartUpHost />
      <AlertHost />
      <StatusBar style="light" />
    </ThemeProvider>
  );
}
