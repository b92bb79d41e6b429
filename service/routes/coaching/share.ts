/*
 * Routes for a member's money share: the balance and the returns asked from it, the bank details,
 * and the research package that is submitted for credit. The three writes of a member run inside
 * `applyOnce`, and each first compares a value the client read earlier with the current one. The
 * bank profile and the share carry separate revisions, so a revision taken from one says nothing
 * about the other. The control route sets balance, block and package amount directly, for a member
 * found by email.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text } from '../../frame/fields';
import { openRoute, route, type Area } from '../../frame/route';
import { memberByEmail } from '../../world/accounts';
import { refuseStale } from '../../world/coaching/access';
import { newRevision } from '../../world/coaching/links';
import {
  bankProfileOf,
  canReturn,
  isSoundBank,
  requestReturn,
  researchOf,
  researchPayload,
  shareOf,
  sharePayload,
  submitResearch,
  type BankDetails,
} from '../../world/coaching/share';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const common = { request_id: requestId, base_revision: revision };
const bankDetails = z.strictObject({
  recipient_name: z.string(),
  account_number: z.string(),
  bank_name: z.string(),
  bik: z.string(),
  correspondent_account: z.string(),
  bank_inn: z.string(),
  currency: z.string(),
});

function refuseUnsoundBank(details: BankDetails) {
  if (!isSoundBank(details)) throw refusal(422, 'coaching_bank_details_invalid');
}

const readShare = route('GET /coaching/share', {}, ({ member }) => sharePayload(member));

const readBank = route('GET /coaching/share/bank-profile', {}, ({ member }) => {
  const { revision: current, details } = bankProfileOf(member);
  return { revision: current, bank_details: details };
});

const saveBank = route(
  'POST /coaching/share/bank-profile',
  { body: z.strictObject({ ...common, bank_details: bankDetails }) },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      refuseStale(body.base_revision, bankProfileOf(member).revision);
      refuseUnsoundBank(body.bank_details);
      const saved = { revision: newRevision(member), details: body.bank_details };
      // The fields are written into the object that `bankProfileOf` hands out, so saving works
      // only while that is the stored record itself.
      Object.assign(bankProfileOf(member), saved);
      return { revision: saved.revision };
    }),
);

const askForReturn = route(
  'POST /coaching/share/returns',
  { body: z.strictObject({ ...common, amount_minor: z.int(), bank_details: bankDetails }) },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const share = shareOf(member);
      // Staleness is checked before anything else, so a client with an old view is told so before
      // it hears about a block, the bank details or the amount.
      refuseStale(body.base_revision, share.revision);
      if (share.isBlocked) throw refusal(409, 'coaching_share_return_blocked');
      refuseUnsoundBank(body.bank_details);
      if (!canReturn(member, body.amount_minor)) throw refusal(422, 'coaching_share_amount_invalid');
      return requestReturn(member, body.amount_minor, body.bank_details);
    }),
);

const readResearch = route('GET /coaching/research/current', {}, ({ member }) => researchPayload(member));

const submit = route(
  'POST /coaching/research/submit',
  { body: z.strictObject({ request_id: requestId, preview_sha256: z.string() }) },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const { current } = researchPayload(member);
      // The hash of the preview does the work of a revision here: the member submits exactly the
      // package they were shown, and a package that has changed since is refused.
      refuseStale(body.preview_sha256, current.preview_sha256);
      if (!current.can_submit) throw refusal(409, 'coaching_research_below_threshold');
      return submitResearch(member);
    }),
);

const kopecks = z.int().min(0);

/** What the fund and the package that is filling hold; `blocked` stops returns. */
const setFund = openRoute(
  'POST /__control/coaching/fund',
  {
    body: z.strictObject({
      email: text.default('trainer'),
      balance_minor: kopecks.optional(),
      package_minor: kopecks.optional(),
      blocked: z.boolean().optional(),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    const share = shareOf(member);
    // Defaults replace only omitted fields, so a balance of 0 or a block of false is applied as
    // sent.
    const { balance_minor: balance = share.balance, blocked: isBlocked = share.isBlocked } = body;
    Object.assign(share, { balance, isBlocked, revision: newRevision(member) });
    researchOf(member).amount = body.package_minor ?? researchOf(member).amount;
    return { ...sharePayload(member), research: researchPayload(member) };
  },
);

export const coachingShareArea: Area = {
  routes: coachingRoutes([readShare, readBank, saveBank, askForReturn, readResearch, submit]),
  controls: [setFund],
};
