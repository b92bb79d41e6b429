/*
 * Tests the map of girths inside a router: what it shows for filled and empty values, and when its
 * scanning beam is present. App state, reduced motion and visibility are driven through switches
 * in memory, which outlive a single test.
 */
import { router, Stack } from 'expo-router';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { useSyncExternalStore } from 'react';
import { createStore } from '@/lib/createStore';
import { setAppActive } from '@/platform/appState.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { BodyIllustration } from './BodyIllustration';
import { BodyScannerVisibility } from './useBodyScanner';

/**
 * Shared by all cases here, so whoever sets it to false has to set it back.
 */
const visibility = createStore(true);

function Girths() {
  return (
    <BodyScannerVisibility value={useSyncExternalStore(visibility.subscribe, visibility.get)}>
      <BodyIllustration values={{ chest: '98,5', waist: 0 }} />
    </BodyScannerVisibility>
  );
}

const show = () => renderRouter({ _layout: () => <Stack />, index: Girths, plan: () => null });
/**
 * Looks among elements hidden from accessibility too; otherwise a null could mean hidden and not
 * absent.
 */
const beam = () => screen.queryByTestId('scan-beam', { includeHiddenElements: true });

// A waist of 0 counts as no value: of five girths only the chest is filled, which leaves four
// dashes.
test('the map shows and counts only the girths that have a value', () => {
  show();
  expect(screen.getByText('98,5 см')).toBeOnTheScreen();
  expect(screen.getAllByText('— см')).toHaveLength(4);
  expect(screen.getByText('1 из 5 обхватов · значения вводятся ниже')).toBeOnTheScreen();
});

// Each row stops the beam and then lifts the same condition, which also leaves the shared state
// ready for the next row.
test.each([
  ['the app is in the background', () => setAppActive(false), () => setAppActive(true)],
  ['motion is reduced', () => setReducedMotion(true), () => setReducedMotion(false)],
  ['the wish for motion is unknown', () => setReducedMotion(undefined), () => setReducedMotion(false)],
  ['the map is covered', () => visibility.set(false), () => visibility.set(true)],
  ['another screen is in view', () => router.push('/plan'), () => router.back()],
])('no beam runs while %s', (_, stop, resume) => {
  show();
  act(stop);
  expect(beam()).toBeNull();
  act(resume);
  expect(beam()).not.toBeNull();
});
