/*
 * Shows a member the program terms and records their acceptance. Acceptance goes through only
 * while the terms are published, the version and hash sent back are those of the current document,
 * and both consents are given. The checks run in that order, inside `applyOnce`.
 */
import { z } from 'zod';
import { readPath } from '@/lib/read';
import { refusal } from '../../frame/answer';
import { text } from '../../frame/fields';
import { rewordingRefusals, route, type Area } from '../../frame/route';
import { acceptTerms, termsPayload } from '../../world/coaching/programTerms';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const readTerms = route('GET /coaching/program-terms', {}, ({ member }) => termsPayload(member));

const accept = route(
  'POST /coaching/program-terms',
  {
    body: z.strictObject({
      request_id: requestId,
      document_version: text,
      document_sha256: text,
      accepted: z.boolean(),
      instruction_accepted: z.boolean(),
    }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      const { document, published } = termsPayload(member);
      if (!published) throw refusal(409, 'coaching_program_terms_not_approved');
      // The hash is compared as well as the version, so a text altered under the same version
      // number still has to be read again.
      if (body.document_version !== document.version || body.document_sha256 !== document.sha256) {
        throw refusal(409, 'coaching_program_terms_changed');
      }
      if (!body.accepted || !body.instruction_accepted) {
        throw refusal(422, 'coaching_program_terms_consent_required');
      }
      acceptTerms(member);
      return termsPayload(member);
    }),
);

/**
 * A reused request id leaves this route as a 422 with a code of its own; other refusals pass
 * through untouched.
 */
const withOwnConflict = rewordingRefusals(accept, (refused) =>
  readPath(refused.answer.body, 'detail.code') === 'mutation_request_id_reused'
    ? refusal(422, 'coaching_program_terms_request_conflict')
    : refused,
);

export const coachingTermsArea: Area = { routes: coachingRoutes([readTerms, withOwnConflict]) };
