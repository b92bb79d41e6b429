import { isRecord, readText } from '@/lib/read';

/** The service's coaching record of one member, as received. */
export interface CoachingRole {
  user_id: string;
  /** Grows with every change of the record. */
  revision: number;
  /** The member's own standing as a trainer. */
  trainer_status: 'none' | 'active' | 'suspended' | 'closed';
  /** The trainer to whom the member is linked as a ward. */
  trainer_id: string | null;
  /** The trainer whose coaching is in force now. */
  effective_trainer_id: string | null;
  ward_list: unknown[];
  exit_requests: unknown[];
  section_blocked: boolean;
  activation_blocked: boolean;
  /** An active trainer's, which a ward enters to connect. */
  code?: string;
  consent_text: string;
  consent_version: string;
  program_terms: {
    /** Whoever becomes a trainer, or sends a package, must accept the present edition first. */
    required: boolean;
    published: boolean;
    accepted: boolean;
  };
}

/** What a member's role means for what they see. */
export interface CoachingMode {
  mode: 'coached' | 'independent' | 'unknown';
  /** Inactive: linked to a trainer whose coaching is not in force. */
  relation: 'effective' | 'inactive' | 'none' | 'unknown';
  role: CoachingRole;
}

const TRAINER_STATUSES: unknown[] = ['none', 'active', 'suspended', 'closed'];

const isFilledText = (value: unknown): value is string => typeof value === 'string' && readText(value) !== '';

/** Throws for a record that is unsound or another member's. */
export function decodeCoachingMode(role: unknown, userId: string): CoachingMode {
  if (!isSoundRole(role, userId)) {
    throw new Error('Не удалось подтвердить состояние тренерской программы.');
  }
  if (!('effective_trainer_id' in role)) return { mode: 'unknown', relation: 'unknown', role };
  const { effective_trainer_id: trainerId, trainer_id: linkedId } = role;
  if (trainerId === null) return { mode: 'independent', relation: linkedId ? 'inactive' : 'none', role };
  if (isFilledText(trainerId) && trainerId !== userId && trainerId === linkedId) {
    return { mode: 'coached', relation: 'effective', role };
  }
  throw new Error('Не удалось подтвердить действующую связь с тренером.');
}

function isSoundRole(role: unknown, userId: string): role is CoachingRole {
  return (
    isRecord(role) &&
    userId !== '' &&
    role.user_id === userId &&
    Number.isSafeInteger(role.revision) &&
    Number(role.revision) >= 0 &&
    TRAINER_STATUSES.includes(role.trainer_status) &&
    (role.trainer_id === null || isFilledText(role.trainer_id)) &&
    Array.isArray(role.ward_list) &&
    Array.isArray(role.exit_requests)
  );
}
