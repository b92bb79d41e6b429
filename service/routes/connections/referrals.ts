/*
 * Gives a member the referral summary, read after the bank has been asked, and an invitation code
 * that is found from the member alone, not from the request's id.
 */
import { z } from 'zod';
import { route, type Area } from '../../frame/route';
import { invite, referralSummary } from '../../world/connections/benefits';
import { askBank } from '../../world/supply/settlement';

export const referralsArea: Area = {
  routes: [
    route('GET /referrals/account-v1/summary', {}, ({ member }) => {
      askBank(member);
      return referralSummary(member);
    }),
    route(
      'POST /referrals/account-v1/invitation',
      { body: z.strictObject({ request_id: z.uuidv4() }) },
      ({ member }) => ({ state: 'invitation', share_code: invite(member) }),
    ),
  ],
};
