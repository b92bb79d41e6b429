/*
 * Applies offers to a family's meals: a rebalanced remaining meal, or a meal rebuilt from stock.
 * Each route picks a sheet, shared or of one member's portion, and `applyOffers` writes the
 * accepted offers to it. Single offers run under `once`; the batch runs under `familyBatch` with a
 * stream and a base revision.
 */
import { z } from 'zod';
import { revision, text } from '../../frame/fields';
import { once } from '../../frame/once';
import { route, type Area } from '../../frame/route';
import { familyToWrite } from '../../world/family/family';
import { familyBatch } from '../../world/family/familyBatch';
import { slotSchema } from '../../world/foodLog';
import { applyOffers } from '../../world/offers/applyOffers';
import { familySheets, portionSheet, sharedSheet } from '../../world/offers/familySheets';
import { acceptanceFields, MOST_PATCHES_A_BATCH, planWriteFields } from '../patchFields';
import { mealFields, weekWrite } from '../weekFields';

/**
 * Keyed by stream, so a stream added to the body schema without a mode fails to compile at the
 * lookup.
 */
const MODES = { family_plan: 'family_base', family_member_projection: 'family_member_portion' } as const;

const directApply = z.object({ ...planWriteFields, ...acceptanceFields, planner: text });

/**
 * Builds both single routes. `once` is given the kind, the patch and its fingerprint instead of
 * the whole body, so other fields, such as `planner`, play no part in what it compares.
 */
const applyOne = (line: `POST /${string}`, kind: 'portions' | 'stock') =>
  route(line, { body: directApply }, ({ member, body }) =>
    once(member, body.request_id, [kind, body.patch_id, body.expected_before_fingerprint], () => {
      const sheet = familySheets(familyToWrite(member), member)[kind];
      // One offer goes in as a list of one, and the first patch is its result.
      return { ok: true, patch: applyOffers(sheet, kind, [body]).patches[0] };
    }),
  );

const rebuildBatch = z.object({
  ...weekWrite,
  mutation_contract_version: z.literal(1),
  mutation_stream: z.enum(['family_plan', 'family_member_projection']),
  base_revision: revision,
  expected_member_projection_revision: revision.nullable(),
  expected_inventory_revision: revision.nullable(),
  expected_member_day_log_revision: revision.nullable(),
  expected_global_revision: revision.nullable(),
  family_id: text,
  expected_family_id: text,
  plan_id: text.nullable(),
  planner: text,
  preview_id: text.nullable(),
  targets: z
    .array(
      z.object({
        ...acceptanceFields,
        ...mealFields,
        contract_preview_id: text.nullable(),
        meal_slot: slotSchema.nullable(),
      }),
    )
    .min(1)
    .max(MOST_PATCHES_A_BATCH),
});

const applyRebuildBatch = route(
  'POST /family/nutrition/inventory-today/rebuild/apply/batch',
  { body: rebuildBatch },
  ({ member, body }) => {
    const stream = body.mutation_stream;
    const isShared = stream === 'family_plan';
    // Each stream counts its own revisions. With `family_member_projection`, a `base_revision` of
    // 7 and a null projection revision, the base is 0, not 7; with `family_plan` it would be 7.
    const base = isShared ? body.base_revision : (body.expected_member_projection_revision ?? 0);
    const batch = { kind: 'plan.family.inventory_today.rebuild.apply.v1', stream, base };
    return familyBatch(member, body, batch, (family) => {
      // The sheet must match the stream, or a write counted against one revision would change the
      // other side's meals.
      const sheet = isShared ? sharedSheet(family) : portionSheet(family, member);
      // The base goes to `applyOffers` as well as to `familyBatch`, so both work from the same
      // revision.
      const { patches } = applyOffers(sheet, 'stock', body.targets, base);
      return {
        canonical: true,
        mutation_stream: stream,
        mode: MODES[stream],
        patches_count: patches.length,
        patches,
        delta: { kind: 'family_inventory_today_rebuild', revision_kind: stream, patches },
      };
    });
  },
);

export const familyPatchesArea: Area = {
  routes: [
    applyOne('POST /family/nutrition/remaining-meal/rebalance/apply', 'portions'),
    applyOne('POST /family/nutrition/inventory-today/rebuild/apply', 'stock'),
    applyRebuildBatch,
  ],
};
