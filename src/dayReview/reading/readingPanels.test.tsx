/*
 * Checks three reading panels on which parts they draw: the chain of facts, the story and the
 * explanation. Each input passes through the narrative reader, so absent texts arrive empty and
 * absent lists arrive as empty lists. The last test covers readings for which a panel must draw
 * nothing.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { readDayReviewNarrative } from '../records/dayReviewNarrative';
import { CausalMapPanel } from './CausalMapPanel';
import { DeepReadingPanel } from './DeepReadingPanel';
import { StoryArcPanel } from './StoryArcPanel';

/**
 * The reader gives null only for what is no record; the argument is an object, so the assertion
 * holds.
 */
const causalMap = (causal_map: object) => readDayReviewNarrative({ causal_map }).causal_map!;
const deepReading = (deep_reading: object) => readDayReviewNarrative({ deep_reading }).deep_reading!;

test('the chain of facts ends after four, and a key fact without a text is left out', () => {
  const steps = ['Сон', 'Завтрак', 'Обед', 'Торт', 'Ужин'].map((title) => ({ title }));
  // The pivot has a title but no body and must vanish, while the next step has a body alone and
  // must stay.
  render(<CausalMapPanel map={causalMap({ steps, pivot: { title: 'Пусто' }, next: { body: 'Белок' } })} />);
  expect(screen.getByText('Торт')).toBeVisible();
  expect(screen.getByText('Белок')).toBeVisible();
  // Four of the five steps are drawn, and the last one leads nowhere, so there are three links.
  expect(screen.getAllByTestId('link')).toHaveLength(3);
  expect(screen.queryByText(/Ужин|Пусто/)).toBeNull();
});

test('the story tells only the beats that it has', () => {
  const { story_arc } = readDayReviewNarrative({ story_arc: { hidden_cost: 'Поздний сон' } });
  render(<StoryArcPanel story={story_arc!} />);
  expect(screen.getByText('что ещё важно')).toBeVisible();
  expect(screen.queryByText('фон')).toBeNull();
});

test('what the explanation rests on is counted and shown on demand', () => {
  // The kind "constructor" is also the name of a property that plain objects inherit; it must
  // still get the label for unknown kinds.
  const reading = deepReading({
    headline: 'Голод вернулся рано',
    confidence: 0.7,
    evidence_trail: [{ kind: 'nutrition', body: 'Пропущен обед' }, { kind: 'constructor' }],
    nuance: [{ body: 'Сон был коротким' }],
    layers: [{ tone: 'good', body: 'Шаги пройдены' }],
  });
  render(<DeepReadingPanel reading={reading} />);
  expect(screen.getByText('уверенность: 0.7')).toBeVisible();
  // Two pieces of evidence, one nuance and one layer make 4, with the piece that has no text
  // counted too.
  expect(screen.getByText('4')).toBeVisible();
  expect(screen.queryByText('Пропущен обед')).toBeNull();

  fireEvent.press(screen.getByRole('button', { name: 'Раскрыть доказательства глубокого слоя' }));
  for (const text of ['еда', 'данные', 'Пропущен обед', 'Сон был коротким', 'Шаги пройдены']) {
    expect(screen.getByText(text)).toBeOnTheScreen();
  }
});

// The map has a headline and a pivot title but neither steps nor bodies; the explanation has
// evidence but no headline.
test.each([
  ['map', <CausalMapPanel key="map" map={causalMap({ headline: 'Без шагов', pivot: { title: 'Факт' } })} />],
  [
    'explanation',
    <DeepReadingPanel key="deep" reading={deepReading({ evidence_trail: [{ body: 'Сон' }] })} />,
  ],
])('a %s that has nothing to say is not drawn', (_, panel) => {
  render(panel);
  expect(screen.toJSON()).toBeNull();
});
