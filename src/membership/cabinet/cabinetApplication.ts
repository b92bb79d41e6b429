/*
 * Gathers the answers and the acceptance for a membership application and takes it through the
 * checks, the sending and the alert about the outcome. submitApplication reads the form from the
 * cabinet's data and the hash from the legal bundle, and stops at the first thing that is lacking.
 * Otherwise it sends through data.write, which does nothing while another write of the cabinet is
 * running. After a success the status is refreshed and worded by reportOutcome; a failure goes to
 * explainRefusal, which picks an alert by the codes in the message. Repeated attempts share one
 * request id until startReapplication replaces it.
 */
import { createStore } from '@/lib/createStore';
import { refreshMembershipStatus } from '@/lib/membership/heldMembership';
import type { IncomeAnswers } from '@/lib/membership/membershipClient';
import type { MembershipStatus } from '@/lib/membership/membershipRecords';
import { SessionEndedError } from '@/lib/session/endingDeadSession';
import { alerts } from '@/platform/alerts';
import { alertNoDocuments, alertUnderage, createMembershipRequestId, REFUSALS } from '../applying';
import type { LegalBundle } from '../createLegalBundle';
import { failureMessage } from '../failureMessage';
import { sendApplication } from './cabinetClient';
import { type CabinetData, type CabinetState, formOf, isPendingState } from './cabinetData';
import { extractRuPhoneDigits } from './cabinetPhone';
import { buildIncomeStatementRu, isAnswered } from './income';
import { birthDayOf, hintsOf, isUnderage, objectionToPerson } from './memberForm';

export interface CabinetWays {
  /** Over the cabinet, which keeps its answers. */
  openPersonalData(): void;
  /**
   * Offered when the session turns out to have ended during the sending, so that the member can
   * sign in again.
   */
  leaveForProfile(): void;
  /**
   * Called after an application has gone through. Only one that is known to be pending leads to
   * the status path.
   */
  startAfresh(path: '/membership' | '/membership/status'): void;
}

/**
 * A filled field is not enough: it must also have no hint against it. While there is no record the
 * email counts as unverified, so the result is false until the record is loaded.
 */
export function isProfileComplete(state: CabinetState): boolean {
  const form = formOf(state);
  const hints = hintsOf(form);
  const isFilled = form.fullName && birthDayOf(form) && form.email && form.correspondenceAddress;
  return (
    !!isFilled &&
    !hints.fullName &&
    !hints.birthDate &&
    !hints.email &&
    !!state.record?.profile.email_verified
  );
}

export function createCabinetApplication(data: CabinetData, bundle: LegalBundle, ways: CabinetWays) {
  const store = createStore({ answers: {} as Partial<IncomeAnswers>, accepted: false });
  // Outlives failures: an application whose answer was lost is then not filed a second time.
  let requestId = createMembershipRequestId();

  function startReapplication() {
    // A further application is a new request, so it must not go out under the id of the earlier
    // one. The answers stay, and only the acceptance has to be given again.
    requestId = createMembershipRequestId();
    store.patch({ accepted: false });
    data.patch({ reapplying: true });
  }

  function reportOutcome(status: MembershipStatus | null) {
    // An empty string in the user's part falls through to the membership's part, which ?? would
    // not allow. With a null status both values are undefined, and the last branch below is taken.
    const number = status?.user.member_id || status?.membership.member_id;
    const listing = status?.user.membership_status || status?.membership.registry_status;
    // One of the three signs is enough, and they are tested before the pending ones: a status that
    // is still "application_pending" but already has a member number is reported as accepted.
    if (status?.state === 'member_active' || listing === 'member' || number) {
      alerts.show(
        'Вы приняты в пайщики',
        `Членство активировано.${number ? ` Ваш номер пайщика: ${number}.` : ''}`,
      );
      ways.startAfresh('/membership');
    } else if (
      isPendingState(status?.state) ||
      ['submitted', 'pending'].includes(status?.application.status ?? '')
    ) {
      alerts.show('Заявка отправлена', 'Заявка на регистрацию членства создана и ожидает рассмотрения.');
      ways.startAfresh('/membership/status');
    } else {
      alerts.show('Заявка отправлена', 'Заявка создана. Статус обновится после обработки.');
      ways.startAfresh('/membership');
    }
  }

  async function explainRefusal(error: unknown) {
    const message = failureMessage(error);
    if (message.includes(REFUSALS.underage)) {
      alertUnderage();
    } else if (message.includes(REFUSALS.documentsChanged)) {
      // The acceptance was given to the earlier documents. It is withdrawn before the new ones
      // load, so a further attempt stops at the acceptance check until the member accepts again.
      store.patch({ accepted: false });
      await bundle.load();
      alerts.show('Документы обновились', 'Откройте ссылки ещё раз и повторно примите актуальные условия.');
    } else if (message.includes(REFUSALS.alreadyFiled)) {
      // Loaded before the alert, so that the cabinet can already show the existing application
      // behind it.
      await data.load();
      alerts.show(
        'Заявка уже есть',
        'Для этого пользователя уже существует активная заявка на регистрацию членства.',
      );
    } else {
      alerts.show('Не удалось отправить заявку', message);
    }
  }

  async function submitApplication() {
    // Everything that is sent is read here, once. What is typed or answered while the request is
    // under way does not change it.
    const { userId } = data.get();
    const { answers, accepted } = store.get();
    const form = formOf(data.get());
    const objection = objectionToPerson(form);
    const sha256 = bundle.sha256();
    // Comes before the other objections, so an underage person gets the alert about age even when
    // another field is at fault too.
    if (isUnderage(form)) return alertUnderage();
    if (objection) return alerts.show(objection.title, objection.text);
    if (!form.correspondenceAddress) {
      return alerts.show(
        'Профиль заполнен не полностью',
        'Укажите в профиле адрес пребывания для корреспонденции.',
        [
          { text: 'Позже', style: 'cancel' },
          { text: 'Открыть профиль', onPress: ways.openPersonalData },
        ],
      );
    }
    if (!accepted)
      return alerts.show('Требуется принятие условий', 'Подтвердите, что приняли все условия заявления.');
    if (!sha256) return alertNoDocuments();
    // A "no" counts as an answer; only a question left open stops here. The check also narrows the
    // answers to the complete type that sendApplication takes.
    if (!isAnswered(answers)) return;

    const application = {
      request_id: requestId,
      ...answers,
      income_statement: buildIncomeStatementRu(answers),
      accept_all_terms: accepted,
      legal_bundle_sha256: sha256,
    };
    async function send(isSameMember: () => boolean) {
      try {
        await sendApplication(userId, extractRuPhoneDigits(form.phone), application);
      } catch (error) {
        // An ended session gets its own alert and a way to sign in, and the write then ends
        // without explainRefusal. Other errors are thrown on and reach it through data.write.
        if (!(error instanceof SessionEndedError)) throw error;
        return alerts.show(
          'Нужно войти снова',
          'Сохранённая сессия больше не связана с аккаунтом на сервере. Войдите или зарегистрируйтесь снова.',
          [{ text: 'Открыть профиль', onPress: ways.leaveForProfile }],
        );
      }
      // A value without an answer behind it may be an older one. It is passed on as null, which
      // gives the neutral wording instead of a wrong standing.
      const { value, answered } = await refreshMembershipStatus(userId);
      if (isSameMember()) reportOutcome(answered ? value : null);
    }
    await data.write('application', send, explainRefusal);
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    answer: (name: keyof IncomeAnswers, value: boolean) =>
      store.patch({ answers: { ...store.get().answers, [name]: value } }),
    accept: (accepted: boolean) => store.patch({ accepted }),
    startReapplication,
    submitApplication,
  };
}
