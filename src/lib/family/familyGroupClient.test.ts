/*
 * Runs the family group calls against a service started anew before each test. Signing in decides
 * who the following calls act as, so the order of sign-ins and calls is the scenario itself: a
 * code has to be read while its own family's member is signed in. Outcomes are checked through a
 * later `getMyFamily`, or through the requests the service recorded.
 */
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { readPath, readText } from '../read';
import {
  createFamilyGroup,
  getMyFamily,
  joinFamily,
  leaveFamily,
  previewFamilyInvite,
  regenerateFamilyInvite,
  removeFamilyMember,
} from './familyGroupClient';

let service: TestService;

beforeEach(() => {
  service = startService();
});

const inviteCodeOf = (answer: unknown) => readText(readPath(answer, 'family.group.invite_code'));

test('one member founds a family, another looks at the invitation, joins and leaves', async () => {
  await signIn(service, 'solo');
  // The blank title is trimmed to nothing, so the default one is sent, and the preview below has
  // to show it.
  const code = inviteCodeOf(await createFamilyGroup('  '));

  await signIn(service, 'ward');
  expect(await previewFamilyInvite(` ${code} `)).toMatchObject({ family_preview: { title: 'Моя семья' } });
  await joinFamily(` ${code} `);
  expect(await getMyFamily()).toMatchObject({ has_family: true, viewer: { is_owner: false } });
  await leaveFamily();
  expect(await getMyFamily()).toMatchObject({ has_family: false });
});

test("a renewed code retires the old one, and the refusal is in the service's words", async () => {
  await signIn(service, 'family');
  const oldCode = inviteCodeOf(await getMyFamily());
  await regenerateFamilyInvite();
  await expect(previewFamilyInvite(oldCode)).rejects.toMatchObject({
    status: 404,
    message: expect.stringMatching(/[а-я]/),
  });
});

test('the head removes a member by an id that cannot lead to another address', async () => {
  await signIn(service, 'family');
  // Refused before anything is sent, so it is missing from the recorded paths below. `../x?` does
  // go out, but with its slash and question mark encoded it stays one path segment.
  await expect(removeFamilyMember('..')).rejects.toThrow('invalid_path_segment');
  await removeFamilyMember('../x?');
  await removeFamilyMember('fmb_family2');

  expect(service.requests('POST /family').map(({ path }) => path)).toEqual([
    '/family/members/..%2Fx%3F/remove',
    '/family/members/fmb_family2/remove',
  ]);
  expect(await getMyFamily()).toMatchObject({ family: { members: [{ user_id: 'usr_family' }] } });
});
