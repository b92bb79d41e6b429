import { PENDING_ACCOUNT_DELETION_KEY } from '@/lib/accountDeletion/pendingAccountDeletion';
import { pause } from '@/lib/clock';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { fileApplication, membershipOf } from '@service/world/membership/membership';
import { NO_INCOME } from '@service/world/membership/statement';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

const ANNA = 'anna@example.ru';
const CONTACT = { phone: '+7 900 123-45-67', birthDate: '12.03.1990' };
const TYPED = { ...CONTACT, name: 'Иванова Анна', gender: 'Ж', height: '168', weight: '64,5' };
const NO_CONTACT = { phone: '+7', birthDate: '', correspondenceAddress: '' };
const AUTOSAVED_MS = 350;

let service: TestService;
beforeEach(() => {
  restartApp();
  service = startService();
});

const contactOf = (who: string) => membershipOf(service.member(who)).contact;
const storedDrafts = () =>
  [...disk.entries.keys(), ...vault.entries.keys()].filter((key) => key.includes('registration'));

async function openTab(who?: string) {
  if (who) await signIn(service, who);
  const { alerts } = await import('@/platform/alerts');
  const { createProfileTab } = await import('./createProfileTab');
  const { isSaved } = await import('./createFormStore');
  const view = { reveal: jest.fn(), focus: jest.fn(), showSaved: jest.fn(), showSignedIn: jest.fn() };
  const tab = createProfileTab(view);
  await tab.loadProfileTab();

  /** Waits for an alert, presses its last button and gives its message. */
  async function answerAlert(): Promise<string> {
    for (;;) {
      const alert = alerts.current();
      const button = alert?.buttons.at(-1);
      if (alert && button) {
        alerts.answer(alert, button);
        return alert.message;
      }
      await pause(1);
    }
  }

  async function confirmByCode(email: string) {
    const { editInput, editPendingEmail } = tab.access;
    (tab.forms.get().userId ? editPendingEmail : editInput)(email.toUpperCase());
    await tab.access.handleEmailRequestCode();
    tab.access.editCode(service.code(email));
    await tab.access.handleEmailConfirmCode();
    alerts.clear();
  }

  /** Says yes to the action's question, and gives the message that follows. */
  async function agreeTo(action: () => void) {
    action();
    await answerAlert();
    return answerAlert();
  }

  return {
    ...tab,
    view,
    answerAlert,
    confirmByCode,
    agreeTo,
    edit: tab.forms.edit,
    save: () => tab.saving.handleSave({ acceptsFewDays: true }),
    form: () => tab.forms.get().form,
    isSaved: () => isSaved(tab.forms.get()),
  };
}

describe('a guest', () => {
  test('is killed twice on the way to a new account, and saves what they typed at first', async () => {
    (await openTab()).edit(TYPED);
    await pause(AUTOSAVED_MS);
    restartApp();
    let tab = await openTab();
    await tab.save();
    expect(await tab.answerAlert()).toMatch(/только после подтверждения email/);
    service.intercept('POST /auth/email/confirm-code', (proceed) => {
      proceed();
      return new Response('<html>', { status: 504 });
    });
    await tab.confirmByCode(ANNA);
    restartApp();
    tab = await openTab();
    await tab.confirmByCode(ANNA);
    expect(tab.view.showSignedIn).toHaveBeenCalledWith(true);
    expect(tab.form()).toMatchObject(TYPED);

    restartApp();
    tab = await openTab();
    await tab.save();
    expect(service.member(ANNA).profile?.basic).toMatchObject({ weight: 64.5, height: 168 });
    expect(service.requests('POST /membership/profile/upsert')).toMatchObject([
      { body: { phone: '+79001234567', birth_date: '1990-03-12' } },
    ]);
    expect(tab.isSaved()).toBe(true);
    expect(storedDrafts()).toEqual([]);
  });

  test('who signs in to an existing account brings nothing into it', async () => {
    const tab = await openTab();
    tab.edit({ ...TYPED, correspondenceAddress: 'Мира, 5' });
    await tab.confirmByCode('guest@velmolab.example');
    await pause(AUTOSAVED_MS);
    expect(tab.form()).toMatchObject(NO_CONTACT);
    expect(tab.form().name).not.toBe(TYPED.name);
    expect(storedDrafts()).toEqual([]);
  });

  test('can confirm the earlier code after a refused resend, until the address is edited', async () => {
    const { access, answerAlert } = await openTab();
    const detail = { error: 'resend_too_early', verification_id: 'ver_1' };
    service.fault('POST /auth/email/request-code', { status: 429, body: { detail } });
    access.editInput(ANNA);
    await access.handleEmailRequestCode();
    expect(await answerAlert()).toMatch(/^Код уже отправлен/);

    access.editCode('123456');
    await access.handleEmailConfirmCode();
    expect(access.get().message).not.toBe('');
    access.editInput('olga@example.ru');
    expect(access.get().message).toBe('');
    await access.handleEmailConfirmCode();
    const [first, second] = service.requests('POST /auth/email/confirm-code');
    expect(first?.body).toHaveProperty('verification_id', 'ver_1');
    expect(second?.body).not.toHaveProperty('verification_id');
  });
});

test('an applicant’s name is fixed while the application is reviewed, and admission gives them a number', async () => {
  const tab = await openTab(ANNA);
  tab.edit(TYPED);
  await tab.save();
  fileApplication(service.member(ANNA), NO_INCOME);
  await tab.loadProfileTab();
  expect(tab.forms.get()).toMatchObject({
    lockedFields: ['name', 'birthDate'],
    standing: { summary: 'Заявка на рассмотрении' },
  });

  await service.control('POST /__control/membership', {
    email: ANNA,
    state: 'member_active',
    member_id: '1024',
  });
  await tab.loadProfileTab();
  expect(tab.forms.get().standing.summary).toBe('Пайщик 1024');
});

describe('on a shared phone', () => {
  test('the address that one member left on the screen does not reach the next one’s record', async () => {
    const tab = await openTab('solo');
    await tab.access.handleEmailLogout();
    expect(tab.form().correspondenceAddress).not.toBe('');
    expect(tab.forms.get().standing.isMember).toBe(false);

    await tab.confirmByCode('guest@velmolab.example');
    expect(tab.form()).toMatchObject(NO_CONTACT);
    tab.edit(TYPED);
    await tab.save();
    expect(contactOf('guest').phone).toBe(CONTACT.phone);
    expect(contactOf('guest').correspondence_address ?? '').toBe('');
  });

  test('a newcomer’s account gets what they typed, and nothing that the last member left', async () => {
    let tab = await openTab('solo');
    await tab.access.handleEmailLogout();
    tab.edit({ height: '168' });
    await pause(AUTOSAVED_MS);
    restartApp();
    tab = await openTab();
    expect(tab.form()).toMatchObject({ ...NO_CONTACT, height: '168' });
    await tab.confirmByCode(ANNA);
    expect(tab.form()).toMatchObject({ ...NO_CONTACT, name: '', weight: '', height: '168' });
  });

  test('a member back by a second code, the first being unanswered, finds nothing that a guest typed', async () => {
    const tab = await openTab();
    await tab.confirmByCode(ANNA);
    tab.edit(TYPED);
    await tab.save();
    await tab.access.handleEmailLogout();
    tab.edit({ name: 'Пётр', height: '191' });
    service.fault('POST /auth/email/confirm-code', { lose: 'answer' });
    await tab.confirmByCode(ANNA);
    await tab.confirmByCode(ANNA);
    expect(tab.form()).toMatchObject({ name: TYPED.name, height: TYPED.height });
    expect(tab.view.showSignedIn).toHaveBeenLastCalledWith(false);
  });

  test('a load that ends after its member has left is dropped', async () => {
    const tab = await openTab('solo');
    const record = service.hold('GET /membership/profile');
    const late = tab.loadProfileTab();
    await record.arrived;
    await signIn(service, 'guest');
    await tab.loadProfileTab();
    record.release();
    await late;
    expect(tab.form()).toMatchObject(NO_CONTACT);
  });
});

describe('a member', () => {
  test('keeps their edits through a load, which brings the other fields up to date', async () => {
    const tab = await openTab('solo');
    expect(tab.isSaved()).toBe(true);
    tab.edit({ correspondenceAddress: 'Мира, 5' });
    await tab.loadProfileTab();
    expect(tab.isSaved()).toBe(false);

    Object.assign(service.member().profile?.goal ?? {}, { goal: 'Поддержание' });
    tab.edit({ height: '191' });
    await tab.loadProfileTab();
    expect(tab.form()).toMatchObject({
      height: '191',
      correspondenceAddress: 'Мира, 5',
      goal: 'Поддержание',
    });
  });

  test('loses nothing to a load from before a save, nor what they typed during it', async () => {
    const tab = await openTab('solo');
    const record = service.hold('GET /membership/profile');
    const late = tab.loadProfileTab();
    await record.arrived;
    tab.edit({ height: '191' });
    const upsert = service.hold('POST /profile/upsert');
    const saving = tab.save();
    await upsert.arrived;
    tab.edit({ phone: CONTACT.phone });
    upsert.release();
    await saving;
    record.release();
    await late;
    expect(tab.form()).toMatchObject({ height: '191', phone: CONTACT.phone });
    expect(tab.isSaved()).toBe(false);
  });

  test('who starts offline is still a member, and finds a failed save again after a restart', async () => {
    await openTab('solo');
    const before = { ...contactOf('solo') };
    restartApp();
    network.online = false;
    let tab = await openTab();
    expect(tab.forms.get().standing.summary).toBe('Пайщик 101');
    tab.edit({ height: '191', phone: CONTACT.phone });
    await tab.save();
    expect(await tab.answerAlert()).toMatch(/Черновик на устройстве сохранён/);

    restartApp();
    network.online = true;
    tab = await openTab();
    await tab.save();
    expect(service.member().profile?.basic.height).toBe(191);
    expect(contactOf('solo')).toEqual({ ...before, phone: CONTACT.phone });
  });

  test('who comes here offline for the first time is not asked for what the service knows', async () => {
    await signIn(service, 'solo');
    network.online = false;
    const tab = await openTab();
    tab.edit({ height: '191' });
    await tab.save();
    expect(await tab.answerAlert()).toMatch(/^Проверьте соединение/);
    network.online = true;
    await tab.save();
    expect(service.member().profile?.basic.height).toBe(191);
  });

  test('is killed before saving, and finds what they typed among what has changed elsewhere', async () => {
    let tab = await openTab('solo');
    tab.edit({ height: '191', phone: CONTACT.phone });
    await pause(AUTOSAVED_MS);
    restartApp();
    contactOf('solo').correspondence_address = 'Мира, 5';
    tab = await openTab();
    expect(tab.form()).toMatchObject({
      height: '191',
      phone: CONTACT.phone,
      correspondenceAddress: 'Мира, 5',
    });
    expect(tab.isSaved()).toBe(false);

    tab.edit({ height: '192' });
    await tab.save();
    await pause(AUTOSAVED_MS);
    expect(storedDrafts()).toEqual([]);
  });

  test('whose save was not answered finds what another phone has changed since', async () => {
    let tab = await openTab('solo');
    tab.edit({ height: '191' });
    service.fault('POST /profile/upsert', { lose: 'answer' });
    await tab.save();
    await tab.loadProfileTab();
    await pause(AUTOSAVED_MS);
    restartApp();
    Object.assign(service.member().profile?.basic ?? {}, { height: 192 });
    tab = await openTab();
    expect(tab.form().height).toBe('192');
  });

  test('whose session expires keeps their edits, and nobody else gets them', async () => {
    const tab = await openTab('solo');
    async function expire() {
      await pause(AUTOSAVED_MS);
      service.refuseTokens('solo', 'token_expired');
      // The first load finds out, the second is for the guest.
      await tab.loadProfileTab();
      await tab.loadProfileTab();
    }
    tab.edit({ height: '191' });
    await expire();
    tab.edit({ correspondenceAddress: 'Мира, 5' });
    await tab.confirmByCode('solo@velmolab.example');
    expect(tab.form()).toMatchObject({ height: '191', correspondenceAddress: 'Мира, 5' });
    expect(tab.isSaved()).toBe(false);

    await expire();
    tab.edit({ weight: '64,5' });
    await tab.confirmByCode(ANNA);
    expect(tab.form()).toMatchObject({ ...NO_CONTACT, height: '', weight: '64,5' });
  });

  test('empties a field, is killed, and finds it empty', async () => {
    contactOf('solo').correspondence_address = 'Мира, 5';
    let tab = await openTab('solo');
    tab.edit({ correspondenceAddress: '' });
    await pause(AUTOSAVED_MS);
    restartApp();
    tab = await openTab();
    expect(tab.form().correspondenceAddress).toBe('');
    await tab.save();
    expect(contactOf('solo').correspondence_address).toBe('');
  });

  test('keeps training day 0, and an allergy added on another phone, when they save something else', async () => {
    Object.assign(service.member().profile?.goal ?? {}, { training_days_pref: '0,2,4' });
    const tab = await openTab('solo');
    Object.assign(service.member().profile?.dietary ?? {}, { allergies: ['Орехи'] });
    tab.edit({ height: '191' });
    await tab.saving.handleSave();
    expect(service.member().profile).toMatchObject({
      basic: { height: 191 },
      goal: { training_days_pref: '0,2,4' },
      dietary: { allergies: ['Орехи'] },
    });
  });

  test('sees the plan for a new goal at once', async () => {
    const tab = await openTab('solo');
    const { refreshPlanSnapshot } = await import('@/lib/planStore/planRefresh');
    const plan = async () => (await refreshPlanSnapshot({ userId: 'usr_solo' })).state.plan;
    const before = await plan();
    tab.edit({ goal: 'Набор массы' });
    await tab.save();
    expect(await plan()).not.toEqual(before);
  });

  test('of a family has its new menu on the phone, too', async () => {
    const tab = await openTab('family2');
    await (await import('@/lib/family/knownFamily')).askMyFamily('usr_family2');
    const { familyPlanStoreQuery } = await import('@/lib/family/nutritionFamily');
    const { hydratePlanStore } = await import('@/lib/planStore/planStore');
    tab.edit({ lactoseFree: true });
    await tab.save();
    await pause(100);
    const week = await service.call('family2', 'GET /family/nutrition/week-plan?week_index=0&auto_week=1');
    const { plan } = await hydratePlanStore(familyPlanStoreQuery('usr_family2', 'fam_1'));
    expect(plan).toHaveProperty('family_plan_revision', week.body.family_plan_revision);
  });

  test('keeps a shopping list and an edited meal until they name what they no longer eat', async () => {
    const tab = await openTab('solo');
    const { readShoppingListSnapshot, writeShoppingListSnapshot } =
      await import('@/lib/shoppingListStore/shoppingListStore');
    const { account_id, user_id } = service.signIn().account;
    const query = { accountId: account_id, userId: user_id, context: 'personal', mode: 'mine' } as const;
    const data = { ok: true, week_key: '2026-03-09', items: [], groups: [] };
    expect(await writeShoppingListSnapshot({ query, data })).toBe(true);
    const { getPlanMealDraft, hydratePlanMealDraft, publishPlanMealDraft } =
      await import('@/lib/planMeals/drafts/planMealDraftStore');
    const meal = { userId: user_id, ymd: '2026-03-11', listScope: 'plan_day', mealSlot: 'breakfast' };
    const mealOfAnother = { ...meal, userId: 'usr_solo2' };
    for (const query of [meal, mealOfAnother]) publishPlanMealDraft({ query, items: [{ name: 'Тост' }] });
    tab.edit({ height: '191' });
    await tab.save();
    expect([await readShoppingListSnapshot(query), getPlanMealDraft(meal)]).not.toContain(null);
    tab.edit({ glutenFree: true });
    await tab.save();
    expect([await readShoppingListSnapshot(query), await hydratePlanMealDraft(meal)]).toEqual([null, null]);
    expect(await hydratePlanMealDraft(mealOfAnother)).not.toBeNull();
  });

  test('whose profile could not be read keeps in it what they left alone', async () => {
    Object.assign(service.member().profile?.goal ?? {}, { equipment: 'gym_basic' });
    service.fault('GET /profile', { status: 500, times: 99 });
    const tab = await openTab('solo');
    tab.edit({ ...TYPED, trainingDaysPref: [1, 3, 5] });
    service.clearFaults();
    service.fault('GET /profile', { status: 500 });
    await tab.save();
    expect(service.member().profile).toMatchObject({ goal: { equipment: 'gym_basic' } });
    await tab.save();
    expect(service.member().profile).toMatchObject({
      basic: { height: 168 },
      goal: { equipment: 'gym_basic', training_days_pref: '1,3,5' },
    });
  });

  test('whose record could not be read does not wipe its address', async () => {
    contactOf('guest').correspondence_address = 'Мира, 5';
    service.fault('GET /membership/profile', { status: 500, times: 9 });
    const tab = await openTab('guest');
    tab.edit(TYPED);
    await tab.save();
    expect(contactOf('guest')).toMatchObject({ phone: CONTACT.phone, correspondence_address: 'Мира, 5' });
  });

  test('finds the phone and address that they saved on a later look without a connection', async () => {
    const tab = await openTab('solo');
    const saved = { phone: CONTACT.phone, correspondenceAddress: 'Мира, 5' };
    tab.edit(saved);
    await tab.save();
    network.online = false;
    await tab.loadProfileTab();
    expect(tab.form()).toMatchObject(saved);
  });

  test('is asked about two training days at every save', async () => {
    const tab = await openTab('solo');
    for (const days of [
      [1, 4],
      [2, 5],
    ]) {
      tab.edit({ trainingDaysPref: days });
      await tab.saving.handleSave();
      expect(await tab.answerAlert()).toMatch(/^Вы выбрали 2 тренировочных/);
      while (tab.saving.get()) await pause(1);
      expect(service.member().profile?.goal.training_days_pref).toBe(days.join());
    }
  });

  test('gets their restrictions back when clearing them fails', async () => {
    const tab = await openTab('solo');
    const restrictions = { noPork: true, allergies: ['Орехи'] };
    tab.edit(restrictions);
    service.fault('POST /profile/upsert', { status: 500 });
    await tab.saving.resetDietary();
    expect(tab.form()).toMatchObject(restrictions);
    await tab.saving.resetDietary();
    expect(tab.form()).toMatchObject({ noPork: false, allergies: [] });
    expect(tab.isSaved()).toBe(true);
  });

  test('moves to another address without losing an edit', async () => {
    const tab = await openTab('solo');
    tab.edit({ height: '191' });
    tab.access.beginChange();
    await tab.confirmByCode(ANNA);
    expect(tab.forms.get()).toMatchObject({ userId: 'usr_solo', email: ANNA, form: { height: '191' } });
    expect(tab.access.get().message).toBe('Почта изменена и подтверждена.');
  });

  test('sees a refused plan reset, which clears nothing', async () => {
    const tab = await openTab('solo');
    disk.entries.set('dorvak.plan_start_ymd', '2025-03-10');
    const traces = () => [
      tab.forms.get().lockedFields.includes('weight'),
      disk.entries.has('dorvak.plan_start_ymd'),
    ];
    service.fault('POST /training/reset', { status: 500 });
    expect(await tab.agreeTo(tab.system.handleResetPlan)).toMatch(/^Error: PLAN RESET 500: /);
    service.fault('POST /training/reset', { status: 502, body: '<html>Bad gateway</html>' });
    expect(await tab.agreeTo(tab.system.handleResetPlan)).toBe('Error: PLAN RESET 502: ');
    expect(traces()).toEqual([true, true]);
    await tab.agreeTo(tab.system.handleResetPlan);
    expect(traces()).toEqual([false, false]);
  });
});

describe('removing all data', () => {
  const WATER_KEY = 'velmo_water_ml_by_ymd:2025-03-10';

  test('leaves nothing of the member; a pending deletion and the seen welcome stay', async () => {
    const tab = await openTab('solo');
    const { name } = tab.form();
    disk.entries.set(WATER_KEY, '500').set(PENDING_ACCOUNT_DELETION_KEY, 'marker');
    disk.entries.set('has_seen_welcome', 'true');
    expect(await tab.agreeTo(tab.system.handleHardDeleteEverything)).toMatch(/^Все данные удалены/);
    expect(tab.form()).toMatchObject({ ...NO_CONTACT, name: '', weight: '' });
    expect([...disk.entries.keys()].sort()).toEqual([
      PENDING_ACCOUNT_DELETION_KEY,
      'has_seen_welcome',
      'velmo.deviceId',
      'velmo.profileData',
    ]);
    expect(disk.entries.get('velmo.profileData')).not.toContain(name);
    expect(vault.entries.size).toBe(0);
  });

  test.each([
    [undefined, /^Локальные данные очищены/, false],
    ['solo', /^Данные не удалены/, true],
  ])('without a token, signed in as %s', async (who, message, isKept) => {
    const tab = await openTab(who);
    vault.entries.clear();
    disk.entries.set(WATER_KEY, '500');
    expect(await tab.agreeTo(tab.system.handleHardDeleteEverything)).toMatch(message);
    expect(disk.entries.has(WATER_KEY)).toBe(isKept);
  });
});
