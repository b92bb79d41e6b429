import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { revision, text } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { refuseStale, trainerAccess } from '../../world/coaching/access';
import { CONSENT_DOCUMENT, consentPayload } from '../../world/coaching/consent';
import { endLink } from '../../world/coaching/endLink';
import {
  consentOf,
  grant,
  linkOfWard,
  linksOfTrainer,
  SCOPES,
  setTrainerStatus,
  standingOf,
  startLink,
} from '../../world/coaching/links';
import { termsSummary } from '../../world/coaching/programTerms';
import { CONSENT_VERSION, rolePayload } from '../../world/coaching/role';
import type { Member } from '../../world/member';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const scopes = z.array(z.enum(SCOPES));

const common = z.strictObject({ request_id: requestId, base_revision: revision });

const roleCommandSchema = z.discriminatedUnion('action', [
  common.extend({ action: z.literal('activate'), consent_version: text }),
  common.extend({
    action: z.literal('connect'),
    consent_version: text,
    code: z.string(),
    connect_access: z.strictObject({ expected_trainer_id: text, document_version: text, scopes }).optional(),
  }),
  common.extend({ action: z.enum(['close', 'disconnect']) }),
]);

type RoleCommand = z.output<typeof roleCommandSchema>;
type Connection = Extract<RoleCommand, { action: 'connect' }>;

function connect(member: Member, { code, connect_access: access }: Connection) {
  const typed = code.trim().toUpperCase();
  const trainer = [...member.world.members.values()].find((each) => {
    const standing = standingOf(each);
    return standing.trainerStatus === 'active' && standing.code === typed;
  });
  if (!trainer) throw refusal(422, 'coaching_trainer_code_unknown');
  if (trainer === member) throw refusal(409, 'coaching_own_code');
  if (access && access.expected_trainer_id !== trainer.userId) {
    throw refusal(409, 'coaching_trainer_code_changed');
  }
  if (access) refuseStale(access.document_version, CONSENT_DOCUMENT);
  startLink(trainer, member, access?.scopes);
}

function changeRole(member: Member, command: RoleCommand) {
  refuseStale(command.base_revision, standingOf(member).revision);
  if ('consent_version' in command && command.consent_version !== CONSENT_VERSION) {
    throw refusal(409, 'coaching_consent_version_changed');
  }
  const { trainerStatus, isBlocked, mayNotReturn } = standingOf(member);
  const isTrainer = ['active', 'suspended'].includes(trainerStatus);
  const isJoining = command.action === 'activate' || command.action === 'connect';
  if (isJoining && isBlocked) throw refusal(403, 'coaching_access_denied');
  if (isJoining && isTrainer) throw refusal(409, 'coaching_trainer_already_active');
  if (isJoining && linkOfWard(member)) throw refusal(409, 'coaching_trainer_already_linked');
  switch (command.action) {
    case 'activate':
      if (mayNotReturn) throw refusal(409, 'coaching_activation_blocked');
      if (termsSummary(member).required) throw refusal(409, 'coaching_program_terms_required');
      return setTrainerStatus(member, 'active');
    case 'connect':
      return connect(member, command);
    case 'close':
      if (!isTrainer) throw refusal(409, 'coaching_trainer_not_active');
      linksOfTrainer(member).forEach(endLink);
      return setTrainerStatus(member, 'closed');
    case 'disconnect': {
      const link = linkOfWard(member);
      if (!link) throw refusal(409, 'coaching_not_linked');
      return endLink(link);
    }
  }
}

const readRole = route('GET /coaching', {}, ({ member }) => rolePayload(member));

const sendRoleCommand = route('POST /coaching', { body: roleCommandSchema }, ({ member, body }) =>
  applyOnce(member, body, () => {
    changeRole(member, body);
    return rolePayload(member);
  }),
);

const terminate = route(
  'POST /coaching/wards/:ward_id',
  {
    params: { ward_id: text },
    body: common.extend({ action: z.literal('disconnect'), reason: z.string() }),
  },
  ({ member, params, body }) =>
    applyOnce(member, body, () => {
      const { link } = trainerAccess(member, params.ward_id);
      refuseStale(body.base_revision, link.revision);
      const { length } = body.reason.trim();
      if (length < 3 || length > 500) throw refusal(422, 'coaching_reason_invalid');
      endLink(link);
      return rolePayload(member);
    }),
);

const readConsent = route('GET /coaching/data-consent', {}, ({ member }) => consentPayload(member));

const changeConsent = route(
  'POST /coaching/data-consent',
  {
    body: common.extend({
      link_id: text,
      action: z.enum(['grant', 'revoke']),
      scopes,
      document_version: text,
    }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const link = linkOfWard(member);
      if (!link) throw refusal(409, 'coaching_not_linked');
      refuseStale(body.link_id, link.id);
      refuseStale(body.base_revision, consentOf(member).revision);
      refuseStale(body.document_version, CONSENT_DOCUMENT);
      if ((body.action === 'revoke') !== (body.scopes.length === 0)) {
        throw refusal(422, 'coaching_scopes_invalid');
      }
      grant(member, body.scopes);
      return consentPayload(member);
    }),
);

export const coachingRoleArea: Area = {
  routes: coachingRoutes([readRole, sendRoleCommand, terminate, readConsent, changeConsent]),
};
