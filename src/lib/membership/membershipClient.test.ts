import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import {
  buildMembershipApplicationAnswers,
  fetchMembershipApplicationPreview,
  fetchMembershipLegalBundle,
  fetchMembershipReadiness,
  submitMembershipApplication,
  upsertMembershipProfile,
} from './membershipClient';
import { openMembershipEntry } from './openMembershipEntry';

const READINESS = 'GET /membership/readiness/me';
const BUNDLE = 'GET /membership/legal-bundle';
const PREVIEW = 'POST /membership/application/preview';
const UPSERT = 'POST /membership/profile/upsert';
const APPLY = 'POST /membership/apply';

let service: TestService;
beforeEach(() => void (service = startService()));

const answer = (line: Parameters<TestService['intercept']>[0], status: number, body: unknown) =>
  service.intercept(line, async () => new Response(JSON.stringify(body), { status }));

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
  [READINESS, 401, { detail: 'user_auth_required' }, /^user_auth_required$/],
  [READINESS, 401, undefined, /^membership_readiness_http_401$/],
  [BUNDLE, 200, { bundle_sha256: '', documents: [] }, /^membership_legal_bundle_unavailable$/],
  [PREVIEW, 200, { text: 'Прошу', document_links: {} }, /^membership_preview_http_200$/],
  [UPSERT, 502, 'Bad Gateway', /^membership_profile_http_502$/],
  [APPLY, 200, { ok: false }, /^membership_apply_http_200$/],
  [APPLY, 409, { detail: { code: 'revision_conflict', message: 'Устарело' } }, /409.*revision_conflict/],
] as const)('%s answered %i %j fails as %s', async (line, status, body, message) => {
  const { user_id } = await signIn(service);
  answer(line, status, body);
  await expect(CALLS[line](user_id)).rejects.toThrow(message);
});

test('the documents are read without a token, and none is dropped for what it lacks', async () => {
  await signIn(service);
  answer(BUNDLE, 200, { bundle_sha256: 'first', documents: [null, { title: 'Устав', content: 'Глава 1' }] });
  expect((await fetchMembershipLegalBundle()).documents).toMatchObject([
    { title: 'Документ', content: '' },
    { title: 'Устав', content: 'Глава 1' },
  ]);
  expect(service.requests(BUNDLE)[0]?.headers).not.toHaveProperty('authorization');
});

test('an application names the documents that were accepted, and claims no income', async () => {
  const { user_id } = await signIn(service);
  answer(APPLY, 200, { ok: true, auto_approved: true });
  expect(await CALLS[APPLY](user_id)).toEqual({ auto_approved: true });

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
    legal_bundle_sha256: 'first',
  });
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

const profile = (reason: string) => ({
  pathname: '/(tabs)/profile',
  params: { focus: 'registration', reason },
});

test.each([
  ['an active member', 'solo', 200, { state: ' MEMBER_ACTIVE ' }, '/membership'],
  ['an applicant', 'solo', 200, { state: 'application_submitted' }, profile('membership')],
  ['a member whose answer is empty', 'solo', 200, undefined, profile('membership')],
  ['a member whose read fails', 'solo', 500, {}, profile('membership')],
  ['a guest', null, 200, { state: 'member_active' }, profile('supply')],
])('where the entry into membership leads %s', async (_, who, status, body, destination) => {
  if (who) await signIn(service, who);
  answer(READINESS, status, body);
  const push = jest.fn();
  await openMembershipEntry({ push });
  expect(push.mock.calls).toEqual([[destination]]);
});
