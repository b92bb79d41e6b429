import type { LocalDay } from '@/lib/localDay';
import type { Profile } from './profile';
import { partOf, type World } from './world';

export type AccountName = 'solo' | 'ward' | 'ward2' | 'trainer' | 'family' | 'family2' | 'guest';

/** Whoever has an account, whether or not they have joined the cooperative. */
export interface Member {
  readonly world: World;
  readonly userId: string;
  readonly accountId: string;
  email: string;
  readonly role: AccountName | 'extra' | 'newcomer';
  readonly createdAt: string;
  /** Null until one has been saved. */
  profile: Profile | null;
  /** First day of plan week 0; null until the member has started the plan. */
  planStartDay: LocalDay | null;
  personalRevision: number;
  readonly parts: Map<string, unknown>;
}

/** An area's own state for each member, made when it is first asked for and gone with the account. */
export const memberPart = <State>(name: string, create: (member: Member) => State) => partOf(name, create);

/** Called by every write that changes the member's personal plan. */
export function raisePersonalRevision(member: Member): number {
  member.personalRevision = member.world.revisions.after(member.personalRevision);
  return member.personalRevision;
}
