/** What the service is told of the member, so that it can say how much they may take. */
import { normalizedAvoidFoods } from '@/lib/plan/planQuery';
import { type ProfileV2, profileOwner, toNum } from '@/lib/profile/profileRecord';
import { firstTextAt, readPath, readText, readTexts } from '@/lib/read';

/**
 * Keys have to be in lower case, because the goal is lowered before the lookup; one with a capital
 * would never match.
 */
const GOALS = new Map([
  ...['maintenance', 'maintain', 'поддержание'].map((word) => [word, 'maintenance'] as const),
  ...['cut', 'fatloss', 'похудение'].map((word) => [word, 'cut'] as const),
  ...['gain', 'mass', 'bulk', 'набор массы'].map((word) => [word, 'gain'] as const),
]);

const LEVELS = new Map([
  ['новичок', 'beginner'],
  ['средний', 'intermediate'],
  ['опытный', 'advanced'],
]);

/**
 * Unlike an experience, an unknown goal is not passed on: it gives null.
 */
export const normalizeGoalForApi = (goal: unknown) => GOALS.get(readText(goal).toLowerCase()) ?? null;

/** Words that we don't know go out as the member has them. */
export function normalizeExperienceForApi(experience: unknown): string | null {
  const text = readText(experience);
  const word = text.toLowerCase();
  // A code in any case goes out in lower case, "Beginner" as "beginner"; other unknown words keep
  // their capitals, and a blank text gives null.
  const isCode = [...LEVELS.values()].includes(word);
  return LEVELS.get(word) ?? ((isCode ? word : text) || null);
}

export function supplyProfileQuery(profile: ProfileV2) {
  const weightKg = toNum(profile.basic.weight) ?? 0;
  // Takes the first that is a list, even an empty one, so an empty top-level list hides the one
  // under food.
  const allergies = [profile.allergies, readPath(profile, 'food.allergies')].find(Array.isArray);
  // What is unknown becomes undefined, except the two lists. The goal is only lowered here, not
  // turned into a code.
  return {
    user_id: profileOwner(profile) || undefined,
    weight_kg: weightKg > 0 ? weightKg : undefined,
    goal: firstTextAt(profile, 'goal.goal', 'goal').toLowerCase() || undefined,
    experience: firstTextAt(profile, 'goal.experience', 'experience').toLowerCase() || undefined,
    religion: firstTextAt(profile, 'religion', 'food.religion') || undefined,
    avoid_foods: normalizedAvoidFoods(profile),
    allergies: readTexts(allergies),
  };
}
