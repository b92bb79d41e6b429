/*
 * Reads and saves profiles, for a member with a token or a guest without one. `ownerOf` settles
 * which it is, and its null sends the rest to the guest profiles kept for the world. Both routes
 * answer with the training days in force laid over a member's stored profile, so saving has to
 * tell those days from a new choice.
 */
import { z } from 'zod';
import { refusal } from '../frame/answer';
import { memberBehind } from '../frame/authorization';
import { text } from '../frame/fields';
import { openRoute, type Area } from '../frame/route';
import { planBaselineState, saveProfile } from '../world/baseline';
import { guestProfilesOf, isFreeGuestId } from '../world/guests';
import type { Member } from '../world/member';
import { withMemberRecord } from '../world/membership/membership';
import { forgetChosenTrainingDays, withDaysInForce } from '../world/plan/weekTurn';
import { profileSchema, type Profile } from '../world/profile';
import type { World } from '../world/world';

const headers = { authorization: z.string().optional() };

/** Null for a guest, who may read and write the profile of a free guest id without a token. */
function ownerOf(world: World, userId: string, authorization: string | undefined): Member | null {
  // A caller who sends a token is checked as a member, even for a free guest id.
  if (!authorization && isFreeGuestId(world, userId)) return null;
  const member = memberBehind(world, authorization);
  if (member.userId !== userId) throw refusal(403, 'foreign_user_forbidden');
  return member;
}

function profileAnswer(userId: string, stored: Profile, member: Member | null) {
  const profile = member ? withDaysInForce(member, stored) : stored;
  return {
    profile: { version: 2, user_id: userId, ...profile, basic: { user_id: userId, ...profile.basic } },
    plan_baseline_state: member ? planBaselineState(member) : undefined,
  };
}

const readProfile = openRoute('GET /profile/:user_id', { params: { user_id: text }, headers }, (call) => {
  const userId = call.params.user_id;
  const member = ownerOf(call.world, userId, call.headers.authorization);
  // A member who has no profile yet gets `exists: false`, as an unknown guest does.
  const profile = member
    ? member.profile && withMemberRecord(member, member.profile)
    : guestProfilesOf(call.world).get(userId);
  return profile ? { exists: true, ...profileAnswer(userId, profile, member) } : { exists: false };
});

const upsertProfile = openRoute(
  'POST /profile/upsert',
  { headers, body: z.object({ user_id: text, ...profileSchema.shape }) },
  (call) => {
    const { user_id: userId, ...profile } = call.body;
    const member = ownerOf(call.world, userId, call.headers.authorization);
    // Suppose '0,2,4' is stored while '1,3,5' is in force. If '1,3,5' comes back, nothing was
    // chosen: '0,2,4' stays stored and the days in force hold. If '0,5' comes, the chosen days are
    // forgotten and '0,5' is saved. This must run before `saveProfile`, while the old profile is
    // still there to compare.
    if (member?.profile) {
      const { goal } = withDaysInForce(member, member.profile);
      if (goal.training_days_pref !== profile.goal.training_days_pref) forgetChosenTrainingDays(member);
      else profile.goal.training_days_pref = member.profile.goal.training_days_pref;
    }
    if (member) saveProfile(member, profile);
    else guestProfilesOf(call.world).set(userId, profile);
    // Lays the days in force on again, so the caller sees '1,3,5' even where '0,2,4' was kept.
    return profileAnswer(userId, profile, member);
  },
);

export const profileArea: Area = {
  routes: [readProfile, upsertProfile],
  // Gives the stored profile as it is, without the days in force.
  describe: (member) => ({ profile: member.profile, plan_baseline_state: planBaselineState(member) }),
};
