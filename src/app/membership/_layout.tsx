/*
 * Stacks the membership screens without the stack's own header.
 */
import { Stack } from 'expo-router';

export default function MembershipLayout() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
