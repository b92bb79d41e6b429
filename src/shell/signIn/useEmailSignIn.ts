/*
 * Runs the two steps of signing in by email: asking for a code, then confirming it. Both go
 * through one wrapper that marks the form busy, turns a thrown error into an alert and ends the
 * wait. The verification id from the first step is kept in state for the second, and editing the
 * address discards it. The field to type in next is reported through the callback, at first once
 * the session has been read and later when an alert is dismissed.
 */
import { router, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ACCOUNT_DELETION_RECOVERY_RETRY_EVENT } from '@/lib/accountDeletion/pendingAccountDeletion';
import { messageOf } from '@/lib/failureText';
import { handOverRegistrationDraft } from '@/lib/profile/registrationDraft';
import { readText } from '@/lib/read';
import { getAuthSession, hydrateLoggedInProfileOnBoot } from '@/lib/session/authSessionService';
import { requestCode } from '@/lib/signIn/emailAuthClient';
import { signInWithCode } from '@/lib/signIn/signInWithCode';
import { alerts } from '@/platform/alerts';
import { appEvents } from '@/platform/appEvents';
import { useLatest } from '@/ui/useLatest';
import type { SignInPurpose } from './signInPurpose';

export type SignInField = 'email' | 'code';

const normalizeEmail = (text: unknown) => readText(text).toLowerCase();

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
  // A ref, because the session arrives after the first render and its callback must see what was
  // typed meanwhile. A late session then neither overwrites the address nor moves the focus.
  const hasTyped = useRef(false);
  const email = normalizeEmail(emailText);
  const recovery = purpose.kind === 'recovery';

  useEffect(() => {
    void getAuthSession().then((session) => {
      if (hasTyped.current) return;
      if (recovery) setEmailText(normalizeEmail(session?.email));
      typeNext('email');
    });
  }, [recovery, typeNext]);

  function tell(title: string, text: string, next: SignInField) {
    alerts.show(title, text, [{ text: 'Понятно', onPress: () => typeNext(next) }]);
  }

  async function whileBusy(work: () => Promise<void>, failureText: string) {
    typeNext(null);
    setBusy(true);
    // The catch settles every failure, so the line after it runs in either case. `step` is the one
    // from the render that started the work: a failed confirmation leads back to the code field.
    await work().catch((error: unknown) => tell('Ошибка', messageOf(error) || failureText, step));
    setBusy(false);
  }

  async function askForCode() {
    // If no answer comes, `requestCode` throws and the id stays empty, so none is left from an
    // earlier request.
    setVerificationId('');
    const request = await requestCode(email);
    // Stored before the refusal is thrown; otherwise the id that a refusal may carry would be
    // lost.
    setVerificationId(request.verificationId);
    if (request.refusal) throw request.refusal;
    setStep('code');
    tell('Код отправлен', 'Проверь почту.', 'code');
  }

  async function signIn() {
    await signInWithCode(
      { email, code, verificationId },
      { recovery, beforeSignIn: handOverRegistrationDraft },
    );
    // Recovery ends here: the event hands over to the pending deletion, and neither the profile is
    // loaded nor the screen left.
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
    // An emptied or blank field counts as untouched, so a session that arrives later may still
    // fill it.
    hasTyped.current = text.trim() !== '';
    setEmailText(text);
    setVerificationId('');
  }

  // Letters print codes in groups, and a paste brings the gaps along.
  const editCode = (text: string) => setCode(text.replace(/\s/g, ''));

  return { emailText, code, step, busy, editEmail, editCode, handleRequestCode, handleConfirmCode };
}
