/*
 * Reads a ward's nutrition day and saves new targets for it. The day edit joins the reading with a
 * command slot kept per ward; the command builder takes its ids and revisions from a day that was
 * read, and the slot sends the result.
 */
import { invalidateActivity } from '@/lib/coaching/activityInvalidation';
import { failureText } from '@/lib/failureText';
import type { LocalDay } from '@/lib/localDay';
import type { Macros } from '@/lib/nutrition/per100';
import { crypto } from '@/platform/crypto';
import { renewActivity } from '../activity/activityCache';
import type { TargetsCommand } from '../clients/createWorkspaceClient';
import type { WorkspaceReceipt } from '../clients/records/receipts';
import type { WardDayDetail } from '../clients/records/wardDay';
import { createCommandSlot } from '../commands/createCommandSlot';
import { coachingWorkspace } from '../transport/coachingClients';
import { createDayEdit } from '../kit/createDayEdit';

/** One for all days of a ward. */
export const targetsDelivery = createCommandSlot<TargetsCommand, WorkspaceReceipt, [ward: string]>({
  key: 'coaching.targets.pending.',
  isSound: ({ kind, ward_id, request_id }, _owner, ward) =>
    kind === 'targets' && ward_id === ward && typeof request_id === 'string',
  // The request id alone decides, so the same numbers entered twice make two different commands.
  standsFor: (waiting, given) => waiting.request_id === given.request_id,
  finalStatuses: [400, 401, 403, 409, 422],
  async send(command) {
    const receipt = await coachingWorkspace.save(command);
    // Comes after the await, so a save that is rejected leaves the activity as it was.
    invalidateActivity(command.ward_id);
    return receipt;
  },
  texts: { unreadable: 'Некорректная сохранённая команда.', saved: 'Цели сохранены.' },
});

export const createWardNutrition = (owner: string, ward: string, day: string) =>
  createDayEdit({
    owner,
    slot: targetsDelivery,
    scope: [ward],
    async read() {
      const detail = await coachingWorkspace.detail(ward, day, owner);
      // The cache is renewed under the owner's id, so only a day that is the owner's own may go
      // in. Somebody else's day is just returned.
      if (owner === ward) renewActivity(owner, day, detail);
      return detail;
    },
    wordFailure: (error) => failureText(error, 'Питание недоступно.'),
  });

/**
 * The target revision of the day that was read goes out as the base revision. Each call draws a
 * new request id, so a repeat of a waiting change has to use the kept command: one built anew
 * would not stand for it.
 */
export const targetsCommand = (
  { ward_id, target_revision, access }: WardDayDetail,
  effectiveDay: LocalDay,
  { kcal, protein, fat, carbs }: Macros,
): TargetsCommand => ({
  kind: 'targets',
  request_id: crypto.randomUuid(),
  ward_id,
  base_revision: target_revision,
  link_id: access.link_id,
  consent_revision: access.consent_revision,
  effective_day: effectiveDay,
  kcal,
  protein,
  fat,
  carbs,
});
