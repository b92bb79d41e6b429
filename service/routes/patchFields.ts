/*
 * Zod field sets for requests about a plan: what a client may echo of its profile, what it sends
 * to accept a patch, and what names the plan and week to write. Nothing here reads or changes
 * state.
 */
import { z } from 'zod';
import { requestId, text } from '../frame/fields';
import { weekIndexField } from './planFields';

export const MOST_PATCHES_A_BATCH = 12;

const word = z.string().nullable();
const figure = z.number().nullable();

/** Checked, then ignored, as in a read of the plan: the stored profile decides. */
export const planParams = z
  .object({
    goal: z.string(),
    weight_kg: z.number(),
    auto_week: z.number(),
    planner: z.string(),
    allergies: z.array(z.string()),
    religion: word,
    avoid_foods: z.array(z.string()),
    food_style: z.string(),
    days_per_week: figure,
    experience: word,
    equipment: word,
    returning: word,
    training_days_pref: word,
    strength_focus_enabled: z.boolean().nullable(),
    strength_exercise_id: word,
    strength_knows_current_level: z.boolean().nullable(),
    strength_current_weight_kg: figure,
    strength_current_extra_weight_kg: figure,
    strength_current_reps: figure,
    strength_goal_weight_kg: figure,
    strength_goal_extra_weight_kg: figure,
    strength_goal_reps: figure,
  })
  .partial();

/**
 * Acceptance needs the key idempotency_key even when its value is null, and checks only the length
 * of the fingerprint, 8 to 128 characters.
 */
export const acceptanceFields = {
  patch_id: text,
  expected_before_fingerprint: z.string().min(8).max(128),
  idempotency_key: word,
};

export const planWriteFields = { request_id: requestId, plan_id: word, week_index: weekIndexField };
