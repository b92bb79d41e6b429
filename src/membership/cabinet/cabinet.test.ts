import {
  persistPendingAccountDeletion,
  readPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { confirmedMarker } from '@/lib/accountDeletion/pendingAccountDeletion.fixture';
import { readMembershipProfile } from '@/lib/membership/membershipRecords';
import { getAuthSession } from '@/lib/session/authSession';
import { appEvents } from '@/platform/appEvents';
import { network } from '@/platform/http.memory';
import { membershipOf } from '@service/world/membership/membership';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { answerAlert, takeAlerts } from '@testing/alerts';
import { formOf, hasMemberAccess, viewOf } from './cabinetData';
import { extractRuPhoneDigits, phoneAfterTyping } from './cabinetPhone';
import { type Cabinet, createCabinet } from './createCabinet';
import { INCOME_QUESTIONS } from './income';
import { requestAccountDeletion } from './requestAccountDeletion';

const UPSERT = 'POST /membership/profile/upsert';
const APPLY = 'POST /membership/apply';

let service: TestService;
beforeEach(async () => {
  service = startService();
  await signIn(service);
});

const stored = () => membershipOf(service.member());
const setState = (state: string) =>
  service.control('POST /__control/membership', { email: 'solo', state, listed_as_member: true });

async function openCabinet() {
  const ways = { openPersonalData: jest.fn(), leaveForProfile: jest.fn(), startAfresh: jest.fn() };
  const cabinet = createCabinet(ways);
  await Promise.all([cabinet.data.load(), cabinet.bundle.load()]);
  return { ...cabinet, ways };
}

const writeEnded = ({ data }: Cabinet) =>
  new Promise((ended) => data.subscribe(() => data.get().busy || ended(null)));

describe('the member’s data', () => {
  test('a dead connection in mid-edit takes neither the cabinet, what was typed, nor another phone’s change', async () => {
    const { data, editing } = await openCabinet();
    editing.startEditing();
    editing.type({ city: ' Тверь ' });
    editing.startEditing();
    network.online = false;
    await data.load();
    await editing.saveMemberProfileChanges();
    expect(takeAlerts()).toEqual([expect.stringContaining('Не удалось сохранить профиль: Нет связи')]);
    expect([viewOf(data.get()), data.get().offline]).toEqual(['member', true]);

    network.online = true;
    service.fault('GET /membership', { status: 500, times: 2 });
    await data.load();
    expect(viewOf(data.get())).toBe('member');
    stored().contact.address_line = 'ул. Новая, д. 7';
    await editing.saveMemberProfileChanges();
    expect(service.requests(UPSERT)[0]?.body).toMatchObject({
      city: 'Тверь',
      address_line: 'ул. Новая, д. 7',
      phone: '79000000101',
      postal_code: null,
    });
    expect(data.get()).toMatchObject({
      editing: false,
      offline: false,
      record: { profile: { city: 'Тверь' } },
    });
    expect(takeAlerts()).toEqual(['Данные обновлены: Профиль членства сохранён.']);
  });

  test('saving the phone leaves the other fields as typed, and a save holds though its refresh is lost', async () => {
    const { data, editing } = await openCabinet();
    editing.startEditing();
    editing.type({ city: 'Тверь' });
    editing.typePhone('9991234567');
    await editing.saveMemberPhone();
    expect(data.get().editing).toBe(true);
    expect(formOf(data.get())).toMatchObject({ city: 'Тверь', phone: '+7 (999) 123-45-67' });

    service.fault('GET /membership', { lose: 'request', times: 9 });
    await editing.saveMemberProfileChanges();
    expect(data.get()).toMatchObject({ editing: false, offline: true });
    expect(formOf(data.get()).city).toBe('Тверь');
    takeAlerts();
  });

  test('a birth date guessed from the age is shown, but only a typed one is stored', async () => {
    stored().contact.birth_date = null;
    const { data, editing } = await openCabinet();
    editing.startEditing();
    expect(formOf(data.get()).birthDate).toBe(`01.01.${new Date().getFullYear() - 34}`);
    await editing.saveMemberProfileChanges();
    expect([takeAlerts(), service.requests(UPSERT)]).toEqual([
      [expect.stringContaining('Некорректная дата')],
      [],
    ]);

    // As the phone's autofill gives it.
    editing.typeBirthDate('1990-03-12');
    expect(formOf(data.get()).birthDate).toBe('12.03.1990');
    editing.typeBirthDate('01011990');
    await editing.saveMemberProfileChanges();
    takeAlerts();
    expect(stored().contact.birth_date).toBe('1990-01-01');
  });

  test('personal data that could not be read are neither guessed nor wiped', async () => {
    stored().contact.postal_code = '170000';
    const { data, editing } = await openCabinet();
    data.patch({ offline: true, status: null, record: readMembershipProfile({ state: 'member_active' }) });
    editing.startEditing();
    expect(formOf(data.get()).birthDate).toBe('');

    editing.typeBirthDate('01011990');
    editing.typePhone('9991234567');
    editing.type({ fullName: 'Иванов Иван', email: 'i@mail.example', addressLine: 'ул. Новая, 1' });
    editing.type({ city: 'Тверь', country: 'Россия' });
    await editing.saveMemberProfileChanges();
    takeAlerts();
    expect(stored().contact).toMatchObject({ city: 'Тверь', postal_code: '170000' });
  });

  test('a confirmed phone is changed from the confirmed number on, and a refresh keeps what is typed', async () => {
    await setState('application_rejected');
    stored().phoneVerified = true;
    const { data, editing } = await openCabinet();
    const confirmed = formOf(data.get()).phone;
    editing.startPhoneChange();
    expect(data.get().changingPhone).toBe(true);
    await data.load();
    expect(data.get().changingPhone).toBe(false);

    editing.startPhoneChange();
    editing.typePhone('+7 (999) 123-4');
    await data.load();
    expect([data.get().changingPhone, formOf(data.get()).phone]).toEqual([true, '+7 (999) 123-4']);
    editing.startPhoneChange();
    expect(formOf(data.get()).phone).toBe(confirmed);
  });

  test('a refusal is shown in its own words, and closing the form brings the stored values back', async () => {
    const { data, editing } = await openCabinet();
    editing.startEditing();
    editing.type({ city: 'Тверь' });
    service.fault(UPSERT, { status: 422, body: { detail: 'Такого города нет.' } });
    await editing.saveMemberProfileChanges();
    expect(takeAlerts()).toEqual(['Не удалось сохранить профиль: Такого города нет.']);
    service.fault(UPSERT, { status: 502, body: '<html>Шлюз недоступен</html>' });
    await editing.saveMemberProfileChanges();
    expect(takeAlerts()).toEqual(['Не удалось сохранить профиль: Неизвестная ошибка']);
    editing.stopEditing();
    expect(formOf(data.get()).city).toBe('Примерск');
  });

  test.each([
    ['+7 ', '8 (999) 123-45-67', '+7 (999) 123-45-67', '79991234567'],
    ['+7 ', '9991234567', '+7 (999) 123-45-67', '79991234567'],
    ['+7 (8', '+7 (89', '+7 (9', '79'],
    ['+7 (999)', '+7 (999', '+7 (99', '799'],
    ['+7 (999) 1', '+7 (999) ', '+7 (999)', '7999'],
    ['+7 (999) 123-45-67', '+7 (999) 12345-67', '+7 (999) 124-56-7', '7999124567'],
    ['+7 (812) 1', '+7 812) 1', '+7 (812) 1', '78121'],
    ['+7 (9', '', '+7 ', '7'],
  ])('the phone %j changed to %j reads %j', (before, typed, shown, sent) => {
    expect(phoneAfterTyping(before, typed)).toBe(shown);
    expect(extractRuPhoneDigits(shown)).toBe(sent);
  });

  test.each([
    ['member_suspended', 'member'],
    ['member_excluded', 'excluded'],
    ['application_submitted', 'pending'],
    ['application_rejected', 'rejected'],
    ['guest', 'application'],
  ])('%s is shown as %s', async (state, view) => {
    await setState(state);
    expect(viewOf((await openCabinet()).data.get())).toBe(view);
  });
});

describe('leaving', () => {
  test('a closed membership stays closed though the connection dies right after; a refused one stays open', async () => {
    const cabinet = await openCabinet();
    async function close() {
      cabinet.leaving.closeMembership();
      answerAlert('Закрыть членство');
      await writeEnded(cabinet);
      return [takeAlerts(), hasMemberAccess(cabinet.data.get())];
    }
    service.fault('POST /membership/close', { status: 409, body: { detail: 'Есть доставка в пути.' } });
    expect(await close()).toEqual([['Ошибка: Есть доставка в пути.'], true]);

    service.fault('GET /membership', { lose: 'request', times: 9 });
    expect(await close()).toEqual([['Готово: Членство закрыто.'], false]);
    expect(stored().state).toBe('guest');
  });

  test('an unfinished deletion of one’s own goes on unchanged', async () => {
    await persistPendingAccountDeletion(confirmedMarker);
    const woken = jest.fn();
    const stop = appEvents.listen('velmo.accountDeletion.recoveryRetry', woken);
    await requestAccountDeletion('usr_solo');
    stop();
    expect(await readPendingAccountDeletion()).toEqual(confirmedMarker);
    expect(woken).toHaveBeenCalledTimes(1);
  });

  test('somebody else’s deletion bars one’s own, and stays', async () => {
    const marker = { ...confirmedMarker, user_id: 'usr_ward' };
    await persistPendingAccountDeletion(marker);
    await expect(requestAccountDeletion('usr_solo')).rejects.toThrow('к другому аккаунту');
    expect(await readPendingAccountDeletion()).toEqual(marker);
  });
});

describe('applying again', () => {
  async function fillIn() {
    await setState('application_rejected');
    const cabinet = await openCabinet();
    cabinet.application.startReapplication();
    INCOME_QUESTIONS.forEach(({ name }, index) => cabinet.application.answer(name, index % 3 === 0));
    cabinet.application.accept(true);
    return cabinet;
  }

  test('after new documents and a lost answer one application is filed, and its status opens', async () => {
    const { application, ways } = await fillIn();
    stored().listedAsMember = false;
    await service.control('POST /__control/membership/new-documents');
    await application.submitApplication();
    expect([takeAlerts(), application.get().accepted]).toEqual([
      [expect.stringContaining('Документы обновились')],
      false,
    ]);

    application.accept(true);
    service.fault(APPLY, { lose: 'answer' });
    await application.submitApplication();
    await application.submitApplication();
    expect(takeAlerts()[1]).toContain('ожидает рассмотрения');
    expect(ways.startAfresh.mock.calls).toEqual([['/membership/status']]);
    expect(stored().applications.map(({ status }) => status)).toEqual(['submitted', 'rejected']);
    expect(service.requests(APPLY)[0]?.body).toMatchObject({
      income_statement:
        'Имею самостоятельный заработок, государственные пособия не получаю, пенсию не получаю, получаю стипендию.',
    });
  });

  test('an admission at once names the number', async () => {
    const { application } = await fillIn();
    await service.control('POST /__control/membership/admission', { at_once: true });
    await application.submitApplication();
    expect(takeAlerts()).toEqual(['Вы приняты в пайщики: Членство активировано. Ваш номер пайщика: 1001.']);
  });

  test('a dead token ends the session and leads to the profile', async () => {
    const { application, ways } = await fillIn();
    service.refuseTokens('solo', 'token_expired');
    await application.submitApplication();
    answerAlert('Открыть профиль');
    expect(ways.leaveForProfile).toHaveBeenCalled();
    expect(await getAuthSession()).toBeNull();
  });

  test('without the service the built-in documents and a draft stand in', async () => {
    const { reader, bundle } = await openCabinet();
    network.online = false;
    await bundle.load();
    reader.openMembershipDocument('membership_edo');
    expect(reader.get().title).toBe('Электронный документооборот');
    reader.openMembershipDocument('payment_legal_regime');
    await reader.openApplicationPreview();
    expect(reader.get().content).toMatch(/mapp_solo[^]*Получаю пенсию: —/);
    expect(takeAlerts()).toEqual([
      expect.stringContaining('Документ недоступен'),
      expect.stringContaining('Показан черновик'),
    ]);
  });
});
