/*
 * Shared steps for the plan tests: reading a plan through either of two routes, saving a profile
 * and listing the food of a week. The reads and the save are requests to a test service, so a test
 * sees what a client would get.
 */
import type { TestService } from '@testing/startService';
import type { PlanPayload } from '../world/plan/planPayload';
import type { Profile } from '../world/profile';
import { seededProfile } from '../world/seededProfiles';

/** A Wednesday. For the seeded accounts it is day 2 of week 2. */
export const NOW = '2025-03-19T09:00:00+01:00';

export type ProfileChange = { [Section in keyof Profile]?: Partial<Profile[Section]> };

export function readSnapshot(service: TestService, who = 'solo', heldTag?: string | null) {
  const query = 'scope=personal&week_index=0&auto_week=1&planner=v2&view=mobile_plan';
  // Null and undefined both send no If-None-Match, so the result of headers.get('ETag') can be
  // passed on as it is.
  const headers: Record<string, string> = heldTag ? { 'If-None-Match': heldTag } : {};
  return service.call(who, `GET /v2/plan/snapshot?${query}`, undefined, headers);
}

export async function readPlan(
  service: TestService,
  who = 'solo',
  query = 'auto_week=1',
): Promise<PlanPayload> {
  return (await service.call(who, `GET /plan?user_id=${service.member(who).userId}&${query}`)).body;
}

/** Saves solo's profile with those changes as the profile of `who`. */
export async function saveProfile(service: TestService, who: string, change: ProfileChange) {
  // Merges one level deep: { basic: { weight: 77 } } replaces the weight and keeps the rest of
  // basic.
  const sections = Object.entries(seededProfile('solo') ?? {}).map(([name, section]) => [
    name,
    { ...section, ...change[name as keyof Profile] },
  ]);
  const body = { user_id: service.member(who).userId, ...Object.fromEntries(sections) };
  expect((await service.call(who, 'POST /profile/upsert', body)).status).toBe(200);
}

export const itemsOf = (plan: PlanPayload) =>
  plan.week_plan.flatMap((day) => day.meals.flatMap((meal) => meal.items));
