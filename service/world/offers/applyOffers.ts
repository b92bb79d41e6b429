import { refusal } from '../../frame/answer';
import { refuseStaleBase } from '../../frame/receipt';
import type { MealSheet, SheetChange } from './mealSheet';
import { idempotencyKeyOf, isDish, marksOf, offersOf, targetOf, type Offer, type OfferKind } from './offer';
import { patchPayload } from './patchPayload';

/** How a phone names an offer that it takes. */
export interface Acceptance {
  patch_id: string;
  expected_before_fingerprint: string;
  idempotency_key?: string | null;
}

const conflict = (code: string) => refusal(409, code, 'План изменился. Обнови экран.');

function findOffer(sheet: MealSheet, kind: OfferKind, sent: Acceptance) {
  const offer = offersOf(sheet.member).get(sent.patch_id);
  const target = offer?.kind === kind && targetOf(sheet, offer);
  if (!target) throw conflict('patch_contract_not_found');
  return { offer, sent, ...target };
}

/**
 * All of the offers or none, in one revision. A direct write has no `base`.
 * Each check is made of every offer before the next, since the app acts on the first code that holds.
 */
export function applyOffers(sheet: MealSheet, kind: OfferKind, accepted: Acceptance[], base?: number) {
  const found = accepted.map((sent) => findOffer(sheet, kind, sent));
  function refuseIf(code: string, holds: (one: (typeof found)[number]) => boolean | undefined) {
    if (found.some(holds)) throw conflict(code);
  }
  // Only with its own word does the meal editor withdraw a rebuild that it has sent directly.
  const isDirectRebuild = kind === 'stock' && base === undefined;
  refuseIf(
    isDirectRebuild ? 'inventory_today_rebuild_meal_already_confirmed' : 'meal_already_confirmed',
    ({ offer, meal }) => sheet.isEaten(offer.day, meal),
  );
  if (base !== undefined) refuseStaleBase(base, sheet.revision());
  refuseIf('expected_before_fingerprint_mismatch', ({ offer, sent, place, meal }) =>
    [sent.expected_before_fingerprint, sheet.fingerprint({ place, meal })].some(
      (print) => print !== offer.fingerprint,
    ),
  );
  refuseIf(
    'active_plan_patch_for_meal_exists',
    ({ offer, meal }) =>
      offer.applied || isDish(meal) || found.filter((other) => other.meal === meal).length > 1,
  );
  refuseIf(
    'idempotency_key_mismatch',
    ({ offer, sent }) => !!sent.idempotency_key && sent.idempotency_key !== idempotencyKeyOf(offer),
  );
  refuseIf(
    'inventory_today_rebuild_not_today',
    ({ offer }) => kind === 'stock' && offer.day < sheet.member.world.clock.today(),
  );

  const offers = found.map(({ offer }) => offer);
  const patches = offers.map((offer) => patchPayload(sheet, offer));
  const baseRevision = sheet.revision();
  sheet.change(offers.map(changeBy));
  for (const offer of offers) offer.applied = true;
  return { baseRevision, newRevision: sheet.revision(), patches };
}

function changeBy(offer: Offer): SheetChange {
  const marks = marksOf(offer);
  const items = offer.items.map((item) => ({ ...item, marks: { ...item.marks, ...marks.item } }));
  return { place: offer.place, items, swaps: offer.swaps, marks: marks.meal };
}
