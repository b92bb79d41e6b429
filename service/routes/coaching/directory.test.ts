import { randomUUID } from 'node:crypto';
import { network } from '@/platform/http.memory';
import { startService, type TestService } from '@testing/startService';
import { NOW } from '../plan.fixture';

let service: TestService;
beforeEach(() => {
  service = startService({ now: NOW });
});

const get = async (who: string, path = '') =>
  (await service.call(who, `GET /coaching/directory${path}`)).body;
const post = (who: string, path: string, body: object) =>
  service.call(who, `POST /coaching/directory${path}`, {
    request_id: randomUUID(),
    base_revision: 0,
    ...body,
  });

const question = (trainer = 'usr_trainer2') => ({
  inquiry_id: randomUUID(),
  trainer_id: trainer,
  channel: 'telegram',
  contact: '@olga',
  message: '',
  terms_version: 'trainer_directory_v1',
});

const listed = (filter: string) => get('solo', `?offset=0&${filter}`);

test('the list is found by name, sorted and filtered, and leaves out who is hidden or suspended', async () => {
  const all = await listed('q=&sort=rating&min_rating=0&with_reviews=false');
  expect(all).toMatchObject({ items: { length: 10 }, next_offset: 10 });
  const ratings = all.items.map(({ rating }: { rating: number }) => rating);
  expect(ratings).toEqual(ratings.toSorted((a: number, b: number) => b - a));
  const found = await listed(`q=${encodeURIComponent(' ЕЛКИНА')}&sort=rating&min_rating=4&with_reviews=true`);
  expect(found).toMatchObject({ items: [{ display_name: 'Софья Ёлкина' }], next_offset: null });
  for (const name of ['Басов', 'Котов']) {
    const q = encodeURIComponent(name);
    expect((await listed(`q=${q}&sort=reviews&min_rating=0&with_reviews=false`)).items).toEqual([]);
  }
});

test('an inquiry sent twice is one, and the reply with the code leads to that trainer', async () => {
  const sent = { request_id: randomUUID(), ...question() };
  const first = await post('family', '/inquiries', sent);
  expect((await post('family', '/inquiries', sent)).body).toMatchObject({ ...first.body, replayed: true });
  expect((await post('family', '/inquiries', question())).body.error).toBe(
    'coaching_inquiry_already_pending',
  );

  const reply = { message: 'Начнём в среду.', channel: 'telegram', contact: '@anna', include_code: true };
  const action = {
    inquiry_id: sent.inquiry_id,
    base_revision: first.body.revision,
    action: 'accepted',
    reply,
  };
  expect((await post('trainer', '/inquiries/action', action)).status).toBe(403);
  expect((await post('family', '/inquiries/action', action)).status).toBe(403);
  expect((await post('trainer2', '/inquiries/action', action)).status).toBe(200);
  const late = { ...action, action: 'cancelled', reply: undefined };
  expect((await post('family', '/inquiries/action', late)).body.error).toBe(
    'coaching_inquiry_already_resolved',
  );

  const [answered] = (await get('family', '/inquiries?offset=0')).items;
  expect(answered).toMatchObject({ status: 'accepted', reply_code: 'T-77' });
  const role = (await service.call('family', 'GET /coaching')).body;
  const consent = (await service.call('family', 'GET /coaching/data-consent')).body;
  const connected = await service.call('family', 'POST /coaching', {
    request_id: randomUUID(),
    base_revision: role.revision,
    action: 'connect',
    code: answered.reply_code,
    consent_version: role.consent_version,
    connect_access: {
      expected_trainer_id: answered.trainer_id,
      document_version: consent.document_version,
      scopes: ['food.read', 'food.assign', 'measurements.read'],
    },
  });
  expect(connected.body).toMatchObject({ effective_trainer_id: 'usr_trainer2' });
});

/** Of a JPEG file only the frame: where it was taken, and the picture. */
const PHOTO = Buffer.from('\xff\xd8\xff\xe1\x00\x0bExif 55°N\xff\xda\x00\x02scan\xff\xd9', 'latin1');

test('a photo is stored once, without its place, and stays private until a card shows it', async () => {
  const image = { request_id: randomUUID(), image_base64: PHOTO.toString('base64') };
  const send = () => service.call('trainer', 'POST /coaching/directory/media', image);
  const { media_id: id } = (await send()).body;
  expect((await send()).body.media_id).toBe(id);
  const see = async (who: string) => {
    const headers = { Authorization: `Bearer ${service.signIn(who).auth.access_token}` };
    const url = `http://service/coaching/directory/media/${id}`;
    const response = await network.server(new Request(url, { headers }));
    return response.status === 200 ? response.text() : response.status;
  };
  expect(await see('trainer')).toMatch(/^(?!.*Exif).*scan/s);
  expect(await see('solo')).toBe(404);

  const { profile, terms_version: terms } = await get('trainer', '/mine');
  const card = { display_name: 'Дмитрий', bio: '', avatar_id: id, published: true, terms_version: terms };
  expect((await post('trainer', '/profile', card)).body.error).toBe('coaching_directory_revision_conflict');
  expect((await post('solo', '/profile', { ...card, published: true })).status).toBe(403);
  expect((await post('trainer', '/profile', { ...card, base_revision: profile.revision })).status).toBe(200);
  expect(await see('solo')).toMatch(/scan/);
});

test('only the present trainer gets a result, and it can always be taken back', async () => {
  const result = {
    publication_id: randomUUID(),
    trainer_id: 'usr_trainer',
    display_name: 'Марина',
    title: 'Минус 4 кг',
    story: '',
    before_photo_id: null,
    after_photo_id: null,
    published: true,
    publication_consent: 'public_success_v1',
  };
  expect((await post('solo', '/success', result)).status).toBe(403);
  const { revision } = (await post('ward', '/success', result)).body;
  await service.control('POST /__control/coaching/end', { ward: 'ward' });
  const again = { ...result, base_revision: revision };
  expect((await post('ward', '/success', again)).status).toBe(403);
  expect((await post('ward', '/success', { ...again, published: false, title: '' })).status).toBe(200);
});
