/*
 * Draws signing in by an emailed code, and for a signed-in member the current address with buttons
 * to change it or leave. It holds no state of its own: mode, status, texts and message come in as
 * props, and each action is a callback. `CodeExchange` serves both the first sign-in and a change
 * of address, and `mode` tells them apart. `status` drives the labels, the spinners and which
 * button stands out.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Chain } from '../screen/useTabView';
import { type EmailState, isBusy } from '../state/createEmailAccess';
import { Hint } from './SectionHeader';

export interface AccountProps {
  loggedIn: boolean;
  email: string;
  /**
   * Links the email and code fields. `CodeExchange` spreads the link first and then sets its own
   * submit handlers, so Enter requests or confirms a code and doesn't just move on.
   */
  field: Chain<'email' | 'code'>;
}

/**
 * Takes in the whole `EmailState`, so the store's state can be spread straight into the props and
 * `isBusy` can be asked about the props themselves.
 */
interface EmailFieldsProps extends AccountProps, EmailState {
  onInput: (text: string) => void;
  onPendingEmail: (text: string) => void;
  onCode: (text: string) => void;
  onRequest: () => void;
  onConfirm: () => void;
  onLogout: () => void;
  onChangeEmail: () => void;
}

export function ProfileEmailFields(props: EmailFieldsProps) {
  const { loggedIn, email, mode, status, message, onLogout, onChangeEmail } = props;
  const largeText = useLargeText();
  // One flag for all requests: while any of them runs, the buttons are disabled, and only the one
  // whose status matches shows a spinner.
  const busy = isBusy(props);
  // During a change of address the card with the current email stays, and the exchange opens below
  // it, so the old address remains visible until the new one is confirmed.
  return (
    <>
      <AppText variant="small" tone="soft">
        {loggedIn
          ? 'Почта подтверждена. По ней вы входите в свой аккаунт на другом устройстве.'
          : 'Введите почту — отправим код для входа. Если аккаунт уже есть, восстановим его данные. При первом входе создадим аккаунт, затем можно заполнить личные данные.'}
      </AppText>
      {loggedIn && (
        <Card variant="rail">
          <View>
            <Hint>Текущая почта</Hint>
            <AppText variant={largeText ? 'smallStrong' : 'bodyStrong'} selectable>
              {email}
            </AppText>
          </View>
          <ButtonRow>
            <Button variant="secondary" label="Сменить почту" disabled={busy} onPress={onChangeEmail} />
            <Button
              variant="danger"
              label="Выйти"
              disabled={busy}
              busy={status === 'signing_out'}
              onPress={onLogout}
            />
          </ButtonRow>
        </Card>
      )}
      {(!loggedIn || mode === 'change_email') && <CodeExchange {...props} />}
      {!!message && <Notice kind={messageKind(props)} text={message} />}
    </>
  );
}

/**
 * The warning is looked at first, so it wins even when the status is an error. A message that is
 * neither is shown as a success.
 */
function messageKind({ status, needsAttention }: EmailState) {
  if (needsAttention) return 'warning';
  return status === 'error' ? 'error' : 'success';
}

function CodeExchange(props: EmailFieldsProps) {
  const { mode, input, pendingEmail, code, status, field } = props;
  const { onInput, onPendingEmail, onCode, onRequest, onConfirm } = props;
  // Chooses the text the email field edits. The new address lives in `pendingEmail`, apart from
  // `input`, so the value and its handler must switch together.
  const isChange = mode === 'change_email';
  const busy = isBusy(props);
  // Verifying counts as well, or the request button would fall back to its first label while the
  // code is being checked.
  const isCodeOut = status === 'code_sent' || status === 'verifying';
  // A code already typed also makes confirming the main step, even if the status doesn't say that
  // one was sent. The two buttons swap variants on this flag, so exactly one is primary.
  const isConfirmNext = isCodeOut || code !== '';
  const requestLabel = isCodeOut ? 'Отправить код повторно' : 'Получить код';
  return (
    <>
      <TextField
        {...field('email')}
        label={isChange ? 'Новая почта' : 'Электронная почта'}
        placeholder="name@example.ru"
        inputMode="email"
        autoComplete="email"
        autoCapitalize="none"
        autoCorrect={false}
        enterKeyHint="send"
        readOnly={busy}
        value={isChange ? pendingEmail : input}
        onChangeText={isChange ? onPendingEmail : onInput}
        onSubmitEditing={onRequest}
      />
      <Button
        variant={isConfirmNext ? 'secondary' : 'primary'}
        label={status === 'sending' ? 'Отправляем код…' : requestLabel}
        disabled={busy}
        busy={status === 'sending'}
        onPress={onRequest}
      />
      <TextField
        {...field('code')}
        label="Код из письма"
        placeholder="Введите код"
        inputMode="numeric"
        autoComplete="one-time-code"
        selectTextOnFocus
        readOnly={busy}
        value={code}
        onChangeText={onCode}
        onSubmitEditing={onConfirm}
        style={styles.code}
      />
      <Button
        variant={isConfirmNext ? 'primary' : 'secondary'}
        label={status === 'verifying' ? 'Проверяем…' : 'Подтвердить почту'}
        disabled={busy || !code}
        busy={status === 'verifying'}
        onPress={onConfirm}
      />
    </>
  );
}

const styles = StyleSheet.create({ code: { marginTop: space.sm } });
