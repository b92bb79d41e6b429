import { alerts } from '@/platform/alerts';
import { setAppActive } from '@/platform/appState.memory';
import { answerAlert, takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass as passTime, takeOverTime } from '@testing/sync/time';
import { createSupplyItem, type SupplyItemStore } from './createSupplyItem';
import { choiceIn, enrollmentIn, participationTotalTextForCarrier } from './itemView';
import { pickerParamsIn } from './openParams';

const ADDRESS = { id: 'protein_module', itemId: 'whey_flavored_protein', flavorMode: 'flavored' };
const TARIFF = 'POST /supply/delivery';
const DRAFT = 'POST /supply/enrollments/draft';
/** A point that a guest has chosen on the map: nobody has saved it. */
const OZON_POINT = {
  selectedPickupPointId: 'ozon:77001',
  selectedPickupPointTitle: 'Пункт Ozon на Речной',
  selectedPickupPointAddressLine: 'ул. Речная, д. 3',
  selectedPickupPointCarrierCode: 'OZON',
  selectedPickupPointProviderId: '77001',
};

/** Long enough for the prices, which are asked for a moment after the choice. */
const pass = (durationMs = 200) => passTime(durationMs);

const ways = {
  isInView: jest.fn(() => true),
  openSignIn: jest.fn(),
  openMembershipEntry: jest.fn(),
  openConfirmation: jest.fn(),
  showConditions: jest.fn(),
};
const visits: (() => void)[] = [];
let service: TestService;

beforeEach(async () => {
  takeOverTime();
  service = startService();
  await signOut();
  jest.clearAllMocks();
});
afterEach(() => {
  visits.splice(0).forEach((leave) => leave());
  alerts.clear();
});

async function visit(params: object = {}): Promise<SupplyItemStore> {
  const item = createSupplyItem(ways);
  visits.push(
    item.subscribe(() => {}),
    item.close,
  );
  void item.open({ ...ADDRESS, ...params });
  await pass();
  return item;
}

async function press(item: SupplyItemStore) {
  void item.submit();
  await pass();
}

const plain = (text: string) => text.replaceAll('\u00a0', ' ');
const buttonOf = (item: SupplyItemStore) => plain(enrollmentIn(item.get()).buttonLabel);
const cardsOf = (item: SupplyItemStore) =>
  (['ozon', 'fivepost'] as const).map((carrier) =>
    plain(participationTotalTextForCarrier(item.get(), carrier)),
  );
const chosenIn = (item: SupplyItemStore) => {
  const { flavor, tier, payment, carriers } = choiceIn(item.get());
  return [flavor?.id, tier?.id, payment?.id, carriers[item.get().carrier].point?.address_line];
};

/** As the checkout reads it. */
async function lastEnrollment() {
  const [id] = ways.openConfirmation.mock.lastCall ?? [];
  return (await service.call('solo', `GET /supply/enrollments/${id}`)).body.enrollment;
}

test('the price on the button is the one that will be charged, also when the tier changes at the last moment', async () => {
  await signIn(service);
  const item = await visit({ selectedTierId: 'm', rulesAccepted: '1' });
  expect(cardsOf(item)).toEqual(['3 190 ₽', '3 250 ₽']);
  expect(buttonOf(item)).toBe('Подключиться к модулю • 3 250 ₽');

  const late = [service.hold(TARIFF), service.hold(TARIFF)];
  item.selectFlavor('whey_vanilla');
  item.selectParticipationTier('m');
  await pass();
  item.selectParticipationTier('l');
  expect(cardsOf(item)).toEqual(['считаем итог...', 'считаем итог...']);
  await press(item);
  expect(takeAlerts()).toEqual(['Проверьте условия подключения: Дождитесь расчёта доставки']);
  late.forEach((answer) => answer.release());
  await pass();

  item.selectCarrier('ozon');
  expect(buttonOf(item)).toBe('Подключиться к модулю • 5 190 ₽');
  await press(item);
  expect(await lastEnrollment()).toMatchObject({
    ...{ total_payable_rub: 5190, flavor: { title: 'Ваниль' }, tier: { title: 'L' } },
    delivery_pickup_point_snapshot: { carrier_code: 'ozon' },
  });
});

test('a guest signs in from the item and finds it as they left it', async () => {
  const asGuest = await visit(OZON_POINT);
  asGuest.selectFlavor('whey_vanilla');
  asGuest.selectParticipationTier('m');
  asGuest.selectPayment('card');
  asGuest.toggleRules();
  const chosen = ['whey_vanilla', 'm', 'card', 'ул. Речная, д. 3'];
  expect(chosenIn(asGuest)).toEqual(chosen);
  expect(buttonOf(asGuest)).toBe('Войдите, чтобы продолжить');
  await press(asGuest);
  answerAlert('Войти');

  const [{ returnTo, returnProgramId: id, returnItemId: itemId, ...selection }] =
    ways.openSignIn.mock.lastCall ?? [];
  expect(returnTo).toBe('supply_item');
  await signIn(service);
  const item = await visit({ ...selection, id, itemId });
  expect(chosenIn(item)).toEqual(chosen);
  await press(item);
  expect(await lastEnrollment()).toMatchObject({
    total_payable_rub: 3190,
    payment_option: { title: 'Банковская карта' },
  });
});

test('what an address brings counts once: the member’s later changes outlive every reload', async () => {
  await signIn(service);
  const address = { ...ADDRESS, ...OZON_POINT, selectedTierId: 'm', rulesAccepted: '1' };
  const item = await visit(address);
  expect(item.get()).toMatchObject({ carrier: 'ozon', programRulesAccepted: true });

  item.toggleRules();
  item.selectParticipationTier('s');
  item.selectCarrier('fivepost');
  void item.open(address);
  await pass();
  expect(item.get()).toMatchObject({ carrier: 'fivepost', programRulesAccepted: false, selectedTierId: 's' });

  void item.open({ ...address, selectedTierId: 's', selectedPickupPointAddressLine: 'ул. Новая, д. 5' });
  await pass();
  expect(chosenIn(item)).toEqual(['whey_chocolate', 's', 'sbp', 'ул. Новая, д. 5']);
  expect(cardsOf(item)).toEqual(['1 790 ₽', '1 850 ₽']);

  item.selectCarrier('fivepost');
  void item.open({ ...address, pickedAt: 2 });
  expect(item.get().carrier).toBe('ozon');
});

test('a guest who has picked a point of one carrier and then of the other keeps both', async () => {
  const first = await visit(OZON_POINT);
  first.selectParticipationTier('l');
  const { returnProgramId: id, returnItemId: itemId, ...kept } = pickerParamsIn(first.get());
  const item = await visit({
    ...{ ...kept, id, itemId },
    ...{ selectedPickupPointId: 'fivepost:fp-1207', selectedPickupPointCarrierCode: 'fivepost' },
    selectedPickupPointProviderId: 'fp-1207',
  });
  expect(item.get()).toMatchObject({ carrier: 'fivepost', selectedTierId: 'l' });
  expect(cardsOf(item)).toEqual(['5 190 ₽', '5 250 ₽']);
});

test('a 5Post point that nobody has saved is saved first, and the parcel goes to it', async () => {
  await signIn(service);
  const item = await visit({
    rulesAccepted: '1',
    selectedPickupPointId: 'fivepost:fp-9',
    selectedPickupPointTitle: '5Post • 9 – Аптека',
    selectedPickupPointCity: 'Примерск',
    selectedPickupPointAddressLine: 'ул. Лесная, д. 9',
    selectedPickupPointProviderId: 'fp-9',
    retainedPickupPointsJson: '{"pickup_point_id":"no list"}',
  });
  await press(item);
  expect((await lastEnrollment()).delivery_pickup_point_snapshot).toMatchObject({
    ...{ carrier_code: 'fivepost', address_line: 'ул. Лесная, д. 9' },
  });
});

test.each([
  [{ status: 409, code: 'supply_stock_not_enough' }, 'Выбранного варианта сейчас нет в наличии.'],
  [
    { status: 403, body: { detail: 'membership_required_for_supply' } },
    'Оплата доступна только после оформления членства.',
  ],
  [{ status: 500, body: { detail: 'Internal Server Error' } }, 'Internal Server Error'],
  [{ status: 409, body: { detail: { reason: 'closed' } } }, 'Не удалось создать черновик участия'],
  [{ status: 502, body: '<h1>Bad gateway</h1>' }, 'Не удалось создать черновик участия'],
  [{ lose: 'answer' }, 'Нет связи с сервером. Проверь подключение к интернету.'],
] as const)('an enrollment that fails with %j can be tried again', async (fault, message) => {
  await signIn(service);
  const item = await visit({ rulesAccepted: '1' });
  service.fault(DRAFT, fault);
  await press(item);
  expect(takeAlerts()).toEqual([`Не удалось продолжить: ${message}`]);
  expect(ways.openConfirmation).not.toHaveBeenCalled();
  await press(item);
  expect(await lastEnrollment()).toMatchObject({ total_payable_rub: 1850 });
});

test('whoever chooses something else while a press is being answered has to press again', async () => {
  await signIn(service);
  const item = await visit({ selectedTierId: 'l', rulesAccepted: '1' });
  const check = service.hold('GET /auth/email/session');
  await press(item);
  item.selectParticipationTier('s');
  await pass();
  check.release();
  await pass();
  expect(service.attempts(DRAFT)).toEqual([]);
  const draft = service.hold(DRAFT);
  await press(item);
  await draft.arrived;
  item.selectFlavor('whey_vanilla');
  draft.release();
  await pass();
  expect(ways.openConfirmation).not.toHaveBeenCalled();
  await press(item);
  expect(await lastEnrollment()).toMatchObject({ tier: { title: 'S' }, flavor: { title: 'Ваниль' } });
});

test('the button asks for sign-in, then membership, then for what is missing', async () => {
  await signIn(service, 'newcomer');
  const asNewcomer = await visit();
  await press(asNewcomer);
  expect([takeAlerts(), ways.openMembershipEntry.mock.calls.length]).toEqual([[], 1]);

  await signIn(service);
  service.tamper('GET /supply/profile/pickup-points', () => ({ ok: true, items: [] }));
  const item = await visit();
  await press(item);
  expect(takeAlerts()).toEqual(['Проверьте условия подключения: Выберите пункт выдачи']);
  expect(enrollmentIn(item.get()).gates.missing.map(({ id }) => id)).toEqual([
    'pickup_point',
    'program_rules',
  ]);
  expect([item.get().showGateErrors, ways.showConditions.mock.calls.length]).toEqual([true, 1]);

  service.fault('GET /auth/email/session', { lose: 'request', times: 2 });
  await press(item);
  await pass(1000);
  expect(takeAlerts()).toEqual([
    'Не удалось проверить вход: Проверьте соединение с сервером и повторите попытку.',
  ]);
});

test('two quick presses make one enrollment, and so does one while the checkout slides in', async () => {
  await signIn(service);
  const item = await visit({ rulesAccepted: '1' });
  void item.submit();
  await press(item);
  await press(item);
  expect(service.requests(DRAFT)).toHaveLength(1);

  void item.open(item.get().params);
  await pass();
  await press(item);
  expect(service.requests(DRAFT)).toHaveLength(2);
});

test('whoever has gone to another tab meanwhile is not taken to the checkout', async () => {
  await signIn(service);
  const item = await visit({ rulesAccepted: '1' });
  const draft = service.hold(DRAFT);
  await press(item);
  ways.isInView.mockReturnValueOnce(false);
  draft.release();
  await pass();
  expect(ways.openConfirmation).not.toHaveBeenCalled();
  await press(item);
  expect(ways.openConfirmation).toHaveBeenCalledTimes(1);
});

test('a price that could not be had, or has grown old, is asked for again', async () => {
  await signIn(service);
  service.fault(TARIFF, { lose: 'request', times: 2 });
  const item = await visit({ rulesAccepted: '1' });
  expect([buttonOf(item), ...cardsOf(item)]).toEqual([
    'Не удалось рассчитать итог',
    'итог недоступен',
    'итог недоступен',
  ]);
  await press(item);
  expect(takeAlerts()).toEqual(['Проверьте условия подключения: Повторите расчёт доставки']);
  void item.open(item.get().params);
  await pass();
  expect(buttonOf(item)).toBe('Подключиться к модулю • 1 850 ₽');

  setAppActive(false);
  await service.control('POST /__control/supply/delivery-fee', { carrier_code: 'fivepost', fee_rub: 300 });
  setAppActive(true);
  await pass();
  expect(buttonOf(item)).toBe('Подключиться к модулю • 1 900 ₽');
});

test('a total of nothing stands on the button, not on the carrier’s card', async () => {
  await signIn(service);
  service.tamper(TARIFF, (answer) => void (answer.total_payable_rub = 0));
  const item = await visit();
  expect([buttonOf(item), ...cardsOf(item)]).toEqual(['Подключиться к модулю • 0 ₽', '1 790 ₽', '1 850 ₽']);
});

test('a tier that the warehouse does not know and nobody delivers says both', async () => {
  await service.control('POST /__control/supply/tier', {
    ...{ item_id: ADDRESS.itemId, tier_id: 's' },
    terms: { stock: null, delivery_options: [{ id: 'ozon_pickup', title: 'Ozon', is_active: false }] },
  });
  await signIn(service);
  const item = await visit({ rulesAccepted: '1' });
  const { gates } = enrollmentIn(item.get());
  expect(gates.missing.map(({ id }) => id)).toEqual(['stock_configuration', 'delivery']);
  expect(buttonOf(item)).toBe('Вариант ещё не настроен');
  expect(cardsOf(item)).toEqual(['недоступно', 'недоступно']);
  expect(service.requests(TARIFF)).toEqual([]);
});

test('without a connection a member stays a member, and what was chosen stays chosen', async () => {
  await signIn(service);
  const item = await visit({ selectedTierId: 'm' });
  service.fault('GET /', { lose: 'request', times: 99 });
  const chosen = chosenIn(item);
  void item.open({ ...ADDRESS, selectedTierId: 'm' });
  await pass(60_000);
  expect(item.get()).toMatchObject({ membership: 'member', authState: 'unavailable' });
  expect(chosenIn(item)).toEqual(chosen);

  const first = await visit();
  await pass(60_000);
  expect(first.get().content).toEqual({
    kind: 'failed',
    text: 'Нет связи с сервером. Проверь подключение к интернету.',
  });
  service.clearFaults();
  void first.reload();
  await pass();
  expect(first.get().content.kind).toBe('ready');
});

test('whoever has the phone next sees neither quota nor points, and has accepted nothing', async () => {
  await signIn(service, 'trainer');
  const address = {
    ...{ id: 'mass_module', itemId: 'mass_gainer_standard', selectedTierId: 'm', rulesAccepted: '1' },
    ...OZON_POINT,
  };
  const item = await visit(address);
  expect(item.get().content).toMatchObject({ detail: { is_active_for_user: true } });
  expect(item.get().points).toHaveLength(3);

  const draft = service.hold(DRAFT);
  await press(item);
  const check = service.hold('GET /auth/email/session');
  void item.open(address);
  await pass();
  await signOut();
  [draft, check].forEach((answer) => answer.release());
  await pass();
  void item.open(address);
  await pass();
  expect(item.get()).toMatchObject({
    ...{ content: { detail: { is_active_for_user: false } }, points: [], selectedTierId: 'm' },
    ...{ programRulesAccepted: false, membership: 'guest', authState: 'required', submitting: false },
  });
  expect([takeAlerts(), ways.openConfirmation.mock.calls]).toEqual([[], []]);
});

test('a member whose membership could not be asked for is not taken for a guest', async () => {
  await signIn(service);
  service.fault('GET /membership/status', { lose: 'request', times: 9 });
  const item = await visit({ rulesAccepted: '1' });
  await pass(60_000);
  expect(enrollmentIn(item.get())).toMatchObject({ lockedForGuest: false, gates: { ready: true } });
  await press(item);
  expect(await lastEnrollment()).toMatchObject({ total_payable_rub: 1850 });
});
