import { router, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ACCOUNT_DELETION_RECOVERY_RETRY_EVENT } from '@/lib/accountDeletion/pendingAccountDeletion';
import { messageOf } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { handOverRegistrationDraft } from '@/lib/profile/registrationDraft';
import { readText } from '@/lib/read';
import { getAuthSession, hydrateLoggedInProfileOnBoot } from '@/lib/session/authSessionService';
import { readAwaitedCode, rememberAwaitedCode } from '@/lib/signIn/awaitedCode';
import { requestCode } from '@/lib/signIn/emailAuthClient';
import { signInWithCode } from '@/lib/signIn/signInWithCode';
import { alerts } from '@/platform/alerts';
import { appEvents } from '@/platform/appEvents';
import { useLatest } from '@/ui/useLatest';
import type { SignInPurpose } from './signInPurpose';

export type SignInField = 'email' | 'code';

const normalizeEmail = (text: unknown) => readText(text).toLowerCase();

/** What is meant for members is in Russian. Any other message is a machine's: the phone's, a gateway's or our own. */
function wordsForMember(error: unknown, otherwise: string): string {
  const message = messageOf(error);
  if (/[а-яё]/i.test(message)) return message;
  log.warn('email sign-in failed', errorFields(error));
  return otherwise;
}

/** The address that the form opens with, and the code that is already on its way there, if any. */
async function whereToResume(recovery: boolean) {
  const awaited = await readAwaitedCode();
  const email = (recovery && normalizeEmail((await getAuthSession())?.email)) || awaited?.email || '';
  return { email, awaited: awaited?.email === email ? awaited : null };
}

/**
 * `onTypeNext` names the field in which the member begins, or goes on once they have dismissed an alert; null while
 * they wait.
 */
export function useEmailSignIn(purpose: SignInPurpose, onTypeNext: (field: SignInField | null) => void) {
  const navigation = useNavigation();
  const [emailText, setEmailText] = useState('');
  const [code, setCode] = useState('');
  const [verificationId, setVerificationId] = useState('');
  const [step, setStep] = useState<SignInField>('email');
  const [busy, setBusy] = useState(false);
  const typeNext = useLatest(onTypeNext);
  const hasTyped = useRef(false);
  const email = normalizeEmail(emailText);
  const recovery = purpose.kind === 'recovery';

  useEffect(() => {
    void whereToResume(recovery).then((resumed) => {
      if (hasTyped.current) return;
      setEmailText(resumed.email);
      typeNext(resumed.awaited ? 'code' : 'email');
      if (!resumed.awaited) return;
      setVerificationId(resumed.awaited.verificationId);
      setStep('code');
    });
  }, [recovery, typeNext]);

  function tell(title: string, text: string, next: SignInField) {
    alerts.show(title, text, [{ text: 'Понятно', onPress: () => typeNext(next) }]);
  }

  async function whileBusy(work: () => Promise<void>, failureText: string) {
    typeNext(null);
    setBusy(true);
    await work().catch((error: unknown) => tell('Ошибка', wordsForMember(error, failureText), step));
    setBusy(false);
  }

  async function askForCode() {
    setVerificationId('');
    // Should the answer be lost, the stored id would stand in the way of the new code.
    if (step === 'code') await rememberAwaitedCode({ email, verificationId: '' });
    const request = await requestCode(email);
    setVerificationId(request.verificationId);
    if (request.refusal) throw request.refusal;
    await rememberAwaitedCode({ email, verificationId: request.verificationId });
    setStep('code');
    tell('Код отправлен', 'Проверь почту.', 'code');
  }

  async function signIn() {
    await signInWithCode(
      { email, code, verificationId },
      { recovery, beforeSignIn: handOverRegistrationDraft },
    );
    if (purpose.kind === 'recovery') {
      alerts.show('Email подтверждён', 'Завершаем сохранённый запрос на удаление. Не закрывайте приложение.');
      appEvents.emit(ACCOUNT_DELETION_RECOVERY_RETRY_EVENT);
      return;
    }
    await hydrateLoggedInProfileOnBoot();
    alerts.show('Готово', 'Вход выполнен.');
    // A member who did not wait stays where they went. A `replace` would lay a second set of tabs on the first.
    if (navigation.isFocused()) router.dismissTo(purpose.to);
  }

  function handleRequestCode() {
    if (!email.includes('@')) tell('Ошибка', 'Введи корректный email.', 'email');
    else void whileBusy(askForCode, 'Не удалось отправить код');
  }

  function handleConfirmCode() {
    if (!email.includes('@')) tell('Ошибка', 'Некорректный email.', 'email');
    else if (!code) tell('Ошибка', 'Введи код.', 'code');
    else void whileBusy(signIn, 'Не удалось подтвердить код');
  }

  function editEmail(text: string) {
    hasTyped.current = text.trim() !== '';
    setEmailText(text);
    setVerificationId('');
  }

  // Letters print codes in groups, and a paste brings the gaps along.
  const editCode = (text: string) => setCode(text.replace(/\s/g, ''));

  return { emailText, code, step, busy, editEmail, editCode, handleRequestCode, handleConfirmCode };
}
