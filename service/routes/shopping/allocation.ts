/*
 * Works out how a week's plan can change to use the food in stock. A personal preview computes an
 * allocation and returns it. Applying one computes it afresh, goes on only if the preview id still
 * matches, and hands the offers to the personal sheet. The family route only previews, and returns
 * a contract for each offer instead of changing anything.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { requestId, revision, text } from '../../frame/fields';
import { once } from '../../frame/once';
import { receiptReply } from '../../frame/receipt';
import { route, type Area } from '../../frame/route';
import { familyToWrite, refuseAllButOwner } from '../../world/family/family';
import { familyWeekFacts } from '../../world/family/familyWeekPayload';
import { memberPart, type Member } from '../../world/member';
import { applyOffers } from '../../world/offers/applyOffers';
import { sharedSheet } from '../../world/offers/familySheets';
import { personalSheet } from '../../world/offers/mealSheet';
import { patchPayload } from '../../world/offers/patchPayload';
import { allocateWeek, weekPreviewPayload } from '../../world/offers/weekAllocation';
import { hasPlan } from '../../world/plan/planWeeks';
import { MOST_PATCHES_A_BATCH } from '../patchFields';
import { weekIndexField } from '../planFields';

const MOST_PERSONAL_PATCHES = 32;

const week = z.object({
  week_index: weekIndexField,
  planner: text,
  response_view: z.literal('mobile_compact'),
});
const personalWeek = week.extend({ user_id: text, request_id: requestId });
const application = personalWeek.extend({ preview_id: text, base_revision: revision });

/** By preview id. Each press of the button has a request id of its own, so only the preview tells a repeat. */
const appliedPreviewsOf = memberPart(
  'appliedPreviews',
  () => new Map<string, ReturnType<typeof applyOffers>>(),
);

/**
 * Shared by preview and apply, so both compute with the same sheet and the same limit of patches;
 * a different limit in one of them could yield different offers for the same week. A member
 * without a plan is refused before the sheet is built.
 */
function personalAllocation(member: Member, weekIndex: number) {
  if (!hasPlan(member)) throw refusal(422, 'profile_weight_required', 'Укажи вес в профиле.');
  const sheet = personalSheet(member);
  return { sheet, allocation: allocateWeek(sheet, weekIndex, MOST_PERSONAL_PATCHES) };
}

/**
 * Nothing is kept from the preview on the server, so the allocation is computed again from the
 * present state. The client's preview id serves only to show that it saw this same result.
 */
function applyPreview(member: Member, body: z.output<typeof application>) {
  const { sheet, allocation } = personalAllocation(member, body.week_index);
  const { previewId, offers, days } = allocation;
  if (previewId !== body.preview_id) throw refusal(409, 'inventory_week_preview_stale');
  if (offers.length === 0) {
    // With no offers there are two answers: one day with a blocker is enough for the macro guard,
    // and only a week without blockers counts as having no changes.
    const isUnsafe = days.some(({ blockers }) => blockers.length > 0);
    throw refusal(409, isUnsafe ? 'inventory_week_macro_guard' : 'inventory_week_no_changes');
  }
  const accepted = offers.map((offer) => ({
    patch_id: offer.id,
    expected_before_fingerprint: offer.fingerprint,
  }));
  return applyOffers(sheet, 'stock', accepted, body.base_revision);
}

const previewPersonal = route(
  'POST /nutrition/food-inventory/week/preview',
  { body: personalWeek },
  ({ member, body }) => {
    const { sheet, allocation } = personalAllocation(member, body.week_index);
    return weekPreviewPayload(sheet, allocation);
  },
);

const applyPersonal = route(
  'POST /nutrition/food-inventory/week/apply',
  { body: application },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      // A preview applied before gives back its stored result and never reaches the stale check.
      // If applying throws, nothing is stored, so a later press tries again.
      const applied = appliedPreviewsOf(member).get(body.preview_id) ?? applyPreview(member, body);
      appliedPreviewsOf(member).set(body.preview_id, applied);
      // The patches are split off so that they go out under delta and stay out of the receipt's
      // own facts.
      const { patches, ...step } = applied;
      const facts = {
        requestId: body.request_id,
        kind: 'plan.personal.inventory_week.apply.v1',
        ownerId: member.userId,
      };
      return { ...receiptReply(member, { ...facts, ...step, stream: 'personal_plan' }), delta: { patches } };
    }),
);

/** The family applies these contracts through its rebuild batch. */
const previewFamily = route(
  'POST /family/nutrition/food-inventory/week/preview',
  { body: week },
  ({ member, body }) => {
    const family = familyToWrite(member);
    // Even the preview is for the owner alone, since its contracts are meant for writing.
    refuseAllButOwner(family, member);
    const sheet = sharedSheet(family);
    const allocation = allocateWeek(sheet, body.week_index, MOST_PATCHES_A_BATCH);
    const { family_id, plan_id, week_key, week_index, family_dependency_fence } = familyWeekFacts(
      family,
      member,
      body.week_index,
    );
    return {
      ...weekPreviewPayload(sheet, allocation),
      family_id,
      plan_id,
      week_key,
      week_index,
      family_dependency_fence,
      apply_contracts: allocation.offers.map((offer) => patchPayload(sheet, offer)),
    };
  },
);

export const allocationArea: Area = { routes: [previewPersonal, applyPersonal, previewFamily] };
