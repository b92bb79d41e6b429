/*
 * Checks the parts of a day's dossier, the strip of similar days and the list of comparisons. Raw
 * objects pass through readDayReviewArchive before they are rendered, so odd or incomplete input
 * is tested together with the reader that tidies it. Selection comes in as a prop: a press reports
 * an id or null, and the test renders again to see the next state.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { readDayReviewArchive } from '../records/dayReviewArchive';
import { ArchiveCaseFile } from './ArchiveCaseFile';
import { ArchiveDossierMemory } from './ArchiveDossierMemory';
import { ClusterStrip } from './ClusterStrip';
import { ConditionComparisonList } from './ConditionComparisonList';

const archiveOf = (items: object[], brief: object = {}) => readDayReviewArchive({ items, brief });
const savedDay = (fields: object) => archiveOf([fields]).items[0]!;
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));

// Each row pairs the saved fields with texts that must appear. Where no meals were counted the
// hint rests on the map's accuracy, and a level that is missing leaves the word to the label. An
// unknown tone counts as no reason.
test.each([
  [
    { data_confidence: { level: 'high', confirmed_meals_count: 1 } },
    ['высокая', '1 приёмов · данных достаточно'],
  ],
  [
    { data_confidence: { level: 'medium' }, map_accuracy: 'partial' },
    ['средняя', 'видно главное · данных достаточно для версии'],
  ],
  [{ data_confidence: { label: 'Своё слово' } }, ['Своё слово']],
  [{ review_feedback: { value: 'too_hard' } }, ['мягче', 'ответ сохранён']],
  [{ review_feedback: { accuracy: 'miss', tone: 'иной' } }, ['мимо', 'причина не выбрана']],
  [{ review_feedback: { accuracy: 'miss', reason_label: 'Мало данных' } }, ['мимо', 'Мало данных']],
])('of a day saved with %j the dossier remembers %j', (fields, texts) => {
  render(<ArchiveDossierMemory item={savedDay(fields)} />);
  for (const text of texts) expect(screen.getByText(text)).toBeVisible();
});

test('a saved day without a story, a rating or evidence has no empty frames', () => {
  // Plain objects inherit a property named constructor, so a careless lookup would find a rating
  // here. A story with a title but no events must not draw a frame either.
  const day = savedDay({ review_feedback: { value: 'constructor' }, story_arc: { title: 'Без событий' } });
  render(
    <>
      <ArchiveDossierMemory item={day} />
      <ArchiveCaseFile item={day} />
    </>,
  );
  // Null means that neither component rendered anything, not even an empty container.
  expect(screen.toJSON()).toBeNull();
});

test('the case file tells evidence by how sure it is, and likeness only as a number', () => {
  // The second score is a string and gets no percentage, which is why a single text ends in %
  // below.
  const similar_days = [
    { ymd: '2026-03-05', similarity_score: 82.5 },
    { ymd: '2026-03-04', similarity_score: '90' },
  ];
  const deep_reading = { evidence_trail: [{ kind: 'hypothesis', title: 'Мало сна' }] };
  render(<ArchiveCaseFile item={savedDay({ story_arc: { turn: 'Торт' }, deep_reading, similar_days })} />);
  expect(screen.getByText('что произошло дальше')).toBeVisible();
  expect(screen.queryByTestId('link')).toBeNull();
  expect(screen.getByText('гипотеза')).toBeVisible();
  expect(screen.getAllByText(/%$/)).toHaveLength(1);
});

test('a cluster unfolds four of its days, the newest first, and folds up again', () => {
  const days = ['09', '08', '07', '06', '05', '04'].map((day) => `2026-03-${day}`);
  // The archive holds all six days, while the cluster gets 4 to 8 March, oldest first. The strip
  // must turn them round, show 8, 7, 6 and 5 March, drop the 4th and leave out the 9th, which is
  // not in the cluster.
  const { items, brief } = archiveOf(
    days.map((ymd) => ({ ymd, macros: { protein: 120 } })),
    { clusters: [{ title: 'Сладкое', count: 5, days: days.slice(1).reverse() }, { title: 'Пусто' }] },
  );
  const [onSelect, onOpenDay] = [jest.fn(), jest.fn()];
  const props = { clusters: brief!.clusters, archiveItems: items, onSelect, onOpenDay };
  render(<ClusterStrip {...props} selectedId="Сладкое" />);
  const shown = screen.getAllByText(/^\d\d\.03$/).map((date) => date.props.children);
  expect(shown).toEqual(['08.03', '07.03', '06.03', '05.03']);
  // Calories are missing and say so instead of reading 0, while the known protein is still shown.
  expect(screen.getAllByText(/^нет\sданных\sккал · Б\s120\sг$/)).toHaveLength(4);

  press(/^Открыть досье дня 07\.03/);
  expect(onOpenDay).toHaveBeenCalledWith('2026-03-07');
  press('Скрыть похожие дни: Сладкое, 5 дней');
  press('Открыть похожие дни: Пусто');
  // Pressing the open cluster gives null, pressing another gives its id, for which the title
  // stands here.
  expect(onSelect.mock.calls.flat()).toEqual([null, 'Пусто']);

  // This cluster has no days at all, and must explain itself rather than unfold to nothing.
  screen.rerender(<ClusterStrip {...props} selectedId="Пусто" />);
  expect(screen.getByText(/не попали в текущий архив/)).toBeOnTheScreen();
});

test('the first of three comparisons is always in sight', () => {
  // Four are given: the first shows at once, the third after opening, and the fourth not even
  // then.
  const condition_comparisons = ['Сон', 'Сладкое', 'Шаги', 'Еда'].map((lens) => ({ lens }));
  render(
    <ConditionComparisonList items={archiveOf([], { condition_comparisons }).brief!.condition_comparisons} />,
  );
  expect(screen.getByText('Сон')).toBeVisible();
  expect(screen.queryByText('Шаги')).toBeNull();
  press('Открыть сравнение по условиям');
  expect(screen.getByText('Шаги')).toBeVisible();
  expect(screen.queryByText('Еда')).toBeNull();
});
