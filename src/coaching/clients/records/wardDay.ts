import type { Macros } from '@/lib/nutrition/per100';
import {
  type JsonRecord,
  readLenientNumber,
  readRecord,
  readRecords,
  readText,
  readTexts,
  readWholeNumber,
} from '@/lib/read';
import { type CoachingWorkout, readCoachingWorkout } from './coachingWorkout';
import { type KnownMacros, readKnownMacros, readMacros, readRevision } from './figures';

export interface WardFood {
  name: string;
  grams: number | null;
  macros: KnownMacros;
}

/** One member's day as the coaching area knows it; what the caller may not see is empty or null. */
export interface WardDayDetail {
  ward_id: string;
  day: string;
  access: {
    /** What the caller may do, such as "food.assign". */
    scopes: string[];
    link_id: string | null;
    consent_revision: number | null;
  };
  /** The trainer's own name for the member. */
  alias: string;
  alias_revision: number;
  icon: string;
  phone: string;
  relationship_revision: number | null;
  targets: Macros | null;
  target_revision: number;
  /** Eaten and confirmed. */
  actual: Macros | null;
  percentages: KnownMacros;
  food: WardFood[];
  workouts: CoachingWorkout[];
  /** As sent: `coachedNutrition` judges it. */
  assigned_nutrition: JsonRecord;
}

export interface WardRosterCard {
  user_id: string;
  full_name: string;
  alias: string;
  icon: string;
  phone: string;
  /** Empty without access to the member's training. */
  training_status: string;
  percentages: KnownMacros;
  revision: number;
}

export interface WardRosterPage {
  items: WardRosterCard[];
  /** Empty on the last page. */
  next_cursor: string;
}

export function readWardDay(reply: JsonRecord): WardDayDetail {
  const access = readRecord(reply.access);
  return {
    ward_id: readText(reply.ward_id),
    day: readText(reply.day),
    access: {
      scopes: readTexts(access.scopes),
      link_id: readText(access.link_id) || null,
      consent_revision: readWholeNumber(access.consent_revision),
    },
    alias: readText(reply.alias),
    alias_revision: readRevision(reply.alias_revision),
    icon: readText(reply.icon),
    phone: readText(reply.phone),
    relationship_revision: readWholeNumber(reply.relationship_revision),
    targets: readMacros(reply.targets),
    target_revision: readRevision(reply.target_revision),
    actual: readMacros(reply.actual),
    percentages: readKnownMacros(reply.percentages),
    food: readRecords(reply.food).map((entry) => ({
      name: readText(entry.name),
      grams: readLenientNumber(entry.grams),
      macros: readKnownMacros(entry.macros),
    })),
    workouts: readRecords(reply.workouts).map(readCoachingWorkout),
    assigned_nutrition: readRecord(reply.assigned_nutrition),
  };
}

export function readRosterPage(reply: JsonRecord): WardRosterPage {
  return {
    items: readRecords(reply.items).map((card) => ({
      user_id: readText(card.user_id),
      full_name: readText(card.full_name),
      alias: readText(card.alias),
      icon: readText(card.icon),
      phone: readText(card.phone),
      training_status: readText(card.training_status),
      percentages: readKnownMacros(card.percentages),
      revision: readRevision(card.revision),
    })),
    next_cursor: readText(reply.next_cursor),
  };
}
