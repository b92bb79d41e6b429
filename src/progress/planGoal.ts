import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { readText } from '@/lib/read';

/** What the plan is for. */
export type ProgressMode = 'cut' | 'gain' | 'recomp' | 'maintain';

/** The member's goal in the profile's words, or empty. */
export const safeGoal = (profile: ProfileV2) => readText(profile.goal.goal);

/** The first match wins. */
const MODES: [ProgressMode, RegExp][] = [
  ['cut', /суш|похуд|cut|loss|deficit/i],
  ['gain', /набор|gain|bulk|surplus/i],
  ['recomp', /рекомп|recomp/i],
];

export function inferMode(goal: string): ProgressMode {
  return MODES.find(([, words]) => words.test(goal))?.[0] ?? 'maintain';
}

const MODE_NAMES: Record<ProgressMode, string> = {
  maintain: 'поддержание',
  cut: 'снижение веса',
  gain: 'набор массы',
  recomp: 'рекомпозиция',
};

export const formatModeRu = (mode: ProgressMode) => MODE_NAMES[mode];
