/*
 * Lets a member accept patches that the service has offered: a route for each kind of offer, and
 * one for a batch of `stock` offers. They meet in `writePatches`, which applies the offers through
 * `once` under the request id, so that a repeat gets the first reply and not a second write. A
 * queued request carries contract version 1 and a base revision; a direct one carries neither.
 */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { requestId, revision, text } from '../frame/fields';
import { once } from '../frame/once';
import { receiptReply } from '../frame/receipt';
import { route, type Area } from '../frame/route';
import type { Member } from '../world/member';
import { applyOffers, type Acceptance } from '../world/offers/applyOffers';
import { personalSheet } from '../world/offers/mealSheet';
import type { OfferKind } from '../world/offers/offer';
import type { PatchPayload } from '../world/offers/patchPayload';
import { acceptanceFields, MOST_PATCHES_A_BATCH, planParams, planWriteFields } from './patchFields';

/**
 * Typed over `OfferKind`, so a new kind does not compile until it has a receipt kind.
 */
const RECEIPT_KINDS: Record<OfferKind, string> = {
  dish: 'plan.recipe_patch.apply.v1',
  portions: 'plan.remaining_meal.rebalance.apply.v1',
  stock: 'plan.inventory_today.rebuild.apply.v1',
};

/**
 * A base without the version fails here. The version without a base passes, and `writePatches`
 * refuses it with a code of its own.
 */
const patchApply = planParams
  .extend({
    user_id: text,
    ...planWriteFields,
    ...acceptanceFields,
    mutation_contract_version: z.literal(1).optional(),
    base_revision: revision.optional(),
  })
  .refine((body) => body.base_revision === undefined || body.mutation_contract_version === 1, {
    message: 'A base_revision comes with mutation_contract_version 1',
  });

type Envelope = Pick<
  z.output<typeof patchApply>,
  'request_id' | 'mutation_contract_version' | 'base_revision'
>;

/**
 * `describe` runs inside the first write, so what it adds is part of the reply that a repeat gets
 * back.
 */
function writePatches(
  member: Member,
  kind: OfferKind,
  { request_id: id, mutation_contract_version: version, base_revision: base }: Envelope,
  accepted: Acceptance[],
  describe: (patches: PatchPayload[]) => object,
) {
  if (version && base === undefined) throw refusal(422, 'base_revision_required');
  // The base is left out of the content, since the repeat branch below compares it and answers
  // with its own code.
  const content = {
    kind,
    patches: accepted.map((sent) => [sent.patch_id, sent.expected_before_fingerprint]),
  };
  return once(
    member,
    id,
    content,
    () => {
      // `base` is undefined for a direct write. The patches are split off here and reach the
      // answer through `describe`, not through the receipt facts.
      const { patches, ...step } = applyOffers(personalSheet(member), kind, accepted, base);
      const facts = { requestId: id, kind: RECEIPT_KINDS[kind], ownerId: member.userId, ...step };
      const reply = receiptReply(member, { ...facts, stream: 'personal_plan' });
      return { ...reply, mutation_contract_version: version, ...describe(patches) };
    },
    (first) => {
      // A direct write left no version in its reply, which is settled before bases are compared.
      // After a first write on base 7, a queued repeat on 7 gets that reply and one on 9 is
      // refused. A direct repeat skips both checks.
      if (version && !first.mutation_contract_version) throw refusal(409, 'legacy_mutation_receipt_missing');
      if (version && first.base_revision !== base) throw refusal(422, 'mutation_request_id_reused');
      return first;
    },
  );
}

/** The outbox reads `delta.patch`; a screen that writes directly reads `patch`. */
const applyOne = (line: `POST /${string}`, kind: OfferKind) =>
  route(line, { body: patchApply }, ({ member, body }) =>
    writePatches(member, kind, body, [body], ([patch]) => ({
      delta: { patch },
      patch: body.mutation_contract_version ? undefined : patch,
    })),
  );

/**
 * The base is optional in this schema too, so a batch without one is refused with the same code as
 * a single patch.
 */
const applyRebuildBatch = route(
  'POST /plan/inventory-today/rebuild/apply/batch',
  {
    body: z.object({
      user_id: text,
      request_id: requestId,
      mutation_contract_version: z.literal(1),
      base_revision: revision.optional(),
      mutations: z.array(patchApply).min(1).max(MOST_PATCHES_A_BATCH),
    }),
  },
  ({ member, body }) => {
    // One child that names another user refuses the whole batch before anything is written.
    if (body.mutations.some((child) => child.user_id !== member.userId)) {
      throw refusal(403, 'foreign_user_forbidden');
    }
    return writePatches(member, 'stock', body, body.mutations, (patches) => ({ delta: { patches } }));
  },
);

export const planPatchesArea: Area = {
  routes: [
    applyOne('POST /plan/recipe-patch/apply', 'dish'),
    applyOne('POST /plan/remaining-meal/rebalance/apply', 'portions'),
    applyOne('POST /plan/inventory-today/rebuild/apply', 'stock'),
    applyRebuildBatch,
  ],
};
