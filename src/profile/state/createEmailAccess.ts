/** Signing in, changing the address and signing out, on the profile tab. */
import { createStore } from '@/lib/createStore';
import { messageOf } from '@/lib/failureText';
import { detachProfileFromAccount } from '@/lib/profile/profileStore';
import { clearAuthSession, hydrateLoggedInProfileOnBoot } from '@/lib/session/authSessionService';
import { type CodePurpose, requestCode } from '@/lib/signIn/emailAuthClient';
import { signInWithCode } from '@/lib/signIn/signInWithCode';
import { alerts } from '@/platform/alerts';
import type { FormStore } from './createFormStore';
import { emailAuthErrorText } from './emailAuthErrorText';
import type { AskedField, TabView } from './tabView';

export interface EmailState {
  mode: CodePurpose;
  /** A guest's address, as typed. */
  input: string;
  /** A member's new address, as typed. */
  pendingEmail: string;
  code: string;
  verificationId: string;
  status: 'idle' | 'sending' | 'code_sent' | 'verifying' | 'verified' | 'error' | 'signing_out';
  message: string;
  /** A save is waiting for the sign-in. */
  needsAttention: boolean;
}

const IDLE: EmailState = {
  mode: 'login',
  input: '',
  pendingEmail: '',
  code: '',
  verificationId: '',
  status: 'idle',
  message: '',
  needsAttention: false,
};

const CONFIRMED = {
  login: {
    message: 'Почта подтверждена. Аккаунт восстановлен.',
    alert: 'Почта подтверждена. Аккаунт активирован.',
  },
  change_email: { message: 'Почта изменена и подтверждена.', alert: 'Почта успешно изменена.' },
};

export const isBusy = ({ status }: EmailState) => ['sending', 'verifying', 'signing_out'].includes(status);

export type EmailAccess = ReturnType<typeof createEmailAccess>;

export function createEmailAccess(forms: FormStore, view: TabView) {
  const store = createStore(IDLE);

  function address() {
    const { mode, input, pendingEmail } = store.get();
    return (mode === 'change_email' ? pendingEmail : input).trim().toLowerCase();
  }

  let owner = forms.get().userId;
  forms.subscribe(() => {
    if (owner === forms.get().userId) return;
    owner = forms.get().userId;
    if (!isBusy(store.get())) store.set(IDLE);
  });

  function tell(title: string, text: string, next: AskedField) {
    alerts.show(title, text, [{ text: 'Понятно', onPress: () => view.focus(next) }]);
  }

  async function attempt(field: 'email' | 'code', otherwise: string, work: () => Promise<void>) {
    try {
      if (!forms.get().userId) await forms.keepDraft();
      await work();
    } catch (error) {
      const message = emailAuthErrorText(messageOf(error) || otherwise);
      store.patch({ status: 'error', message });
      tell('Ошибка', message, field);
    }
  }

  async function handleEmailRequestCode() {
    const email = address();
    if (!email.includes('@')) return tell('Ошибка', 'Введи корректный email.', 'email');
    const { mode } = store.get();
    store.patch({ status: 'sending', message: '', verificationId: '', needsAttention: false });
    await attempt('email', 'Не удалось отправить код', async () => {
      const { verificationId, refusal } = await requestCode(email, mode);
      store.patch({ verificationId });
      if (refusal) throw refusal;
      store.patch({ status: 'code_sent', message: 'Код отправлен на почту.' });
      tell('Код отправлен', 'Проверь почту.', 'code');
    });
  }

  async function handleEmailConfirmCode() {
    const email = address();
    const { mode, code, verificationId } = store.get();
    if (!email.includes('@')) return tell('Ошибка', 'Введи корректный email.', 'email');
    if (!code) return tell('Ошибка', 'Введи код подтверждения.', 'code');
    store.patch({ status: 'verifying', message: '', needsAttention: false });
    await attempt('code', 'Не удалось подтвердить код', async () => {
      const { isNewAccount } = await signInWithCode(
        { email, code, verificationId, purpose: mode },
        { beforeSignIn: mode === 'login' ? forms.handOverTo : undefined },
      );
      await hydrateLoggedInProfileOnBoot();
      await forms.load();
      store.set({ ...IDLE, status: 'verified', message: CONFIRMED[mode].message });
      view.showSignedIn(isNewAccount);
      if (isNewAccount && !forms.get().form.name) tell('Готово', CONFIRMED[mode].alert, 'name');
      else alerts.show('Готово', CONFIRMED[mode].alert);
    });
  }

  async function handleEmailLogout() {
    store.set({ ...IDLE, status: 'signing_out' });
    let failure = '';
    try {
      await clearAuthSession();
      // Before the step that waits for the network: a guest's form would take up the member's draft.
      await forms.dropDraft();
      await detachProfileFromAccount();
    } catch (error) {
      failure = messageOf(error) || 'Не удалось выйти';
    }
    await forms.load();
    store.set(IDLE);
    if (failure) alerts.show('Ошибка', failure);
    else alerts.show('Готово', 'Вы вышли из аккаунта.');
  }

  function promptEmailConfirmation() {
    const { status } = store.get();
    store.patch({
      needsAttention: true,
      status: status === 'idle' ? 'error' : status,
      message:
        'Сначала подтвердите почту. Введённые данные профиля не сброшены — после подтверждения нажмите «Сохранить» ещё раз.',
    });
    view.reveal('email');
    tell(
      'Подтвердите почту',
      'Профиль сохраняется только после подтверждения email. Данные, которые вы уже ввели, останутся на экране.',
      status === 'code_sent' ? 'code' : 'email',
    );
  }

  /** A verification id belongs to the address that it was given for, and so does what was said of that one. */
  function editAddress(typed: Partial<EmailState>) {
    const { needsAttention, message } = store.get();
    store.patch({ ...typed, verificationId: '', message: needsAttention ? message : '' });
  }

  function beginChange() {
    store.set({ ...IDLE, mode: 'change_email' });
    view.focus('email');
  }

  function leaveChange() {
    if (store.get().mode === 'change_email' && !isBusy(store.get())) store.set(IDLE);
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    editInput: (input: string) => editAddress({ input }),
    editPendingEmail: (pendingEmail: string) => editAddress({ pendingEmail }),
    editCode: (text: string) => store.patch({ code: text.replace(/\s/g, '') }),
    handleEmailRequestCode,
    handleEmailConfirmCode,
    handleEmailLogout,
    promptEmailConfirmation,
    beginChange,
    leaveChange,
  };
}
