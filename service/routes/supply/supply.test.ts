/*
 * Drives the supply routes through a test service and checks what the answers say to guests,
 * members and owners. One helper walks from the catalogue to the programmes and on to their items,
 * and four tests judge the whole range by what it brings back or by the same routes. Others build
 * a draft enrollment from one shared choice, overriding single fields to reach a refusal or a
 * price. The control routes change fees and stock in the running service, so they have to be
 * called before the request whose answer depends on them.
 */
import { network } from '@/platform/http.memory';
import { startService, type TestService } from '@testing/startService';
import { PROGRAMMES } from '../../world/supply/programmes';
import { SUPPLY_FOODS } from '../../world/supplyFoods';

const WHEY = '/supply/programs/protein_module/items/whey_flavored_protein';
const GAINER = '/supply/programs/mass_module';

let service: TestService;
// A new service for each test keeps stock, fees and drafts set by one test out of the next. The
// fixed clock also decides the enrollment period expected below.
beforeEach(() => {
  service = startService({ now: '2025-03-12T09:00:00Z' });
});

/**
 * Returns the body alone, so a refusal shows up here as a missing field rather than as a status.
 * Tests that care about the status use service.call directly.
 */
const get = async (who: string | null, path: `/${string}`) => (await service.call(who, `GET ${path}`)).body;

const CHOICE = {
  program_id: 'protein_module',
  item_id: 'whey_flavored_protein',
  tier_id: 'm',
  flavor_id: 'whey_vanilla',
};

/**
 * The draft body carries these fields even when they have no value: null for the single ones, an
 * empty list for allergies.
 */
const notSent = {
  ...{ religion: null, days_per_week: null, equipment: null, training_style: null, ramp_in_weeks: null },
  ...{ targets_per_day: null, macros: null, energy: null, allergies: [] },
};

/**
 * Returns the pending answer, so that a caller can read either its status or its body. The choice
 * is spread last and therefore wins over every default, as when { tier_id: 'xl' } replaces the 'm'
 * of CHOICE.
 */
const draft = (carrier: 'ozon' | 'fivepost', choice: object = {}, who = 'solo') =>
  service.call(who, 'POST /supply/enrollments/draft', {
    ...CHOICE,
    delivery_option_id: `${carrier}_pickup`,
    payment_option_id: 'sbp',
    rules_version: 'module-v1',
    ...{ user_id: `usr_${who}`, weight_kg: 82, goal: null, experience: null },
    ...notSent,
    ...choice,
  });

/**
 * The two carriers name their pickup point differently and have separate preview routes, while the
 * goods are described by the same four fields. Calls are made for no member, so a price can be
 * previewed before signing in.
 */
const tariff = (carrier: 'ozon' | 'fivepost', choice: object = {}) =>
  carrier === 'ozon'
    ? service.call(null, 'POST /supply/delivery/ozon/preview-pickup-tariff', {
        ...{ map_point_id: '77001', ...CHOICE, ...choice },
      })
    : service.call(null, 'POST /supply/delivery/fivepost/c2c/preview-pickup-tariff', {
        ...{ pickup_point_id: 'fivepost:fp-1207', provider_point_id: 'fp-1207', pickup_point_city: null },
        ...{ ...CHOICE, ...choice },
      });

const WEIGHT_OF_LIGHTEST = 64;

/**
 * Follows only ids found in the answers, so goods that the catalogue does not lead to are missing
 * from the result. The requests run one after another, which keeps the items in catalogue order
 * for the comparison with PROGRAMMES.
 */
async function openEverything() {
  const { programs } = await get(null, '/supply/catalog');
  const opened = [];
  for (const { id } of programs) {
    const { program } = await get(null, `/supply/programs/${id}`);
    for (const item of program.items) {
      const path = `/supply/programs/${id}/items/${item.id}?weight_kg=${WEIGHT_OF_LIGHTEST}` as const;
      opened.push(await get(null, path));
    }
  }
  return opened;
}

test('the catalogue leads to all goods that can be logged as eaten, and to those that the app names', async () => {
  const ids = (await openEverything()).map(({ item }) => item.id);
  expect(ids).toEqual(
    expect.arrayContaining(['whey_flavored_protein', 'amilo_plain_carb', 'mass_gainer_standard']),
  );
  const items = PROGRAMMES.flatMap((programme) => programme.items);
  // Compares order and repeats too: an item listed twice or in another place fails here.
  expect(ids).toEqual(items.map(({ id }) => id));
  // Sets are compared because several items may share one food. Equality works in both directions:
  // no item without a loggable food, and no supply food without an item.
  expect(new Set(items.map(({ food }) => `supply:${food}`))).toEqual(
    new Set(SUPPLY_FOODS.map(({ id }) => id)),
  );
});

test('every flavour has its picture in both sizes', async () => {
  const flavors = (await openEverything()).flatMap(({ item }) => item.flavors);
  for (const { preview_image } of flavors) {
    expect(preview_image).toMatch(/^supply_[0-9a-f]+\.webp$/);
    for (const folder of ['supply-images', 'supply-thumbnails']) {
      // The picture is requested from the in-memory server itself, since the flavour gives only a
      // file name and the folder decides the size.
      const picture = await network.server(new Request(`http://service/${folder}/${preview_image}`));
      expect(picture.headers.get('Content-Type')).toBe('image/webp');
    }
  }
});

test('no package holds more than the lightest of the members may take', async () => {
  for (const { item, profile_preview } of await openEverything()) {
    // The last tier stands for the largest package, so this check relies on tiers being listed in
    // ascending order.
    const { reservation_preview: largest } = item.participation_tiers.at(-1);
    for (const { id, total_g } of profile_preview.metrics) {
      // A metric and its amount may differ by a suffix: for an id x, the field x is tried first
      // and then x_g. If neither exists, the amount is undefined and the next expectation fails
      // instead of passing unnoticed.
      const amount = largest[id] ?? largest[`${id}_g`];
      expect(amount).toBeGreaterThan(0);
      expect(amount).toBeLessThanOrEqual(total_g);
    }
  }
});

// Repeating avoid_foods in the query passes several foods at once. The exact lists also prove that
// nothing else stays on offer.
test('who avoids milk is offered what has none, in every programme', async () => {
  const offered = async (programme: string) =>
    (await get(null, `/supply/programs/${programme}?avoid_foods=dairy&avoid_foods=nuts`)).program.items.map(
      ({ id }: { id: string }) => id,
    );
  expect(await offered('protein_module')).toEqual(['pea_protein']);
  expect(await offered('mass_module')).toEqual(['mass_gainer_plant']);
});

test('a running quota is the same everywhere, and shown to its owner alone', async () => {
  const [row] = await get('trainer', '/connections/quotas?user_id=usr_trainer');
  const { program } = await get('trainer', `${GAINER}?user_id=usr_trainer&weight_kg=88`);
  const item = await get('trainer', `${GAINER}/items/mass_gainer_standard?user_id=usr_trainer`);
  const { quota } = await get('trainer', `/supply/enrollments/${row.enrollment_id}/quota`);

  expect(program).toMatchObject({ is_active_for_user: true, active_item_title: 'Гейнер' });
  // The programme shows protein and carbohydrates in thousands of grams, so a remainder of 1500 g
  // in the row has to appear as 1.5. Energy is not scaled. The order of the bars is part of the
  // check.
  expect(program.quota_bars.map(({ remain }: { remain: number }) => remain)).toEqual([
    row.remain.protein_eq_g / 1000,
    row.remain.carb_eq_g / 1000,
    row.remain.kcal_eq,
  ]);
  expect(item.quota_bars).toEqual(program.quota_bars);
  expect(quota).toEqual({ totals: row.total, used: row.used, remain: row.remain });
  const creatine = await get('trainer', '/supply/programs/creatine_module?user_id=usr_trainer');
  expect(creatine.program.quota_bars).toMatchObject([{ total: 90, unit: 'g' }]);

  // Nobody signed in, another member, the owner asking for someone else, and a token that does not
  // work: each still gets the programme with status 200, only without the quota.
  for (const asked of [
    service.call(null, `GET ${GAINER}?user_id=usr_trainer`),
    service.call('solo', `GET ${GAINER}?user_id=usr_trainer`),
    service.call('trainer', `GET ${GAINER}?user_id=u_m85p1c00_a1b2c3`),
    service.call(null, `GET ${GAINER}?user_id=usr_trainer`, undefined, { Authorization: 'Bearer dead' }),
  ]) {
    const { status, body } = await asked;
    expect([status, body.program.is_active_for_user, body.program.quota_bars]).toEqual([200, false, []]);
  }
});

test.each(['ozon', 'fivepost'] as const)(
  'the total previewed for %s is that of the enrollment',
  async (carrier) => {
    // The fee is set before both the preview and the draft, so the two totals can be compared:
    // 3000 for the goods and 310 for delivery make 3310.
    await service.control('POST /__control/supply/delivery-fee', { carrier_code: carrier, fee_rub: 310 });
    const previewed = (await tariff(carrier)).body;
    const { enrollment_id } = (await draft(carrier)).body.enrollment;
    const [point] = (await get('solo', '/supply/profile/pickup-points?user_id=usr_solo')).items.filter(
      ({ carrier_code }: { carrier_code: string }) => carrier_code === carrier,
    );
    // One carrier's route takes the provider's own point id, the other takes the id of the saved
    // point.
    const place =
      carrier === 'ozon'
        ? { map_point_id: point.provider_point_id }
        : { pickup_point_id: point.pickup_point_id };
    await service.call('solo', `POST /supply/enrollments/${enrollment_id}/select-${carrier}-pickup-point`, {
      user_id: 'usr_solo',
      ...place,
    });

    // Read again after the selection, because the address snapshot belongs to the chosen point.
    // The period counts both ends: 12 March to 10 April is 30 days.
    const { enrollment } = await get('solo', `/supply/enrollments/${enrollment_id}`);
    expect(previewed).toMatchObject({ delivery_fee_rub: 310, total_payable_rub: 3310 });
    expect(enrollment).toMatchObject({
      ...{ status: 'draft', total_payable_rub: 3310, period_start: '12.03.2025', period_end: '10.04.2025' },
      delivery_pickup_point_snapshot: { carrier_code: carrier, address_line: point.address_line },
    });
    // Another member gets 404, the same as for an enrollment that does not exist.
    expect((await service.call('ward', `GET /supply/enrollments/${enrollment_id}`)).status).toBe(404);
  },
);

test('drafts are refused in the form that the item screen reads', async () => {
  // The detail is sometimes a plain string and sometimes an object with a code, so the
  // expectations below fix the form as well as the word.
  const refusalOf = async (answer: ReturnType<typeof draft>) => (await answer).body.detail;
  const setStock = (stock: object | null) =>
    service.control('POST /__control/supply/tier', {
      ...{ item_id: CHOICE.item_id, flavor_id: 'whey_vanilla', tier_id: 'm', terms: { stock } },
    });

  expect(await refusalOf(draft('ozon', {}, 'guest'))).toBe('membership_required_for_supply');
  expect(await refusalOf(draft('ozon', { tier_id: 'xl' }))).toEqual({
    code: 'delivery_option_type_mismatch',
  });
  expect((await tariff('ozon', { tier_id: 'xl' })).status).toBe(409);
  await setStock({ qty_available: 0 });
  expect(await refusalOf(draft('ozon'))).toEqual({ code: 'supply_stock_not_enough' });
  // Stock is kept per flavour: chocolate can still be ordered while vanilla is at zero.
  expect((await draft('ozon', { flavor_id: 'whey_chocolate' })).status).toBe(200);
  await setStock(null);
  expect(await refusalOf(draft('ozon'))).toEqual({ code: 'supply_stock_not_configured' });
  const { item } = await get(null, WHEY);
  const vanilla = item.flavors.find(({ id }: { id: string }) => id === 'whey_vanilla');
  // Without configured stock the field is left out, not sent as null. The tiers of the item itself
  // still show 24.
  expect(vanilla.participation_tiers[1]).not.toHaveProperty('stock');
  expect(item.participation_tiers[1].stock).toEqual({ qty_available: 24 });

  const { enrollment_id } = (await draft('fivepost', { flavor_id: 'whey_chocolate' })).body.enrollment;
  const select = (pickup_point_id: string) =>
    service.call('solo', `POST /supply/enrollments/${enrollment_id}/select-fivepost-pickup-point`, {
      ...{ user_id: null, pickup_point_id },
    });
  // Another member's point is reported as not found, while the member's own point of the wrong
  // carrier gives a mismatch.
  expect((await select('pup_ward_fivepost')).body.detail).toBe('Pickup point not found');
  expect((await select('pup_solo_ozon')).body.detail.code).toBe('delivery_option_type_mismatch');
});

test('a point saved again keeps its id, and one of each carrier is the default', async () => {
  const body = {
    ...{
      user_id: '',
      carrier_code: 'fivepost',
      title: '5Post',
      country: 'RU',
      region: null,
      city: 'Примерск',
    },
    ...{ address_line: 'ул. Новая, д. 1', provider_point_id: 'fp-1', provider_point_code: '1' },
    ...{ provider_point_type: 'POSTAMAT', is_default: true },
  };
  const save = async () => (await service.call('solo', 'POST /supply/profile/pickup-points', body)).body.item;
  const first = await save();
  // Full equality covers the id, so the second save must find the first point rather than add one.
  expect(await save()).toEqual(first);
  expect(first).toMatchObject({ user_id: 'usr_solo', fee_rub: null, lat: null });
  const { items } = await get('solo', '/supply/profile/pickup-points?user_id=usr_solo');
  const defaults = items.filter(({ is_default }: { is_default: boolean }) => is_default);
  // The new default displaces no default of the other carrier.
  expect(defaults.map((each: typeof first) => each.pickup_point_id)).toEqual([
    'pup_solo_ozon',
    first.pickup_point_id,
  ]);
});
