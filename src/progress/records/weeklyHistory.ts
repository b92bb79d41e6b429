/*
 * Turns loosely typed data from the service into weekly history and applied decisions of a fixed
 * shape. The two exported readers take an unknown value, walk down it record by record and hand
 * the nested parts to the small readers at the end. A flag is true for a literal true alone, a
 * count that can't be read becomes 0, and an amount that can't be read stays null. Where a whole
 * part may be absent, ifRecord answers null for it. Nothing is kept between calls.
 */
import type { Macros } from '@/lib/nutrition/per100';
import {
  isRecord,
  type JsonRecord,
  readLenientNumber,
  readRecord,
  readRecords,
  readText,
  readTexts,
} from '@/lib/read';
import { type BodyFields, readBodyFields } from './bodyFields';
import { type ProgressStrategyExplanation, readStrategyExplanation } from './weeklyDecision';

/** Amounts, daily targets or percentages. Null is unknown, never 0. */
export type KnownMacros = Record<keyof Macros, number | null>;

export interface HistoryDay {
  ymd: string;
  label: string;
  /**
   * The count is 0 when unknown, but the macros stay null. So a day with a count of 0 and null
   * amounts has no known intake, which is not the same as an intake of 0.
   */
  nutrition: { macros: KnownMacros; confirmed_items_count: number };
  has_daily_checkin: boolean;
  steps: number | null;
  steps_target: number | null;
  steps_percent: number | null;
}

/** How a week's targets differ from those before it. */
export interface WeekStrategy {
  progress_strategy_explanation: ProgressStrategyExplanation | null;
  /**
   * False also covers a missing flag, so it can't tell "not comparable" from "not said".
   */
  comparison_available: boolean;
  targets_changed: boolean;
  change_drivers: string[];
  /**
   * Null means that no record came at all. A record without readable amounts gives an object with
   * four nulls instead, so a check for null alone doesn't prove that there are figures.
   */
  targets_before: KnownMacros | null;
  targets_after: KnownMacros | null;
}

export interface WeeklyHistoryWeek {
  /** The week's first day, or whatever else the service calls it. */
  week_key: string;
  label: string;
  start_ymd: string;
  end_ymd: string;
  is_current: boolean;
  /**
   * The first two are objects in every week, even if nothing in them is known. The two that follow
   * are null when the service sent no record for them.
   */
  measurements: {
    current: BodyFields;
    deltas: BodyFields;
    delta_from_plan_start: BodyFields | null;
    delta_from_previous_checkin: BodyFields | null;
  };
  macros: { confirmed_days: number; actual: KnownMacros; target: KnownMacros; percent: KnownMacros };
  steps: { days_with_steps: number; actual: number | null; target: number | null; percent: number | null };
  days: HistoryDay[];
  data_quality: { weekly_measurement_available: boolean };
  strategy: WeekStrategy | null;
}

/** A decision that was applied to the plan. */
export interface AppliedWeeklyDossier {
  /** The week that it judges. */
  source_week_key: string;
  /** The first day that it holds for. */
  target_week_key: string;
  headline: string;
  summary: string;
  nutrition_change: { before: KnownMacros | null; after: KnownMacros | null; why: string };
  training_change: { summary: string; why: string };
  what_happened: string[];
  kept_unchanged: string[];
  weekly_experiment: { action: string };
  confidence: { label: string };
}

/**
 * Keeps the order in which readRecords gives the weeks. Nothing here sorts them, merges two with
 * the same key or checks that the start comes before the end.
 */
export function readHistoryWeeks(value: unknown): WeeklyHistoryWeek[] {
  return readRecords(value).map((week) => {
    const measurements = readRecord(week.measurements);
    const macros = readRecord(week.macros);
    const steps = readRecord(week.steps);
    // The fallbacks differ on purpose between neighbours: unreadable days_with_steps becomes 0,
    // while unreadable actual steps stay null, as 0 would claim that nobody walked.
    return {
      week_key: readText(week.week_key),
      label: readText(week.label),
      start_ymd: readYmd(week.start_ymd),
      end_ymd: readYmd(week.end_ymd),
      is_current: week.is_current === true,
      measurements: {
        current: readBodyFields(measurements.current),
        deltas: readBodyFields(measurements.deltas),
        delta_from_plan_start: ifRecord(measurements.delta_from_plan_start, readBodyFields),
        delta_from_previous_checkin: ifRecord(measurements.delta_from_previous_checkin, readBodyFields),
      },
      macros: {
        confirmed_days: readLenientNumber(macros.confirmed_days) ?? 0,
        actual: readKnownMacros(macros.actual),
        target: readKnownMacros(macros.target),
        percent: readKnownMacros(macros.percent),
      },
      steps: {
        days_with_steps: readLenientNumber(steps.days_with_steps) ?? 0,
        actual: readLenientNumber(steps.actual),
        target: readLenientNumber(steps.target),
        percent: readLenientNumber(steps.percent),
      },
      days: readRecords(week.days).map(readHistoryDay),
      data_quality: {
        weekly_measurement_available: readRecord(week.data_quality).weekly_measurement_available === true,
      },
      strategy: ifRecord(week.strategy, readWeekStrategy),
    };
  });
}

/**
 * Texts and lists go through the text readers, and only the amounts before and after can be null.
 * A change whose "before" is missing therefore keeps its "why" and its "after".
 */
export function readDossiers(value: unknown): AppliedWeeklyDossier[] {
  return readRecords(value).map((dossier) => {
    const nutrition = readRecord(dossier.nutrition_change);
    const training = readRecord(dossier.training_change);
    return {
      source_week_key: readText(dossier.source_week_key),
      target_week_key: readText(dossier.target_week_key),
      headline: readText(dossier.headline),
      summary: readText(dossier.summary),
      nutrition_change: {
        before: ifRecord(nutrition.before, readKnownMacros),
        after: ifRecord(nutrition.after, readKnownMacros),
        why: readText(nutrition.why),
      },
      training_change: { summary: readText(training.summary), why: readText(training.why) },
      what_happened: readTexts(dossier.what_happened),
      kept_unchanged: readTexts(dossier.kept_unchanged),
      weekly_experiment: { action: readText(readRecord(dossier.weekly_experiment).action) },
      confidence: { label: readText(readRecord(dossier.confidence).label) },
    };
  });
}

/**
 * Reads one day of a week. The three step figures are read independently, so the percentage is the
 * service's own and is not worked out from steps and target.
 */
function readHistoryDay(day: JsonRecord): HistoryDay {
  const nutrition = readRecord(day.nutrition);
  return {
    ymd: readYmd(day.ymd),
    label: readText(day.label),
    nutrition: {
      macros: readKnownMacros(nutrition.macros),
      confirmed_items_count: readLenientNumber(nutrition.confirmed_items_count) ?? 0,
    },
    has_daily_checkin: day.has_daily_checkin === true,
    steps: readLenientNumber(day.steps),
    steps_target: readLenientNumber(day.steps_target),
    steps_percent: readLenientNumber(day.steps_percent),
  };
}

/**
 * Called through ifRecord alone, so it can count on a record. The explanation has its own reader
 * in weeklyDecision, which decides when it is null.
 */
function readWeekStrategy(strategy: JsonRecord): WeekStrategy {
  return {
    progress_strategy_explanation: readStrategyExplanation(strategy.progress_strategy_explanation),
    comparison_available: strategy.comparison_available === true,
    targets_changed: strategy.targets_changed === true,
    change_drivers: readTexts(strategy.change_drivers),
    targets_before: ifRecord(strategy.targets_before, readKnownMacros),
    targets_after: ifRecord(strategy.targets_after, readKnownMacros),
  };
}

/**
 * Names the four amounts one by one, so other keys of the record are dropped, and a new key in
 * Macros fails to compile here until it is read too.
 */
function readKnownMacros(value: unknown): KnownMacros {
  const { kcal, protein, fat, carbs } = readRecord(value);
  return {
    kcal: readLenientNumber(kcal),
    protein: readLenientNumber(protein),
    fat: readLenientNumber(fat),
    carbs: readLenientNumber(carbs),
  };
}

/**
 * Cuts a timestamp to its day: '2026-03-11T12:00:00+01:00' gives '2026-03-11'. It only cuts, with
 * no shift of time zone and no check, so a shorter text passes through as it is.
 */
const readYmd = (value: unknown) => readText(value).slice(0, 10);

/**
 * Keeps "absent" apart from "present but empty", which the readers alone would blur. Like readYmd
 * it is a const, so it may be called from the functions above but not while the module is still
 * loading.
 */
const ifRecord = <Value>(value: unknown, read: (record: JsonRecord) => Value): Value | null =>
  isRecord(value) ? read(value) : null;
