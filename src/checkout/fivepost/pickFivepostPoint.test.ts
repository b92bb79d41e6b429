/*
 * Picks points with and without a signed-in member and looks at what the item gets back: the saved
 * record if there is one, otherwise a record made from the directory's point. The first test also
 * reads the profile from the service to see what was stored there.
 */
import { readPickerParams } from '@/checkout/pickup/pickerParams';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { readFivepostPickupPage } from './fivepostPickupPage';
import { pickFivepostPoint } from './pickFivepostPoint';

const SAVE = 'POST /supply/profile/pickup-points';
const OZON = { pickup_point_id: 'ozon:77001', carrier_code: 'ozon' };
/**
 * The carrier is spelt differently from the "fivepost" that is saved, and must still be recognised
 * as the same one. OZON's point belongs to another carrier and has to stay.
 */
const FORMER = { pickup_point_id: 'pup_1', carrier_code: 'FivePost' };
const params = readPickerParams({
  userId: 'usr_solo',
  retainedPickupPointsJson: JSON.stringify([FORMER, OZON]),
});

/**
 * Goes through the real reader, so fields left out arrive as empty strings, as they do in the app.
 */
const readPoint = (point: object) =>
  readFivepostPickupPage({ items: [{ pickup_point_id: 'dir-9', ...point }] }).items[0]!;
const POINT = readPoint({ provider_point_id: 'fp-9', title: 'Аптека', city: 'Тула', address_line: 'ул. 1' });

let service: TestService;
beforeEach(() => void (service = startService()));

test('the chosen point is the carrier’s default from now on, and takes the place of the one before', async () => {
  await signIn(service);
  const picked = await pickFivepostPoint(POINT, params);
  const { items } = (await service.call('solo', 'GET /supply/profile/pickup-points?user_id=usr_solo')).body;
  const saved = items.find((point: typeof POINT) => point.provider_point_id === 'fp-9');
  expect(saved).toMatchObject({ is_default: true, title: 'Аптека', city: 'Тула' });
  expect(picked).toMatchObject({
    selectedPickupPointId: saved.pickup_point_id,
    selectedPickupPointTitle: 'Аптека',
  });
  const retained = JSON.parse(picked.retainedPickupPointsJson!);
  expect(retained.map((point: typeof OZON) => point.pickup_point_id)).toEqual([
    OZON.pickup_point_id,
    saved.pickup_point_id,
  ]);
});

test('a point that can’t be saved is chosen all the same', async () => {
  await signOut();
  const idOf = async (point = POINT) => (await pickFivepostPoint(point, params)).selectedPickupPointId;
  // The id is made from the provider's id, then its code, then the directory's own id, whichever
  // comes first.
  expect(await idOf()).toBe('fivepost:fp-9');
  expect(await idOf(readPoint({ provider_point_code: '9' }))).toBe('fivepost:9');
  expect(await idOf(readPoint({}))).toBe('fivepost:dir-9');
  expect(service.attempts(SAVE)).toEqual([]);

  await signIn(service);
  // Signed in, the save is attempted and fails; the result must be the same as without a member.
  service.fault(SAVE, { status: 500 });
  expect(await idOf()).toBe('fivepost:fp-9');
});
