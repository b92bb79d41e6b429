/*
 * Drives createPanelScroll with fake timers and collects the positions it scrolls to, for windows
 * and rows reported in varying order.
 */
import { createPanelScroll } from './panelScroll';

const ymd = '2026-03-11';

function start() {
  jest.useFakeTimers();
  const scrolls: number[] = [];
  return { scrolls, ...createPanelScroll((y) => scrolls.push(y)) };
}

// The request forgets the old top of 500, so nothing moves until the new one comes: 40 + 150 + 200
// = 390.
test('an opened window is scrolled to once, where its new layout puts it', () => {
  const { scrolls, request, notePanelTop, noteRowTop } = start();
  notePanelTop(ymd, 500);
  request({ ymd, cause: 'mode' });
  jest.advanceTimersByTime(1000);
  expect(scrolls).toEqual([]);

  notePanelTop(ymd, 150);
  noteRowTop([ymd], 40);
  jest.advanceTimersByTime(100);
  expect(scrolls).toEqual([390]);

  notePanelTop(ymd, 160);
  jest.runAllTimers();
  expect(scrolls).toEqual([390]);
});

// Looks come at 150, 320 and 670 ms. The row top of 60 arrives at 400 ms and moves only the last:
// 60 + 150 + 200 = 410.
test('a link follows its window while the screen fills', () => {
  const { scrolls, request, notePanelTop, noteRowTop } = start();
  notePanelTop(ymd, 150);
  request({ ymd, cause: 'link' });
  jest.advanceTimersByTime(400);
  noteRowTop([ymd], 60);
  jest.runAllTimers();
  expect(scrolls).toEqual([350, 350, 410]);
});

test.each([
  [100, [76]],
  [10, [0]],
  [null, []],
])('after nine looks for a window that never comes, a row at %p scrolls to %j', (rowTop, expected) => {
  const { scrolls, request, noteRowTop } = start();
  if (rowTop !== null) noteRowTop([ymd], rowTop);
  request({ ymd, cause: 'link' });
  // The first look sequence starts at 80 ms and gives up after nine waits of 70 ms, at 710 ms.
  jest.advanceTimersByTime(80 + 629);
  expect(scrolls).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(scrolls).toEqual(expected);
});

test('a header made tall by large text is scrolled past whole', () => {
  const { scrolls, request, noteHeaderHeight, notePanelTop } = start();
  noteHeaderHeight(720);
  request({ ymd, cause: 'cell' });
  notePanelTop(ymd, 250);
  jest.runAllTimers();
  expect(scrolls).toEqual([720]);
});
