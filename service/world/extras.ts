/** The people around the main accounts. They can be signed in too, but only their coaching has a past. */
import { TRAINERS } from './coaching/people/trainers';
import { WARDS } from './coaching/people/wards';
import type { Profile } from './profile';
import { profileOf } from './seededProfiles';

export interface Extra {
  account: string;
  /** Empty for whoever has not given one. */
  name: string;
  gender: 'М' | 'Ж';
  age: number;
  height: number;
  weight: number;
  goal: NonNullable<Profile['goal']['goal']>;
}

export const EXTRAS: Extra[] = [...TRAINERS, ...WARDS];

export const idOfExtra = ({ account }: Extra) => `usr_${account}`;

const byId = new Map(EXTRAS.map((extra) => [idOfExtra(extra), extra]));

export const extraWithId = (userId: string) => byId.get(userId);

export function profileOfExtra({ name, gender, age, height, weight, goal }: Extra): Profile {
  const waist = Math.round(0.45 * height + 0.5 * (weight - 0.4 * height));
  return profileOf({
    basic: { name, gender, age, height, weight },
    goal: { goal, experience: 'Новичок (1–2 года)' },
    measurements: { waist, hips: waist + 17, chest: waist + 14, neck: Math.round(0.43 * waist), biceps: 31 },
  });
}
