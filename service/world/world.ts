import { createHash } from 'node:crypto';
import { localDayAt, type LocalDay } from '@/lib/localDay';
import type { Member } from './member';
import type { Revisions } from './revisions';

export interface WorldOptions {
  /** The moment at which the world's clock starts; the machine's own unless given. */
  now?: string;
  seed?: string;
}

export interface Session {
  member: Member;
  signedInAtMs: number;
  /** The 401 code that the token meets from now on. */
  refusedWith?: string;
}

export interface World {
  readonly seed: string;
  readonly clock: ReturnType<typeof createClock>;
  /** The day the world was made. Seeded history counts from here, so that it stays put when the clock moves. */
  readonly firstDay: LocalDay;
  readonly revisions: Revisions;
  /** By e-mail address. */
  readonly members: Map<string, Member>;
  /** By token. */
  readonly sessions: Map<string, Session>;
  readonly parts: Map<string, unknown>;
  /** The prefix and hexadecimal digits; the same seed gives the same ids in the same order. */
  newId(prefix: string, digits?: number): string;
  sendCode(email: string, code: string): void;
}

/** Runs with the machine's clock, at a distance. Members live in the machine's time zone. */
function createClock() {
  let offsetMs = 0;
  const now = () => Date.now() + offsetMs;
  return {
    now,
    iso: () => new Date(now()).toISOString(),
    today: () => localDayAt(now()),
    set(moment: string) {
      offsetMs = Date.parse(moment) - Date.now();
    },
  };
}

export function createWorld(options: WorldOptions, revisions: Revisions, sendCode: World['sendCode']): World {
  const { now, seed = 'velmolab' } = options;
  const clock = createClock();
  if (now) clock.set(now);
  let idCount = 0;
  return {
    seed,
    clock,
    firstDay: clock.today(),
    revisions,
    members: new Map(),
    sessions: new Map(),
    parts: new Map(),
    newId: (prefix, digits = 16) =>
      prefix + createHash('sha256').update(`${seed}:${++idCount}`).digest('hex').slice(0, digits),
    sendCode,
  };
}

/** An area's own state in each world (or member), made when it is first asked for. */
export function partOf<Owner extends { parts: Map<string, unknown> }, State>(
  name: string,
  create: (owner: Owner) => State,
) {
  const stateOf = (owner: Owner): State => {
    if (!owner.parts.has(name)) owner.parts.set(name, create(owner));
    return owner.parts.get(name) as State;
  };
  return Object.assign(stateOf, { forget: (owner: Owner) => owner.parts.delete(name) });
}

export const worldPart = <State>(name: string, create: (world: World) => State) => partOf(name, create);
