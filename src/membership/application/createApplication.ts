/*
 * Holds the state of one membership application and the steps that change it: accepting,
 * previewing the statement, reading linked documents and submitting. The hash of the loaded legal
 * bundle ties these together, as it goes with both the preview and the application. When the
 * documents turn out to have changed, the acceptance is withdrawn and the bundle loaded again. The
 * request id stays the same from one submit to the next until one succeeds.
 */
import { createStore } from '@/lib/createStore';
import {
  buildMembershipApplicationAnswers,
  fetchMembershipApplicationPreview,
  submitMembershipApplication,
  upsertMembershipProfile,
} from '@/lib/membership/membershipClient';
import { createNewestRun } from '@/lib/newestRun';
import { ownIdentity } from '@/lib/session/authSession';
import { SessionEndedError } from '@/lib/session/endingDeadSession';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import {
  alertNoDocuments,
  alertNoSuchDocument,
  alertUnderage,
  createMembershipRequestId,
  REFUSALS,
} from '../applying';
import { createLegalBundle } from '../createLegalBundle';
import { failureMessage } from '../failureMessage';
import { type Applicant, contactOf, isUnderage, missingFields } from './applicant';
import type { DocumentLinks } from './statementRuns';

type Statement =
  | { kind: 'loading' }
  | { kind: 'failed'; text: string }
  | { kind: 'ready'; text: string; links: DocumentLinks };

export interface ApplicationState {
  accepted: boolean;
  submitting: boolean;
  /** The document lies over the statement. Both keep their content while they slide out. */
  window: 'none' | 'statement' | 'document';
  statement: Statement;
  document: { title: string; content: string };
}

export type Application = ReturnType<typeof createApplication>;

/**
 * Failures are told apart by their text, so this covers both the code thrown in `fetchStatement`
 * and a message that contains 401.
 */
const needsSignIn = (message: string) => /user_auth_required|401/.test(message);

export function createApplication() {
  const store = createStore<ApplicationState>({
    accepted: false,
    submitting: false,
    window: 'none',
    statement: { kind: 'loading' },
    document: { title: '', content: '' },
  });
  const bundle = createLegalBundle();
  const previews = createNewestRun();
  // Outlives failures: an application whose answer was lost is then not filed a second time.
  let requestId = createMembershipRequestId();

  async function renewDocuments() {
    // An acceptance belongs to the documents it was given for, so it is cleared before others are
    // loaded.
    store.patch({ accepted: false });
    await bundle.load();
  }

  async function fetchStatement(
    applicant: Applicant,
    sha256: string,
    signal: AbortSignal,
  ): Promise<Statement> {
    const user_id = await ownIdentity();
    if (!user_id) throw new Error('user_auth_required');
    const contact = contactOf(applicant);
    // Only an empty birth date is turned into null; other gaps are sent as they are, since a
    // preview does not require a complete profile.
    const preview = await fetchMembershipApplicationPreview(
      {
        user_id,
        ...contact,
        birth_date: contact.birth_date || null,
        ...buildMembershipApplicationAnswers(),
        legal_bundle_sha256: sha256,
      },
      signal,
    );
    // The text must come from the same documents the member is asked to accept. Throwing the
    // refusal's own words leads a mismatch into the same handling as a refusal.
    if (preview.legal_bundle_sha256 !== sha256) throw new Error(REFUSALS.documentsChanged);
    return { kind: 'ready', text: preview.text, links: preview.document_links };
  }

  async function explainStatementFailure(message: string): Promise<string> {
    if (needsSignIn(message)) return 'Сначала подтвердите почту в блоке регистрации.';
    if (!message.includes(REFUSALS.documentsChanged))
      return 'Полный текст заявления не загрузился. Попробуйте ещё раз.';
    await renewDocuments();
    return 'Документы обновились. Закройте окно, обновите документы и откройте заявление снова.';
  }

  async function openStatement(applicant: Applicant) {
    // Without a bundle hash, or with an underage applicant, an alert is shown and the window stays
    // as it was.
    const sha256 = bundle.sha256();
    if (isUnderage(applicant)) return alertUnderage();
    if (!sha256) return alertNoDocuments();

    // Opening the statement again makes the earlier request outdated; its late result fails the
    // `isCurrent` check below and is not shown.
    const run = previews.begin();
    store.patch({ window: 'statement', statement: { kind: 'loading' } });
    // Failures become a `failed` statement. Explaining one may also renew the documents, and the
    // text appears only after that.
    const statement = await fetchStatement(applicant, sha256, run.signal).catch(
      async (error: unknown): Promise<Statement> => ({
        kind: 'failed',
        text: await explainStatementFailure(failureMessage(error)),
      }),
    );
    if (run.isCurrent()) store.patch({ statement });
  }

  function openDocument(code: string) {
    // The window changes only if the code is in the loaded bundle. The statement stays in the
    // state for the way back.
    const document = bundle.find(code);
    if (document) store.patch({ window: 'document', document });
    else alertNoSuchDocument();
  }

  // The message is searched for known words, and one that matches nothing is shown to the member
  // as it is.
  async function explainRefusal(message: string, reloadProfile: () => Promise<unknown>) {
    if (message.includes(REFUSALS.documentsChanged)) {
      await renewDocuments();
      alerts.show('Документы обновились', 'Откройте актуальные документы и примите условия повторно.');
    } else if (message.includes(REFUSALS.alreadyFiled)) {
      await reloadProfile();
      alerts.show('Заявка уже отправлена', 'Активное заявление уже находится на рассмотрении.');
    } else if (message.includes(REFUSALS.underage)) {
      alertUnderage();
    } else if (needsSignIn(message)) {
      alerts.show('Нужно войти снова', 'Подтвердите почту и повторите отправку заявления.');
    } else {
      alerts.show('Не удалось отправить заявку', message);
    }
  }

  async function submit(applicant: Applicant, onChanged?: () => Promise<unknown>) {
    const { accepted, submitting } = store.get();
    const missing = missingFields(applicant);
    const sha256 = bundle.sha256();
    // Stands before the alerts, so a second tap during sending does nothing. After it, the first
    // condition that fails is the only one reported.
    if (submitting) return;
    if (missing) return alerts.show('Заполните профиль', `Не заполнено: ${missing}.`);
    if (isUnderage(applicant)) return alertUnderage();
    if (!accepted)
      return alerts.show('Требуется принятие условий', 'Поставьте отметку «Принял все условия».');
    if (!sha256) return alertNoDocuments();

    // Taken before the first await, so a change of member during a request is noticed afterwards.
    const isSameMember = watchMember();
    // Errors of the host's reload are swallowed here; otherwise the catch below would report a
    // filed application as failed.
    const reloadProfile = async () => onChanged?.().catch(() => {});
    store.patch({ submitting: true });
    try {
      const userId = await ownIdentity();
      if (!isSameMember()) return;
      if (!userId)
        return alerts.show('Подтвердите почту', 'Сначала подтвердите email в блоке регистрации выше.');
      // If saving the profile fails, the submit ends here with nothing filed.
      await upsertMembershipProfile(userId, contactOf(applicant));
      const { auto_approved } = await submitMembershipApplication(userId, requestId, sha256, accepted);
      // Replaced only after success. If the first try loses its answer, the second sends the same
      // id, and a third after that success gets a new one. It precedes the member check because
      // the id is used up whoever is signed in by now.
      requestId = createMembershipRequestId();
      if (!isSameMember()) return;
      await reloadProfile();
      if (!auto_approved) alerts.show('Заявка отправлена', 'Заявление принято и ожидает рассмотрения.');
    } catch (error) {
      // An ended session is reported without asking `isSameMember`; other failures are told only
      // to the member who sent the application.
      if (error instanceof SessionEndedError) await explainRefusal('user_auth_required', reloadProfile);
      else if (isSameMember())
        await explainRefusal(failureMessage(error, 'membership_apply_failed'), reloadProfile);
    } finally {
      // Also runs after the early returns inside the `try`, so the button does not stay busy.
      store.patch({ submitting: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    bundle,
    accept: (accepted: boolean) => store.patch({ accepted }),
    openStatement,
    closeStatement: () => store.patch({ window: 'none' }),
    openDocument,
    // The document lies over the statement, so closing it goes back one step and not out of both.
    closeDocument: () => store.patch({ window: 'statement' }),
    submit,
  };
}
