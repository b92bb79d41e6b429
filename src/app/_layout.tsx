import { Stack } from 'expo-router';
import { AlertHost } from '@/ui/AlertHost';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

export default function RootRoute() {
  return (
    <>
      <Stack
        screenOptions={{ headerShown: false, contentStyle: { backgroundColor: vmPremiumTheme.colors.bg } }}
      />
      <AlertHost />
    </>
  );
}
