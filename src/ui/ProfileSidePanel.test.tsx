/*
 * Runs the same checks on two ways of showing a side panel, one that keeps its content mounted and
 * one opened by name in a workspace, then tests what is peculiar to each. Each test opens the
 * panel inside a tab navigator and lets its motion end before going on. The back button, timers
 * and reduced motion are driven by hand, so the states in mid-slide can be examined.
 */
import { router } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { type ReactElement, useState } from 'react';
import { pressBack } from '@/platform/backButton.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { AppText } from './AppText';
import { Button } from './Button';
import { BehindPanel, ProfileSidePanel } from './ProfileSidePanel';
import { ProgressPanel, ProgressWorkspace, useProgressPanels } from './ProgressWorkspace';
import { useClosingPanel } from './useClosingPanel';

/**
 * Its count lives in its own state, so a count that survives proves that the content was not
 * mounted anew.
 */
function Counter() {
  const [count, setCount] = useState(0);
  return <Button label={`Нажато ${count}`} onPress={() => setCount(count + 1)} />;
}

/**
 * `id` goes null at once on closing, while `shown` still supplies the title for the way out. Once
 * the panel has closed the title falls back, which is how the tests can tell, though the kept
 * content stays mounted.
 */
function Profile() {
  const [id, setId] = useState<string | null>(null);
  const { shown, onClosed } = useClosingPanel(id);
  return (
    <>
      <BehindPanel covered={id !== null}>
        <Button label="Открыть" onPress={() => setId('Моя цель')} />
      </BehindPanel>
      <ProfileSidePanel
        keepMounted
        open={id !== null}
        title={shown ?? 'Профиль'}
        onClose={() => setId(null)}
        onClosed={onClosed}
      >
        <Counter />
      </ProfileSidePanel>
    </>
  );
}

function Tile({ label, name }: { label: string; name: string }) {
  const { open } = useProgressPanels();
  return <Button label={label} onPress={() => open(name)} />;
}

const Progress = () => (
  <ProgressWorkspace>
    <Tile label="Открыть" name="report" />
    <ProgressPanel name="report" title="Недельный отчёт">
      <Counter />
      <Tile label="К истории" name="history" />
    </ProgressPanel>
    <ProgressPanel name="history" title="История" />
  </ProgressWorkspace>
);

/**
 * Finds only what a screen reader could reach; hidden buttons need a query of their own.
 */
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const finishMotion = () => act(() => jest.advanceTimersByTime(1000));
/**
 * Counts hidden elements too, so false means the text is gone and not just covered.
 */
const isDrawn = (text: string) => screen.queryByText(text, { includeHiddenElements: true }) !== null;

/**
 * Tells whether anything took the press. The result is carried out through a variable, and `void`
 * keeps the callback from returning it to `act`.
 */
function back() {
  let taken = false;
  act(() => void (taken = pressBack()));
  return taken;
}

function openPanelOf(index: () => ReactElement) {
  renderRouter({ _layout: () => <Tabs />, index, plan: () => <AppText>Другая вкладка</AppText> });
  press('Открыть');
  finishMotion();
}

describe.each([
  ['a kept panel', Profile, 'Моя цель', 'Вернуться к профилю'],
  ['a progress panel', Progress, 'Недельный отчёт', 'Закрыть панель'],
])('%s', (_, Screen, title, closeLabel) => {
  test('takes the back button and keeps its content until it has slid out', () => {
    openPanelOf(Screen);
    expect(back()).toBe(true);
    expect(isDrawn(title)).toBe(true);
    // Still sliding out, the panel must take a second press too, or that press would leave the
    // screen.
    expect(back()).toBe(true);

    finishMotion();
    expect(isDrawn(title)).toBe(false);
    expect(back()).toBe(false);
  });

  test('opened again on its way out, never loses its content', () => {
    openPanelOf(Screen);
    press('Нажато 0');
    press(closeLabel);
    // Searches hidden elements as well, since the opener may still be covered while the panel is
    // leaving.
    fireEvent.press(screen.getByText('Открыть', { includeHiddenElements: true }));
    finishMotion();
    expect(screen.getByText(title)).toBeOnTheScreen();
    expect(screen.getByText('Нажато 1')).toBeOnTheScreen();
  });

  test('leaves with its screen and comes back with it', () => {
    openPanelOf(Screen);
    act(() => router.navigate('/plan'));
    expect(screen.queryByText(title)).toBeNull();
    // A panel out of view must not hold the back button of the tab now shown.
    expect(back()).toBe(false);

    finishMotion();
    act(() => router.navigate('/'));
    finishMotion();
    expect(screen.getByText(title)).toBeOnTheScreen();
  });

  test('with reduced motion is gone at once', () => {
    setReducedMotion(true);
    openPanelOf(Screen);
    press(closeLabel);
    // No time is advanced between the press and this check.
    expect(isDrawn(title)).toBe(false);
  });
});

test('a kept panel hides what it covers, and is found as it was left', () => {
  openPanelOf(Profile);
  expect(screen.queryByText('Открыть')).toBeNull();
  press('Нажато 0');
  fireEvent.press(screen.getByTestId('backdrop', { includeHiddenElements: true }));
  finishMotion();
  // The count did go up, but the closed panel is hidden from this query; reopening shows it.
  expect(screen.queryByText('Нажато 1')).toBeNull();

  press('Открыть');
  expect(screen.getByText('Нажато 1')).toBeOnTheScreen();
});

test('one progress panel gives way to another, which then has the back button', () => {
  openPanelOf(Progress);
  press('К истории');
  finishMotion();
  expect([isDrawn('Недельный отчёт'), isDrawn('История')]).toEqual([false, true]);

  // Closes the second panel, and the first must not return in its place.
  back();
  finishMotion();
  expect(isDrawn('История')).toBe(false);
});
