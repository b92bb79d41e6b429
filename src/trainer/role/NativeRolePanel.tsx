import type { CoachingRole } from '@/coaching/mode/coachingRole';
import type { RoleCommand } from '@/coaching/transport/ownCoaching';
import { AppText } from '@/ui/AppText';

export interface NativeRolePanelProps {
  data: CoachingRole;
  /** With the record as it is after a confirmed change. */
  onSaved: (role: CoachingRole) => void;
  /** The record on the screen is no longer true. */
  onRefresh: () => void;
  initiallyOpen?: boolean;
  /** The one whose confirmation is open at once. */
  initialAction?: RoleCommand['action'];
}

/** Where a member joins or leaves the trainer programme, or their trainer. */
export function NativeRolePanel({ data }: NativeRolePanelProps) {
  return <AppText>{data.trainer_status === 'active' ? 'Вы тренер' : 'Тренерская программа'}</AppText>;
}
