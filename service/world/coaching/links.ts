/** Who trains whom, and what a ward lets the trainer see. */
import { addDays } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { idOfExtra } from '../extras';
import { memberPart, type Member } from '../member';
import { worldPart, type World } from '../world';
import { TRAINERS } from './people/trainers';
import { seededWard, WARDS } from './people/wards';

/**
 * The order matters: `grant` stores scopes in this order.
 */
export const SCOPES = [
  'profile.read',
  'training.read',
  'training.assign',
  'contact.read',
  'food.read',
  'food.assign',
  'measurements.read',
  'photos.read',
] as const;

export type Scope = (typeof SCOPES)[number];

/**
 * Ended links stay in the list with `endedAt` set. `trainer` and `ward` are the member objects
 * themselves, and lookups compare them by identity.
 */
export interface CoachingLink {
  id: string;
  trainer: Member;
  ward: Member;
  revision: number;
  since: string;
  endedAt?: string;
  /** The trainer's private name and sign for the ward. */
  alias: { name: string; icon: string; revision: number };
}

export const newRevision = ({ world }: Member) => world.revisions.start();

interface Standing {
  /** Of the whole role, links included. */
  revision: number;
  trainerStatus: 'none' | 'active' | 'suspended' | 'closed';
  /** What future wards type in. */
  code: string;
  /** The cooperative has closed the trainers' section to the member; the share fund stays open. */
  isBlocked: boolean;
  mayNotReturn: boolean;
}

const NO_TRAINER = { trainerStatus: 'none', code: '' } as const;

/**
 * The main trainer has a fixed code, the seeded trainers bring their own, and everybody else
 * starts without a status or a code.
 */
function seededStanding(member: Member): Pick<Standing, 'trainerStatus' | 'code'> {
  if (member.role === 'trainer') return { trainerStatus: 'active', code: 'VELMO-38' };
  const trainer = TRAINERS.find((each) => idOfExtra(each) === member.userId);
  if (!trainer) return NO_TRAINER;
  return { trainerStatus: trainer.state === 'suspended' ? 'suspended' : 'active', code: trainer.code };
}

export const standingOf = memberPart('coachingStanding', (member): Standing => ({
  revision: newRevision(member),
  isBlocked: false,
  mayNotReturn: false,
  ...seededStanding(member),
}));

/**
 * Links are stored apart from the standing, so whoever starts or ends one must call this for both
 * sides to keep the role's revision in step.
 */
export const raiseRole = (member: Member) => (standingOf(member).revision = newRevision(member));

/** What the ward has granted to the present trainer. */
export const consentOf = memberPart('coachingConsent', (member): { revision: number; scopes: Scope[] } => ({
  revision: newRevision(member),
  scopes: member.role === 'ward' ? [...SCOPES] : [...(seededWard(member)?.scopes ?? [])],
}));

/**
 * Replaces the earlier grant instead of adding to it; an empty list withdraws everything.
 * Filtering `SCOPES` removes duplicates and fixes the order: food.read, profile.read, food.read
 * becomes profile.read, food.read.
 */
export function grant(member: Member, scopes: Scope[]) {
  Object.assign(consentOf(member), {
    revision: newRevision(member),
    scopes: SCOPES.filter((scope) => scopes.includes(scope)),
  });
}

const MAIN_WARDS = [
  { account: 'ward', alias: 'Марина, вечер', icon: 'dumbbell', hasLeft: false },
  { account: 'ward2', alias: '', icon: '', hasLeft: false },
];

function seededLinks(world: World): CoachingLink[] {
  // `world.members` is keyed by email, while the seeds name user ids, hence this second map.
  // Without the main trainer there are no links at all, and a ward who is missing is skipped.
  const members = new Map([...world.members.values()].map((member) => [member.userId, member]));
  const trainer = members.get('usr_trainer');
  if (!trainer) return [];
  return [...MAIN_WARDS, ...WARDS].flatMap(({ account, alias, icon, hasLeft }) => {
    const ward = members.get(`usr_${account}`);
    if (!ward) return [];
    return [
      {
        id: `link_${account}`,
        trainer,
        ward,
        revision: newRevision(ward),
        since: ward.createdAt,
        endedAt: hasLeft ? `${addDays(world.firstDay, -3)}T12:00:00.000Z` : undefined,
        alias: { name: alias, icon, revision: newRevision(ward) },
      },
    ];
  });
}

/** Ended ones included. */
export const linksOf = worldPart('coachingLinks', seededLinks);

/**
 * Comparing the object also rules out another account that has since taken the same email.
 */
const isHere = (member: Member) => member.world.members.get(member.email) === member;

const runningLinks = (world: World) =>
  linksOf(world).filter(({ endedAt, trainer, ward }) => !endedAt && isHere(trainer) && isHere(ward));

/** A suspended trainer's link stays, but gives no rights and makes nobody coached. */
export const isInForce = ({ trainer }: CoachingLink) => standingOf(trainer).trainerStatus === 'active';

/**
 * At most one is expected, since `startLink` refuses a second. It may belong to a suspended
 * trainer; use `linkInForce` where rights depend on it.
 */
export const linkOfWard = (ward: Member) => runningLinks(ward.world).find((link) => link.ward === ward);

export const linksOfTrainer = (trainer: Member) =>
  runningLinks(trainer.world).filter((link) => link.trainer === trainer);

export function linkInForce(ward: Member): CoachingLink | undefined {
  const link = linkOfWard(ward);
  return link && isInForce(link) ? link : undefined;
}

export function startLink(trainer: Member, ward: Member, scopes: Scope[] = []): CoachingLink {
  // Asks for a running link, not one in force, so the ward of a suspended trainer must end that
  // link before starting another.
  if (linkOfWard(ward)) throw refusal(409, 'coaching_trainer_already_linked');
  const link: CoachingLink = {
    id: ward.world.newId('link_'),
    trainer,
    ward,
    revision: newRevision(ward),
    since: ward.world.clock.iso(),
    alias: { name: '', icon: '', revision: newRevision(ward) },
  };
  linksOf(ward.world).push(link);
  // Overwrites whatever scopes the ward held before, so a new trainer inherits none of them.
  // Without a `scopes` argument the link starts with no access.
  grant(ward, scopes);
  for (const member of [trainer, ward]) raiseRole(member);
  return link;
}

export function setTrainerStatus(trainer: Member, status: Standing['trainerStatus']) {
  const standing = standingOf(trainer);
  standing.trainerStatus = status;
  // An existing code survives suspension and return; a new one is made only when the code is still
  // empty.
  if (status === 'active') standing.code ||= trainer.world.newId('VELMO-', 6).toUpperCase();
  // The wards are included because the trainer's status decides whether their links are in force.
  for (const member of [trainer, ...linksOfTrainer(trainer).map(({ ward }) => ward)]) raiseRole(member);
}
