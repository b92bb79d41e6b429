/*
 * Handles a member's path into and out of membership. Contact details are saved first, the
 * statement can be previewed against the current legal bundle, and an application is then filed
 * from the stored contact. It either waits for a decision or is approved at once, depending on a
 * switch kept per world. The control routes set that switch, decide on a member directly and bring
 * out a new edition of the documents.
 */
import { z } from 'zod';
import { ageFromBirthDate } from '@/lib/birthDate';
import { textRefusal } from '../frame/answer';
import { DONE } from '../frame/controls';
import { text, ymd } from '../frame/fields';
import { once } from '../frame/once';
import { openRoute, refusingInText, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { saveProfile } from '../world/baseline';
import { legalBundle, legalEditionOf } from '../world/membership/legalBundle';
import {
  admissionsOf,
  changeContact,
  decide,
  fileApplication,
  isMemberState,
  MEMBER_STATES,
  membershipOf,
  withMemberRecord,
} from '../world/membership/membership';
import { profileRecord, readinessRecord, statusRecord } from '../world/membership/records';
import { DOCUMENT_LINKS, statementText } from '../world/membership/statement';
import type { World } from '../world/world';

const MIN_AGE = 16;

const own = { user_id: text };

/**
 * The phone is either empty or 7 followed by ten digits, with an optional plus in front. The empty
 * string is allowed here and in birth_date so that an unfinished profile can be saved; apply is
 * where the gaps are refused.
 */
const person = {
  full_name: z.string(),
  phone: z.string().regex(/^(\+?7\d{10})?$/),
  email: z.string(),
  birth_date: ymd.or(z.literal('')).nullable(),
  correspondence_address: z.string(),
};

const address = {
  address_line: z.string(),
  city: z.string(),
  postal_code: z.string().nullable(),
  country: z.string(),
};

const terms = {
  has_independent_income: z.boolean(),
  receives_state_benefits: z.boolean(),
  receives_pension: z.boolean(),
  receives_scholarship: z.boolean(),
  legal_bundle_sha256: text,
};

/**
 * An age of 15 is refused and 16 passes. A birth date that yields no age passes too, so a caller
 * that needs the date must ask for it separately, as apply does.
 */
function checkAge(world: World, birthDate: string | null | undefined) {
  const age = ageFromBirthDate(birthDate ?? '', world.clock.today());
  if (age !== null && age < MIN_AGE) throw textRefusal(422, 'membership_age_restricted_under_16');
}

/**
 * The client sends back the hash of the documents it displayed. If that is not the current bundle,
 * the request stops with a conflict, so nobody agrees to a text that has since been replaced.
 */
function checkBundle(world: World, sha256: string) {
  if (sha256 !== legalBundle(world).bundle_sha256)
    throw textRefusal(409, 'membership_legal_bundle_revision_conflict');
}

/**
 * Every field but user_id may be left out. user_id is taken off before the rest is passed on, so
 * it does not end up among the contact changes.
 */
const upsert = route(
  'POST /membership/profile/upsert',
  {
    body: z
      .object({ ...person, ...address })
      .partial()
      .extend(own),
  },
  ({ world, member, body: { user_id: _, ...changes } }) => {
    // Runs before changeContact, so a birth date that is refused is not stored.
    checkAge(world, changes.birth_date);
    changeContact(member, changes);
    // The plan counts with the age.
    if (changes.birth_date && member.profile) saveProfile(member, withMemberRecord(member, member.profile));
    return profileRecord(member);
  },
);

/**
 * Builds the text from the request body alone, which carries both the person and the terms and is
 * therefore passed twice. Nothing is filed or saved.
 */
const preview = route(
  'POST /membership/application/preview',
  { body: z.object({ ...own, ...person, ...terms }) },
  ({ world, body }) => {
    checkBundle(world, body.legal_bundle_sha256);
    return {
      contract: 'membership_application_preview_v1',
      text: statementText(body, body),
      document_links: DOCUMENT_LINKS,
      legal_bundle_sha256: body.legal_bundle_sha256,
    };
  },
);

const apply = route(
  'POST /membership/apply',
  {
    body: z.object({
      ...own,
      ...terms,
      request_id: text.startsWith('mreq_'),
      income_statement: text.optional(),
      accept_all_terms: z.boolean(),
    }),
  },
  // The id alone makes a repeat: the app keeps it when the documents or the answers change between attempts.
  ({ world, member, body }) =>
    once(member, body.request_id, 'application', () => {
      // Everything from here to fileApplication is a check, so a refusal files nothing. Their
      // order decides which message a request with several faults gets: outdated documents come
      // first, missing contact details last.
      const { state, contact } = membershipOf(member);
      checkBundle(world, body.legal_bundle_sha256);
      checkAge(world, contact.birth_date);
      if (isMemberState(state) || state === 'application_submitted') {
        throw textRefusal(409, 'Active membership application already exists');
      }
      if (!body.accept_all_terms) throw textRefusal(422, 'Примите все условия.');
      // The details come from the stored contact, not from this request, so they must have been
      // saved through upsert beforehand. Empty strings count as missing.
      if (!contact.full_name || !contact.birth_date || !contact.phone) {
        throw textRefusal(422, 'Укажите ФИО, дату рождения и телефон.');
      }
      const { application_id } = fileApplication(member, body);
      const { atOnce } = admissionsOf(world);
      // The application is filed first and approved second, so an immediate approval also leaves
      // an application that can be read later.
      if (atOnce) decide(member, 'member_active');
      return { ok: true, auto_approved: atOnce, application_id };
    }),
);

const readText = route(
  'GET /membership/application/:id/text',
  { params: { id: text } },
  ({ member, params }) => {
    // Searches the member's own applications only, so the id of someone else's gets the same 404
    // as an unknown one.
    const filed = membershipOf(member).applications.find((each) => each.application_id === params.id);
    if (!filed) throw textRefusal(404, 'Заявление не найдено.');
    return { application_id: filed.application_id, text: filed.text };
  },
);

const close = route('POST /membership/close', { body: z.object({ ...own, reason: text }) }, ({ member }) => {
  decide(member, 'guest');
  // An explicit false, unlike the undefined that setState leaves when listed_as_member is not
  // sent.
  membershipOf(member).listedAsMember = false;
  return { ok: true };
});

/** Approves ("member_active"), rejects, suspends or excludes. */
const setState = openRoute(
  'POST /__control/membership',
  {
    body: z.strictObject({
      email: text,
      state: z.enum(MEMBER_STATES),
      member_id: text.optional(),
      reason: text.optional(),
      listed_as_member: z.boolean().optional(),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    decide(member, body.state, body);
    // Assigned on every call: leaving the field out clears an earlier true or false.
    membershipOf(member).listedAsMember = body.listed_as_member;
    return profileRecord(member);
  },
);

/**
 * refusingInText wraps the member-facing routes through the map at the end; the control routes are
 * not wrapped.
 */
export const membershipArea: Area = {
  routes: [
    route('GET /membership/readiness/me', {}, ({ member }) => readinessRecord(member)),
    route('GET /membership/status/:user_id', { params: own }, ({ member }) => statusRecord(member)),
    route('GET /membership/profile/:user_id', { params: own }, ({ member }) => profileRecord(member)),
    openRoute('GET /membership/legal-bundle', {}, ({ world }) => legalBundle(world)),
    upsert,
    preview,
    apply,
    readText,
    close,
  ].map(refusingInText),
  controls: [
    setState,
    openRoute(
      'POST /__control/membership/admission',
      { body: z.strictObject({ at_once: z.boolean() }) },
      ({ world, body }) => {
        // Applies to applications filed from now on; those already waiting are not decided here.
        admissionsOf(world).atOnce = body.at_once;
        return DONE;
      },
    ),
    openRoute('POST /__control/membership/new-documents', {}, ({ world }) => {
      // The number is raised before the bundle is read, so the answer carries the hash that
      // checkBundle will compare with from now on.
      legalEditionOf(world).number += 1;
      return { bundle_sha256: legalBundle(world).bundle_sha256 };
    }),
  ],
  describe: (member) => ({ membership: membershipOf(member) }),
};
