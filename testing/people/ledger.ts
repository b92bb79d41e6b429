import { parseJson, readRecord, readText } from '@/lib/read';
import { disk } from '@/platform/keyValueStore.memory';
import type { Member } from '@service/world/member';
import { membershipOf } from '@service/world/membership/membership';
import { strengthOf } from '@service/world/strength';
import type { World } from '@service/world/world';

/** Somebody with the phone in hand: a member, or whoever uses it between two sessions. */
type Person = object;

interface Entry {
  by: Person;
  what: 'form' | 'girth' | 'goal';
  begun: number;
  /** When the app said that it was saved, or that it wasn't. */
  ended: number;
  isSaved: boolean;
}

/** Each entry's figure and text hold its number, so that it is known again wherever it turns up. */
const WAIST_CM = 40;
const GOAL_KG = 20;
export const girthOf = (entry: number) => ({ waist: WAIST_CM + entry });
export const goalOf = (entry: number) =>
  ({ enabled: true, exercise_id: 'squat_barbell', goal_weight_kg: GOAL_KG + entry, goal_reps: 5 }) as const;
export const formOf = (entry: number) => ({
  name: `Имя ${entry}`,
  correspondenceAddress: `Дом ${entry}`,
  allergies: [`Еда ${entry}`],
});

/** The entries that an account holds, each with the place where it stands. */
function entriesIn(member: Member): [place: string, entry: number][] {
  const { profile } = member;
  const { contact } = membershipOf(member);
  const numberIn = (text: unknown) => /\d+$/.exec(readText(text))?.[0] ?? NaN;
  const found = {
    name: numberIn(profile?.basic.name),
    allergy: numberIn(profile?.dietary.allergies[0]),
    girth: (profile?.measurements.waist ?? NaN) - WAIST_CM,
    goal: (strengthOf(member).goal?.goal_weight_kg ?? NaN) - GOAL_KG,
    fullName: numberIn(contact.full_name),
    address: numberIn(contact.correspondence_address),
  };
  return Object.entries(found)
    .map(([place, entry]): [string, number] => [place, Number(entry)])
    .filter(([, entry]) => !Number.isNaN(entry));
}

function ensure(holds: unknown, promise: string, evidence: unknown): asserts holds {
  if (!holds) throw new Error(`${promise}: ${JSON.stringify(evidence)}`);
}

/** Who entered what, kept apart from the app so that it can be held against the service. */
export function createLedger(world: World) {
  const entries: Entry[] = [];
  /** Every account there has been, with the people whose entries may be in it. */
  const accounts = new Map<Member, Person[]>();
  let guest: Person = {};
  let isSessionOpen = false;
  /** The guest who is signing in, and whose own a new account then is. */
  let founder: Person | undefined;
  let now = 0;

  function signedIn(): Member | undefined {
    const { user_id } = readRecord(parseJson(disk.entries.get('velmo.auth.session')));
    return [...accounts.keys()].findLast(({ userId }) => userId === user_id);
  }

  /** Call it often: the next guest is somebody else. */
  function look() {
    for (const member of world.members.values()) {
      if (accounts.has(member)) continue;
      const former = [...accounts].find(([{ userId }]) => userId === member.userId);
      ensure(!former || former[1].includes(founder ?? {}), 'An account got the id of another', member.userId);
      accounts.set(member, founder ? [member, founder] : [member]);
    }
    const isOpen = signedIn() !== undefined;
    if (isSessionOpen && !isOpen) guest = {};
    isSessionOpen = isOpen;
  }

  function begin(what: Entry['what']) {
    look();
    entries.push({ by: signedIn() ?? guest, what, begun: ++now, ended: Infinity, isSaved: false });
    return entries.length - 1;
  }

  function end(entry: number, isSaved: boolean) {
    Object.assign(entries[entry]!, { ended: ++now, isSaved });
  }

  /** Gives the kinds of entries that have arrived. */
  function check(): string[] {
    look();
    const arrived: string[] = [];
    for (const [member, people] of accounts) {
      for (const [place, at] of entriesIn(member)) {
        const entry = entries[at];
        ensure(entry && people.includes(entry.by), "Somebody else's reached an account", {
          account: member.email,
          place,
          at,
        });
        arrived.push(`${entry.what} of a ${entry.by === member ? 'member' : 'guest'}`);
        const lost = entries.findIndex(
          ({ by, what, begun, isSaved }) =>
            by === member && what === 'girth' && place === 'girth' && isSaved && begun > entry.ended,
        );
        ensure(lost < 0, 'A saved change was lost', { account: member.email, lost, at });
      }
    }
    return arrived;
  }

  function beginSignIn() {
    look();
    founder = signedIn() ? undefined : guest;
    return { isGuest: founder !== undefined };
  }

  return { entries, look, signedIn, beginSignIn, begin, end, check };
}
