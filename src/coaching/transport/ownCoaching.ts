/** The signed-in member's own coaching record: read, accepted terms, changed roles, ended links. */
import { pathSegment } from '@/lib/api/pathSegment';
import { ownIdentity } from '@/lib/session/authSession';
import { coachingModeStore } from '../mode/coachingModeStore';
import type { CoachingRole } from '../mode/coachingRole';
import { send } from './send';

export interface RoleCommand {
  request_id: string;
  base_revision: number;
  /** A trainer activates and closes; a ward connects and disconnects. */
  action: 'activate' | 'connect' | 'close' | 'disconnect';
  consent_version?: string;
  /** The trainer's, to connect with. */
  code?: string;
  /** What the ward grants at once, when connecting from the directory. */
  connect_access?: { expected_trainer_id: string; document_version: string; scopes: string[] };
}

export interface WardTerminationCommand {
  action: 'disconnect';
  request_id: string;
  base_revision: number;
  reason: string;
}

/** As received: `decodeCoachingMode` judges it. Without an expected user the caller compares its `user_id`. */
export const readCoaching = (expectedUser?: string) =>
  send('', undefined, expectedUser) as Promise<CoachingRole>;

/** Reads the owner's programme terms; with a body, accepts them. */
export const programTermsRequest = (owner: string, body?: object) => send('program-terms', body, owner);

/** A command that has waited names its owner: it may not go out for whoever is signed in by now. */
export async function saveCoaching(command: RoleCommand, owner?: string): Promise<CoachingRole> {
  const userId = owner ?? (await ownIdentity());
  if (!userId) throw new Error('Войдите в аккаунт заново.');
  return changeRole(userId, '', command);
}

/** Ends the coaching of a ward, for the trainer who is signed in. */
export const removeCoachingWard = (ward: string, command: WardTerminationCommand, owner: string) =>
  changeRole(owner, `wards/${pathSegment(ward)}`, command);

/** A change whose answer was lost may have been made too, so the mode is read again in any case. */
const changeRole = (owner: string, path: string, command: object) =>
  send(path, command, owner).finally(() => coachingModeStore.invalidate(owner)) as Promise<CoachingRole>;
