/*
 * Stacks the supply screens without the stack's own header.
 */
import { Stack } from 'expo-router';

/**
 * Keeps the index beneath a screen opened by a link.
 */
export const unstable_settings = { anchor: 'index' };

export default function SupplyTabLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
