/*
 * Tests the facts of the day, the archive history and the scroll to a dossier, each apart from the
 * whole screen. The two render helpers pass raw objects through the record readers first, so the
 * cases cover reading and drawing together and may leave out whatever they are not about. The
 * scroll is tested as a bare hook, with layout events made by hand and a fake clock in place of a
 * real list.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import type { LayoutChangeEvent, ScrollView } from 'react-native';
import type { DossierLayer } from '../dayReviewState';
import { readDayReviewArchive } from '../records/dayReviewArchive';
import { readDayEvidence } from '../records/dayEvidence';
import { readDayReviewNarrative } from '../records/dayReviewNarrative';
import { ArchiveHistory } from './ArchiveHistory';
import { TodaysFacts } from './TodaysFacts';
import { useDossierScroll } from './useDossierScroll';

/**
 * Newest first, counting down from 9 March: two days are 2026-03-09 and 2026-03-08. The day has
 * one digit, so nine is the largest count that gives real dates.
 */
const daysOf = (count: number) => Array.from({ length: count }, (_, day) => ({ ymd: `2026-03-0${9 - day}` }));

interface Day {
  layer: DossierLayer;
  narrative?: object;
  evidence?: object;
}

/**
 * The archive here holds 9 and 8 March whatever the case, which decides the remembered days that
 * can be opened.
 */
function renderFacts({ layer, narrative, evidence }: Day) {
  const onOpenDay = jest.fn();
  render(
    <TodaysFacts
      layer={layer}
      narrative={readDayReviewNarrative(narrative)}
      evidence={readDayEvidence(evidence)}
      archiveItems={readDayReviewArchive({ items: daysOf(2) }).items}
      onLayer={jest.fn()}
      onOpenDay={onOpenDay}
    />,
  );
  return onOpenDay;
}

test('the turning point adds what the mirror has no room for, and opens only days that are kept', () => {
  const remember_days = [
    { ymd: '2026-03-09', title: 'В архиве' },
    { ymd: '2026-01-01', title: 'Давно' },
  ];
  const personal_features = ['1', '2', '3', 'Четвёртое', 'Пятое'];
  const onOpenDay = renderFacts({ layer: 'break', narrative: { remember_days, personal_features } });
  expect(screen.getByText('сравнение')).toBeVisible();
  expect(screen.getAllByText('личный слой')).toHaveLength(1);
  expect(screen.queryByText('3')).toBeNull();

  expect(screen.getByText('Давно')).toBeVisible();
  // getByRole fails on more than one match, so this also proves that the day outside the archive
  // has no such button.
  fireEvent.press(screen.getByRole('button', { name: /открыть досье/i }));
  expect(onOpenDay.mock.calls).toEqual([['2026-03-09']]);
});

// Completed wins over planned, and an empty record counts as no training.
test.each([
  [{ completed: true, planned: true }, 'да'],
  [{ planned: true }, 'в плане'],
  [{}, 'нет'],
])('the facts say of the training %j «%s», and call a meal without figures unknown', (training, text) => {
  renderFacts({ layer: 'traces', evidence: { training, nutrition: { meals: [{}] } } });
  expect(screen.getByText(text)).toBeVisible();
  expect(screen.getByText('приём пищи')).toBeVisible();
  // Each space is turned into \s below, so that a non-breaking space between a figure and its unit
  // matches as well.
  const unknown = 'нет данных ккал · Б нет данных · Ж нет данных · У нет данных';
  expect(screen.getByText(new RegExp(unknown.replaceAll(' ', '\\s')))).toBeVisible();
});

const gate = { open: false, toggle: jest.fn() };

function renderHistory(items: object[], brief: object | null, { open = false, activeYmd = '' } = {}) {
  render(
    <ArchiveHistory
      archive={readDayReviewArchive({ items, brief })}
      activeYmd={activeYmd}
      activeClusterId={null}
      activePatternId={null}
      explanation={{ ...gate, open }}
      protocol={{ ...gate, open }}
      onPickCluster={jest.fn()}
      onPickPattern={jest.fn()}
      onOpenDay={jest.fn()}
      onLayout={jest.fn()}
      onDossierLayout={jest.fn()}
    />,
  );
}

// The cases sit on both sides of each limit: two days are still early, three to seven make a week,
// and the eighth moves the heading to 14 days.
test.each([
  [2, 'Первые сохранённые дни', true],
  [3, 'Архив 7 дней', false],
  [7, 'Архив 7 дней', false],
  [8, 'Архив 14 дней', false],
])('an archive of %i days is headed «%s»', (count, title, isEarly) => {
  renderHistory(daysOf(count), { headline: 'Сводка' });
  expect(screen.getByRole('heading', { name: title })).toBeVisible();
  expect(!!screen.queryByText(/^Архив пока не знает/)).toBe(isEarly);
  // The brief is handed over in all cases, but its headline is held back while the archive is
  // early.
  expect(!!screen.queryByText('Сводка')).toBe(!isEarly);
  expect(screen.queryByText('На каких данных основан вывод')).toBeNull();
});

test('the next move stands in for the experiment of the week, with as many checks as it has', () => {
  const checklist = ['Раз', 'Два', 'Три', 'Четыре'];
  // One signal, even an empty one, is enough for the heading about the data, which the cases above
  // lack.
  const brief = { next_move: { trigger: 'Вечер', evening_question: 'Голод?', checklist }, signals: [{}] };
  renderHistory(daysOf(3), brief);
  expect(screen.getByText('следующий эксперимент')).toBeVisible();
  expect(screen.getByText('Как проверить · 2 пункта')).toBeVisible();
  expect(screen.getByText('На каких данных основан вывод')).toBeVisible();
  expect(screen.queryByText('Четыре')).toBeNull();
  expect(screen.queryByText('Голод?')).toBeNull();

  // From here screen means this second rendering, now with both gates open, so the question hidden
  // before must appear.
  renderHistory(daysOf(3), brief, { open: true });
  expect(screen.getByText('Голод?')).toBeOnTheScreen();
  expect(screen.getByText('наблюдение архива')).toBeOnTheScreen();
});

test('also one of the first days has a dossier', () => {
  const [first, second] = daysOf(2);
  // A plain text is kept, a label is taken from its object and trimmed, and the number is dropped.
  const missing_meal_slots = ['Обед', { label: ' Ужин ' }, 7];
  renderHistory([{ ...first, missing_meal_slots }, second!], null, { activeYmd: '2026-03-09' });
  expect(screen.getByText('Отмеченный день')).toBeVisible();
  expect(screen.getByText('Обед, Ужин')).toBeVisible();
});

describe('the scroll to a picked day', () => {
  const laidOutAt = (y: number) => ({ nativeEvent: { layout: { y } } }) as LayoutChangeEvent;
  const wait = (durationMs: number) => act(() => jest.advanceTimersByTime(durationMs));

  // Leaves the archive laid out at 8 and the dossier not yet laid out, so a pick has half of what
  // it needs to scroll.
  function openHistory() {
    jest.useFakeTimers();
    const scrollTo = jest.fn();
    const { result } = renderHook(() => useDossierScroll('2026-03-09'));
    // The hook mounts no list of its own. With an empty ref the scroll would be skipped silently,
    // and the spy would prove nothing.
    result.current.historyRef.current = { scrollTo } as unknown as ScrollView;
    const pick = (isHistoryOpen: boolean) => act(() => result.current.scrollToDossier({ isHistoryOpen }));
    const layOut = (y: number) => act(() => result.current.onDossierLayout(laidOutAt(y)));
    act(() => result.current.onArchiveLayout(laidOutAt(8)));
    return { scrollTo, pick, layOut };
  }

  test('waits for its dossier, and comes again when the same day is picked again', () => {
    const { scrollTo, pick, layOut } = openHistory();
    // Picking with the history closed forgets the dossier's place, so no timer is started however
    // long the wait.
    pick(false);
    wait(500);
    expect(scrollTo).not.toHaveBeenCalled();
    layOut(900);
    wait(80);
    pick(true);
    wait(80);
    // 8 + 900 - 18 = 890. The second pick finds the history open and keeps the 900, so it scrolls
    // without a new layout.
    expect(scrollTo.mock.calls.map(([{ y }]) => y)).toEqual([890, 890]);
  });

  test('is given up when the dossier moves at the last moment', () => {
    const { scrollTo, pick, layOut } = openHistory();
    pick(false);
    layOut(900);
    // One millisecond short of the 80. The new layout clears the timer, and as the pick was
    // already marked as done when that timer was set, no other one is started.
    wait(79);
    layOut(950);
    wait(500);
    expect(scrollTo).not.toHaveBeenCalled();
  });
});
