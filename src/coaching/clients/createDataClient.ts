import { pathSegment } from '@/lib/api/pathSegment';
import { isRecord, type JsonRecord, readRecord, readText, readTexts } from '@/lib/read';
import { type CoachingSend, INVALID_REPLY, soundReply } from './coachingSend';
import { readRevision } from './records/figures';

const CONSENT_DOCUMENT = 'coaching_data_access_v1';
const PROFILE_SCHEMA = 'coaching_profile_projection_v1';

/** What a member lets their trainer see and do. */
export interface DataAccessConsent {
  revision: number;
  scopes: string[];
  document_version: typeof CONSENT_DOCUMENT;
  document_text: string;
  /** The trainer in force, null without one. */
  link: { link_id: string; trainer_id: string } | null;
}

export interface DataAccessCommand {
  request_id: string;
  link_id: string;
  base_revision: number;
  action: 'grant' | 'revoke';
  /** The whole new set, empty when revoking. */
  scopes: string[];
  document_version: string;
}

/** A ward's profile for the trainer, who can't change it. `profileRows` words it. */
export interface WardProfileProjection {
  ward_id: string;
  /** `gender`, `age`, `height`, `weight`, each perhaps absent. */
  basic: JsonRecord;
  goal: { goal?: unknown };
}

export function createDataClient(send: CoachingSend) {
  return {
    /** The consent in force; with a command, the one in force after it. */
    async consent(command?: DataAccessCommand): Promise<DataAccessConsent> {
      const reply = soundReply(await send('data-consent', command), isConsent, INVALID_REPLY);
      const link = readRecord(reply.link);
      return {
        revision: readRevision(reply.revision),
        scopes: readTexts(reply.scopes),
        document_version: CONSENT_DOCUMENT,
        document_text: readText(reply.document_text),
        link: reply.link ? { link_id: readText(link.link_id), trainer_id: readText(link.trainer_id) } : null,
      };
    },

    async profile(wardId: string): Promise<WardProfileProjection> {
      const reply = soundReply(
        await send(`wards/${pathSegment(wardId)}/profile`),
        ({ schema_version, ward_id, editable, basic, goal }) =>
          schema_version === PROFILE_SCHEMA &&
          ward_id === wardId &&
          editable === false &&
          isRecord(basic) &&
          isRecord(goal),
        INVALID_REPLY,
      );
      return { ward_id: wardId, basic: readRecord(reply.basic), goal: readRecord(reply.goal) };
    },
  };
}

function isConsent({ revision, scopes, document_text, document_version, link }: JsonRecord): boolean {
  const { link_id, trainer_id } = readRecord(link);
  return (
    Number.isSafeInteger(revision) &&
    Array.isArray(scopes) &&
    typeof document_text === 'string' &&
    document_version === CONSENT_DOCUMENT &&
    (link === null || Boolean(readText(link_id) && readText(trainer_id)))
  );
}
