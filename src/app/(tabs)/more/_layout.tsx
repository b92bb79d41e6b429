import { Stack } from 'expo-router';

export default function MoreStackLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
