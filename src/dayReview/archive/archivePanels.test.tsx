/*
 * Renders the panels of the archive and checks what they show and what their buttons pass on. Test
 * data goes through readDayReviewArchive first, so a day or brief may be given in part and the
 * panels still get complete records. Callbacks are mocks, and nothing changes the selection after
 * a press: a test that needs an open pattern renders it open.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { readDayReviewArchive } from '../records/dayReviewArchive';
import { AnswerMetricGrid } from './AnswerMetricGrid';
import { ArchiveComparisonBoard } from './ArchiveComparisonBoard';
import { ArchivePatternMemoryPanel } from './ArchivePatternMemoryPanel';
import { ArchiveUserProfilePanel } from './ArchiveUserProfilePanel';

const archiveItems = (...items: object[]) => readDayReviewArchive({ items }).items;
const briefOf = (brief: object) => readDayReviewArchive({ items: [], brief }).brief!;
/**
 * Finding no such button, or two of them, throws, so a press also proves that the name is unique.
 */
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
const marchDay = (day: number) => ({ ymd: `2026-03-${String(day).padStart(2, '0')}` });

test('the board shows the last 14 days from the oldest on, and the last 7 as bars', () => {
  // Runs from 20 March down to 1 March. The last 14 are therefore 7 to 20 March, and the board has
  // to turn them round.
  const days = Array.from({ length: 20 }, (_, index) => marchDay(20 - index));
  render(<ArchiveComparisonBoard items={archiveItems(...days)} activeYmd={null} onPick={jest.fn()} />);
  // The pattern takes in a whole text of day and month, so dates inside longer sentences are not
  // counted.
  const dates = screen.getAllByText(/^\d\d\.03$/).map((date) => date.props.children);
  expect(dates).toHaveLength(14);
  expect([dates[0], dates[13]]).toEqual(['07.03', '20.03']);
  expect(screen.getAllByRole('button', { name: /, калории: / })).toHaveLength(7);
});

test('a day of the board says what its bars show, and any of them picks it', () => {
  const onPick = jest.fn();
  const items = archiveItems(
    { ...marchDay(6), macros: { kcal: 2000 }, answer_metrics: { sleep_1_5: 3 } },
    { ...marchDay(5), macros: { kcal: 1000 }, fast_carb_examples: ['Торт'], training: { completed: true } },
  );
  render(<ArchiveComparisonBoard items={items} activeYmd="2026-03-06" onPick={onPick} />);
  // Bars that are hidden from screen readers are skipped unless asked for.
  const heights = screen
    .getAllByTestId('bar', { includeHiddenElements: true })
    .map(({ props }) => StyleSheet.flatten(props.style).height);
  // Two for each macro, of which only the calories are known, and the one answer.
  expect(heights).toEqual([19, 38, 4, 4, 4, 4, 4, 4, expect.closeTo(22.8)]);

  press('05.03, калории: 1000, белки: нет данных, жиры: нет данных, углеводы: нет данных');
  press('05.03, было сладкое, была тренировка');
  press(/^06\.03, сон: 3 из 5, настроение: нет ответа/);
  // Flattening the calls lists their arguments, so an extra argument would fail here too.
  expect(onPick.mock.calls.flat()).toEqual(['2026-03-05', '2026-03-05', '2026-03-06']);
});

test('only the scales that were answered get a tile', () => {
  // Mood is null and the other four are absent; both count as unanswered.
  const [day] = archiveItems({ answer_metrics: { hunger_1_5: 4, mood_1_5: null } });
  render(<AnswerMetricGrid metrics={day!.answer_metrics} />);
  expect(screen.getAllByRole('img').map((tile) => tile.props['aria-label'])).toEqual(['голод: 4 из 5']);
});

test('the full portrait opens on demand, and its days lead to their dossiers', () => {
  const onOpenDay = jest.fn();
  const { user_profile } = briefOf({
    user_profile: {
      headline: 'Сон решает',
      condition_lenses: [{ trigger: 'Короткий сон', days: ['2026-03-05'] }],
      counterexamples: [{ ymd: '2026-03-04', title: 'Исключение' }, { title: 'Без даты' }],
      privacy_line: 'Видно только тебе',
    },
  });
  render(<ArchiveUserProfilePanel profile={user_profile} onOpenDay={onOpenDay} />);
  // The profile above says nothing of a regime, so this text is a fallback.
  expect(screen.getByText('режим ещё проявляется')).toBeVisible();
  expect(screen.getByText('Полный портрет · 3 слоя')).toBeVisible();
  expect(screen.queryByText('Короткий сон')).toBeNull();

  press('Открыть полный рабочий портрет');
  press('Открыть досье дня 05.03');
  press(/Исключение/);
  expect(onOpenDay.mock.calls.flat()).toEqual(['2026-03-05', '2026-03-04']);
  // Without a date there is no dossier to open, so the entry is no button.
  expect(screen.queryByRole('button', { name: /Без даты/ })).toBeNull();
});

/**
 * Has no id, and the tests select it by its title. The three breaks are one more than an open
 * pattern shows.
 */
const PATTERN = {
  title: 'Сладкое',
  count: 3,
  breaks: [{ title: 'Голод' }, { title: 'Сон' }, { title: 'Третье' }],
  helps: [{ title: 'Белок' }],
  days: ['2026-03-05', '2026-03-01'],
};

/**
 * By default the archive is empty, so that none of the pattern's days can be found in it.
 */
function renderPattern(selectedId: string | null, items = archiveItems()) {
  const [onSelect, onOpenDay] = [jest.fn(), jest.fn()];
  const { pattern_memory: memory } = briefOf({ pattern_memory: { cards: [PATTERN] } });
  const props = { memory, selectedId, archiveItems: items, onSelect, onOpenDay };
  render(<ArchivePatternMemoryPanel {...props} />);
  return { onSelect, onOpenDay };
}

test('a closed pattern shows one example of each kind and how many more there are', () => {
  const { onSelect } = renderPattern(null);
  expect(screen.getByText('Голод')).toBeVisible();
  expect(screen.queryByText('Сон')).toBeNull();
  // The third break is not counted: of two breaks and one help, one each is in sight, which leaves
  // 1.
  expect(screen.getByText('ещё 1 наблюдения внутри досье')).toBeVisible();
  press('Открыть повтор: Сладкое, 3 дня');
  expect(onSelect).toHaveBeenCalledWith('Сладкое');
});

test('an open pattern lists its days, whose unknown figures are no zeros', () => {
  // The date carries a time, yet must match the pattern's plain 2026-03-05, and is handed on
  // unshortened. 1849.5 kcal is rounded to 1850.
  const day = { ymd: '2026-03-05T18:00', day_type: 'Ровный день', macros: { kcal: 1849.5 } };
  const { onSelect, onOpenDay } = renderPattern('Сладкое', archiveItems(marchDay(6), day));
  expect(screen.getByText('Сон')).toBeVisible();
  expect(screen.queryByText('Третье')).toBeNull();
  expect(screen.getByText(/1850\sккал · Б\s— · голод\s—\/5/)).toBeOnTheScreen();

  press('Открыть досье дня 05.03: Ровный день');
  expect(onOpenDay).toHaveBeenCalledWith('2026-03-05T18:00');
  press(/^Скрыть повтор/);
  expect(onSelect).toHaveBeenCalledWith(null);
});

test('a pattern whose days have left the archive says so', () => {
  renderPattern('Сладкое');
  // The two listed days are counted here, not the pattern's own count of 3.
  expect(screen.getByText('2 дней')).toBeOnTheScreen();
  expect(screen.getByText(/не попали в текущие 7 дней архива/)).toBeOnTheScreen();
});
