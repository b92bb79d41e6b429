import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { addDays, localToday } from '../localDay';
import {
  buildMembershipApplicationAnswers,
  fetchMembershipApplicationPreview,
  fetchMembershipLegalBundle,
  fetchMembershipReadiness,
  submitMembershipApplication,
  upsertMembershipProfile,
} from './membershipClient';

const READINESS = 'GET /membership/readiness/me';
const BUNDLE = 'GET /membership/legal-bundle';
const PREVIEW = 'POST /membership/application/preview';
const UPSERT = 'POST /membership/profile/upsert';
const APPLY = 'POST /membership/apply';

let service: TestService;
beforeEach(() => void (service = startService()));

const ANNA = { full_name: 'Иванова Анна', phone: '+79001234567', birth_date: '1990-03-12' };

const currentBundle = async () => (await fetchMembershipLegalBundle()).bundle_sha256;

const CALLS = {
  [READINESS]: () => fetchMembershipReadiness(),
  [BUNDLE]: () => fetchMembershipLegalBundle(),
  [PREVIEW]: (user_id: string) =>
    fetchMembershipApplicationPreview({
      user_id,
      full_name: 'Иванова Анна',
      phone: '',
      email: '',
      birth_date: null,
      correspondence_address: '',
      ...buildMembershipApplicationAnswers(),
      legal_bundle_sha256: 'first',
    }),
  [UPSERT]: (userId: string) => upsertMembershipProfile(userId, { phone: '+79001234567' }),
  [APPLY]: (userId: string) => submitMembershipApplication(userId, 'mreq_1_a', 'first', true),
};

test.each([
  [READINESS, 401, {}, /^membership_readiness_http_401$/],
  [BUNDLE, 200, { bundle_sha256: '', documents: [] }, /^membership_legal_bundle_unavailable$/],
  [PREVIEW, 200, { text: 'Прошу', document_links: {} }, /^membership_preview_http_200$/],
  [UPSERT, 502, 'Bad Gateway', /^membership_profile_http_502$/],
  [APPLY, 200, { ok: false }, /^membership_apply_http_200$/],
  [APPLY, 409, { detail: { code: 'revision_conflict', message: 'Устарело' } }, /409.*revision_conflict/],
] as const)('%s answered %i %j fails as %s', async (line, status, body, message) => {
  const { user_id } = await signIn(service);
  service.fault(line, { status, body });
  await expect(CALLS[line](user_id)).rejects.toThrow(message);
});

test('the documents are read without a token, and none is dropped for what it lacks', async () => {
  await signIn(service);
  service.tamper<{ documents: unknown[] }>(BUNDLE, (body) => ({
    ...body,
    documents: [null, body.documents[0]],
  }));
  expect((await fetchMembershipLegalBundle()).documents).toMatchObject([
    { title: 'Документ', content: '' },
    { title: 'Устав Кооператива', content: expect.stringContaining('Глава 25') },
  ]);
  expect(service.requests(BUNDLE)[0]?.headers).not.toHaveProperty('authorization');
});

test('an application names the documents that were accepted, and claims no income', async () => {
  const { user_id } = await signIn(service, 'guest');
  await service.control('POST /__control/membership/admission', { at_once: true });
  await upsertMembershipProfile(user_id, ANNA);
  const bundle = await currentBundle();
  expect(await submitMembershipApplication(user_id, 'mreq_1_a', bundle, true)).toEqual({
    auto_approved: true,
  });
  expect(await fetchMembershipReadiness()).toEqual({
    state: 'member_active',
    next_action: 'none',
    profile: { full_name: 'Иванова Анна', phone: '+7 900 123-45-67' },
  });

  const [request] = service.requests(APPLY);
  expect(request?.headers).toHaveProperty('authorization');
  expect(request?.body).toEqual({
    user_id,
    request_id: 'mreq_1_a',
    has_independent_income: false,
    receives_state_benefits: false,
    receives_pension: false,
    receives_scholarship: false,
    accept_all_terms: true,
    legal_bundle_sha256: bundle,
  });
});

test('the refusals that callers look for reach them as they were sent', async () => {
  await expect(fetchMembershipReadiness()).rejects.toThrow(/^user_auth_required$/);
  const { user_id } = await signIn(service);
  for (const line of [PREVIEW, APPLY] as const) {
    await expect(CALLS[line](user_id)).rejects.toThrow(/^membership_legal_bundle_revision_conflict$/);
  }
  await expect(submitMembershipApplication(user_id, 'mreq_1_a', await currentBundle(), true)).rejects.toThrow(
    'Active membership application already exists',
  );
  await expect(
    upsertMembershipProfile(user_id, { birth_date: addDays(localToday(), -15 * 365) }),
  ).rejects.toThrow('membership_age_restricted_under_16');
});

test.each([PREVIEW, UPSERT, APPLY] as const)(
  '%s is not sent once another member has signed in',
  async (line) => {
    const { user_id } = await signIn(service);
    await signIn(service, 'family');
    await expect(CALLS[line](user_id)).rejects.toThrow();
    expect(service.attempts(line)).toEqual([]);
  },
);
