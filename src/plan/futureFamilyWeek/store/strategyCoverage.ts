/*
 * Reads the strategy segments of a week and sums them up, or returns null if they cannot be relied
 * on as a whole. Entries are read one by one, sorted by start day, then tested for coverage and
 * for contradictions; the order matters, as the coverage test walks the days from first to last.
 * What comes out has checked values only, and segmentPayload turns a segment back into the wire
 * form that the same reader accepts.
 */
import { addDays, type LocalDay } from '@/lib/localDay';
import { readList, readRecord, readText } from '@/lib/read';
import { DAYS_IN_WEEK, exactYmd } from './futureWeekIdentity';

/**
 * 'mixed' is missing on purpose of the types below: it can describe a week but never a single
 * segment.
 */
const STATES = ['applied', 'continuation', 'pending'] as const;
const DISPLAY_MODES = ['adaptive', 'conservative'] as const;

/** Days of the week that lie under one revision of the viewer's own plan, whose weeks need not be the family's. */
export type FutureFamilyViewerStrategySegment = Readonly<{
  startYmd: LocalDay;
  /**
   * The last day that belongs to the segment, not the day after.
   */
  endYmd: LocalDay;
  viewerPlanRevisionId: string;
  strategyMode: string;
  state: (typeof STATES)[number];
  displayMode: (typeof DISPLAY_MODES)[number];
}>;

type Segment = FutureFamilyViewerStrategySegment;

export interface FutureFamilyViewerStrategyCoverage {
  /**
   * 'mixed' when the segments differ.
   */
  state: Segment['state'] | 'mixed';
  displayMode: Segment['displayMode'] | 'mixed';
  /** In the order of their days. */
  segments: readonly Segment[];
}

/** Null unless the segments cover the seven days without gap or overlap, and do not contradict each other. */
export function normalizeFutureFamilyViewerStrategyCoverage(week: {
  segments: unknown;
  targetWeekStartYmd: unknown;
}): FutureFamilyViewerStrategyCoverage | null {
  const weekStart = exactYmd(week.targetWeekStartYmd);
  const entries = readList(week.segments);
  // An unreadable entry yields nothing here, and the count on the next line then refuses the whole
  // week. An empty list gets past that, but coverWeek turns it down.
  const segments = entries.flatMap((entry) => readSegment(entry) ?? []);
  if (!weekStart || segments.length !== entries.length) return null;

  // Sorts the new array made above, not the caller's list. Which of two segments with the same
  // start comes first does not matter, as coverWeek refuses both orders.
  segments.sort((a, b) => (a.startYmd < b.startYmd ? -1 : 1));
  if (!coverWeek(segments, weekStart) || contradictEachOther(segments)) return null;
  return {
    state: commonValue(segments.map(({ state }) => state)),
    displayMode: commonValue(segments.map(({ displayMode }) => displayMode)),
    segments,
  };
}

export function segmentPayload(segment: Segment) {
  return {
    start_ymd: segment.startYmd,
    end_ymd: segment.endYmd,
    viewer_plan_revision_id: segment.viewerPlanRevisionId,
    strategy_mode: segment.strategyMode,
    state: segment.state,
    display_mode: segment.displayMode,
  };
}

function readSegment(entry: unknown): Segment | null {
  const fields = readRecord(entry);
  const startYmd = exactYmd(fields.start_ymd);
  const endYmd = exactYmd(fields.end_ymd);
  const viewerPlanRevisionId = readText(fields.viewer_plan_revision_id);
  const strategyMode = readText(fields.strategy_mode);
  const state = STATES.find((known) => known === readText(fields.state));
  const displayMode = DISPLAY_MODES.find((known) => known === readText(fields.display_mode));
  // Start and end may be the same day; only an end before the start is refused.
  if (!startYmd || !endYmd || endYmd < startYmd) return null;
  if (!viewerPlanRevisionId || !strategyMode || !state || !displayMode) return null;
  return { startYmd, endYmd, viewerPlanRevisionId, strategyMode, state, displayMode };
}

/**
 * `uncovered` is the first day not yet accounted for. From 2025-03-10, a segment up to 2025-03-12
 * moves it to 2025-03-13, and the next one must start exactly there: later is a gap, earlier an
 * overlap. One ending on 2025-03-16 brings it to 2025-03-17, the only value that passes at the
 * end.
 */
function coverWeek(segments: Segment[], weekStart: LocalDay): boolean {
  let uncovered = weekStart;
  for (const { startYmd, endYmd } of segments) {
    if (startYmd !== uncovered) return false;
    uncovered = addDays(endYmd, 1);
  }
  return uncovered === addDays(weekStart, DAYS_IN_WEEK);
}

/**
 * Segments may share a revision id, for example around a stretch under another plan, but then
 * mode, state and display mode must be equal. Each segment also meets itself, which is harmless as
 * it cannot differ.
 */
function contradictEachOther(segments: Segment[]): boolean {
  const differ = (a: Segment, b: Segment) =>
    a.strategyMode !== b.strategyMode || a.state !== b.state || a.displayMode !== b.displayMode;
  return segments.some((a) =>
    segments.some((b) => a.viewerPlanRevisionId === b.viewerPlanRevisionId && differ(a, b)),
  );
}

/**
 * Finds a value only if all are equal: two 'applied' give 'applied', 'applied' with 'pending'
 * gives 'mixed'. An empty list would give 'mixed' too, but coverWeek has ruled that out.
 */
function commonValue<Value>(values: Value[]): Value | 'mixed' {
  return values.find((value) => values.every((other) => other === value)) ?? 'mixed';
}
