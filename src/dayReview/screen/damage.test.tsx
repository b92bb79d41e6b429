/*
 * Checks that a damaged field in a saved evening or in the archive costs only the block it belongs
 * to. A real reading and archive are fetched from the test service, drawn once whole and cut into
 * blocks, each with the sentences it holds. Then random sets of damages are written into copies,
 * the copies are drawn through the same readers and panels, and each telling sentence of an unhit
 * block must still be there. The tree is compared as one JSON text, so it does not matter which
 * panel shows a sentence.
 */
import { render } from '@testing-library/react-native';
import fc from 'fast-check';
import { readRecord } from '@/lib/read';
import { fieldsOf } from '@testing/fieldsOf';
import { startService } from '@testing/startService';
import { cardStatusOf } from '../cardStatus';
import { FeedbackCalibrationPanel } from '../feedback/FeedbackCalibrationPanel';
import { readDayReviewArchive } from '../records/dayReviewArchive';
import { readDayReviewCard } from '../records/dayReviewCard';
import { EveningDetails } from '../room/EveningDetails';
import { ArchiveHistory } from './ArchiveHistory';
import { TodaysFacts } from './TodaysFacts';

interface Answers {
  card: unknown;
  archive: unknown;
}

const unused = () => {};
const openGate = { open: true, toggle: unused };

/** All that is shown of a saved evening and of the archive, with everything open. */
function Panels({ card, archive }: Answers) {
  const { narrative, evidence, feedback, feedbackValue } = cardStatusOf(readDayReviewCard(card));
  const { items, brief } = readDayReviewArchive(archive);
  return (
    <>
      <EveningDetails narrative={narrative} showHypothesis />
      <EveningDetails narrative={narrative} actionOnly />
      <FeedbackCalibrationPanel
        value={feedbackValue}
        feedback={feedback}
        submitting={null}
        profile={narrative?.voice_profile ?? null}
        onPick={unused}
      />
      {(['story', 'break', 'traces'] as const).map((layer) => (
        <TodaysFacts
          key={layer}
          layer={layer}
          narrative={narrative}
          evidence={evidence}
          archiveItems={items}
          onLayer={unused}
          onOpenDay={unused}
        />
      ))}
      <ArchiveHistory
        archive={{ items, brief }}
        activeYmd={items[0]?.ymd ?? null}
        activeClusterId={brief?.clusters[0]?.id ?? null}
        activePatternId={brief?.pattern_memory.cards[0]?.id ?? null}
        explanation={openGate}
        protocol={openGate}
        onPickCluster={unused}
        onPickPattern={unused}
        onOpenDay={unused}
        onLayout={unused}
        onDossierLayout={unused}
      />
    </>
  );
}

/**
 * Unmounted before returning, since the property draws the panels many times within one test.
 */
function shownOf(answers: Answers): string {
  const { toJSON, unmount } = render(<Panels {...answers} />);
  const shown = JSON.stringify(toJSON());
  unmount();
  return shown;
}

const isObject = (value: unknown): value is object => typeof value === 'object' && value !== null;

/**
 * Array places are names too, as in archive, items, 0. A step into something that is no object
 * gives undefined instead of throwing, which the damaging loop relies on.
 */
const valueAt = (value: unknown, path: string[]) =>
  path.reduce((inner, name) => (isObject(inner) ? Reflect.get(inner, name) : undefined), value);

/** Longer than a word, or they could be found in several places. */
function sentencesOf(value: unknown): string[] {
  if (typeof value === 'string') return value.includes(' ') ? [value] : [];
  return isObject(value) ? Object.values(value).flatMap(sentencesOf) : [];
}

/** The fields of these records are shown in blocks of their own. */
const RECORDS = [
  ['card', 'existing_review', 'narrative'],
  ['card', 'existing_review', 'evidence'],
  ['archive', 'brief'],
  ['archive', 'items', '0'],
];

/**
 * One block for each field of the four records, such as archive, items, 0, ymd. Its fields are the
 * places that can be damaged, the block itself among them.
 */
function blocksOf(answers: Answers) {
  const paths = RECORDS.flatMap((path) =>
    Object.keys(readRecord(valueAt(answers, path))).map((name) => [...path, name]),
  );
  return paths.map((path) => {
    const value = valueAt(answers, path);
    // Repeats within a block are dropped here, so that a sentence found twice in the joined list
    // must come from two blocks.
    return { path, fields: [path, ...fieldsOf(value, path)], sentences: [...new Set(sentencesOf(value))] };
  });
}

test('what is wrong in a reading or in the archive takes no sound block along', async () => {
  jest.useFakeTimers({ now: new Date('2025-03-12T21:00:00') });
  const service = startService();
  await service.control('POST /__control/evening', { email: 'solo', sleep_1_5: 2, steps: 8200 });
  const { body: card } = await service.call('solo', 'GET /day-reviews/today');
  const { body: archive } = await service.call('solo', 'GET /day-reviews/archive?limit=14');
  // Three days are as good as fourteen, and sooner drawn.
  const sound = { card, archive: { ...archive, items: archive.items.slice(0, 3) } };
  const shown = shownOf(sound);
  const blocks = blocksOf(sound);
  const sentences = blocks.flatMap((block) => block.sentences);
  // A sentence tells something only if the sound panels show it and one block alone holds it. With
  // two holders it could survive the loss of one or vanish with the other.
  const isTelling = (sentence: string) =>
    shown.includes(sentence) && sentences.indexOf(sentence) === sentences.lastIndexOf(sentence);
  // Without enough telling sentences the property below would compare empty lists and pass.
  expect(sentences.filter(isTelling).length).toBeGreaterThan(30);

  const damage = fc.record({
    path: fc.constantFrom(...blocks.flatMap(({ fields }) => fields)),
    wrong: fc.constantFrom(null, 'текст', []),
  });
  const property = fc.property(fc.array(damage, { minLength: 6, maxLength: 12 }), (damages) => {
    // The sound answers serve all runs, and Reflect.set writes in place, so each run damages its
    // own copy.
    const damaged = structuredClone(sound);
    for (const { path, wrong } of damages) {
      const holder = valueAt(damaged, path.slice(0, -1));
      // An earlier damage may have put null or text where this one's holder was. Then there is
      // nothing left to write into, and it is passed over.
      if (isObject(holder)) Reflect.set(holder, path.at(-1)!, wrong);
    }
    const left = shownOf(damaged);
    // A block is hit when its whole path begins the path of a damage: one at archive, brief,
    // clusters, 0 hits the block archive, brief, clusters, but not archive, brief, headline.
    const isHit = (block: string[]) =>
      damages.some(({ path }) => block.every((name, at) => path[at] === name));
    const soundBlocks = blocks.filter(({ path }) => !isHit(path));
    const expected = soundBlocks.flatMap((block) => block.sentences).filter(isTelling);
    expect(expected.filter((sentence) => !left.includes(sentence))).toEqual([]);
  });
  // The fixed seed gives the same 16 sets of damages each time, so a failure can be repeated.
  fc.assert(property, { seed: 1, numRuns: 16, includeErrorInReport: true });
});
