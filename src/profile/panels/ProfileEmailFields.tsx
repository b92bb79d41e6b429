import { useSyncExternalStore } from 'react';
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
import { type EmailAccess, type EmailState, isBusy } from '../state/createEmailAccess';
import { Hint } from './SectionHeader';

interface EmailFieldsProps {
  access: EmailAccess;
  loggedIn: boolean;
  email: string;
  field: Chain<'email' | 'code'>;
}

export function ProfileEmailFields({ access, loggedIn, email, field }: EmailFieldsProps) {
  const state = useSyncExternalStore(access.subscribe, access.get);
  const largeText = useLargeText();
  const busy = isBusy(state);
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
            <Button variant="secondary" label="Сменить почту" disabled={busy} onPress={access.beginChange} />
            <Button
              variant="danger"
              label="Выйти"
              disabled={busy}
              busy={state.status === 'signing_out'}
              onPress={access.handleEmailLogout}
            />
          </ButtonRow>
        </Card>
      )}
      {(!loggedIn || state.mode === 'change_email') && (
        <CodeExchange state={state} access={access} field={field} />
      )}
      {!!state.message && <Notice kind={messageKind(state)} text={state.message} />}
    </>
  );
}

function messageKind({ status, needsAttention }: EmailState) {
  if (needsAttention) return 'warning';
  return status === 'error' ? 'error' : 'success';
}

function CodeExchange({
  state,
  access,
  field,
}: { state: EmailState } & Pick<EmailFieldsProps, 'access' | 'field'>) {
  const { mode, address, code, status } = state;
  const busy = isBusy(state);
  const isCodeOut = status === 'code_sent' || status === 'verifying';
  const isConfirmNext = isCodeOut || code !== '';
  const requestLabel = isCodeOut ? 'Отправить код повторно' : 'Получить код';
  return (
    <>
      <TextField
        {...field('email')}
        label={mode === 'change_email' ? 'Новая почта' : 'Электронная почта'}
        placeholder="name@example.ru"
        inputMode="email"
        autoComplete="email"
        autoCapitalize="none"
        autoCorrect={false}
        enterKeyHint="send"
        readOnly={busy}
        value={address}
        onChangeText={access.editAddress}
        onSubmitEditing={access.handleEmailRequestCode}
      />
      <Button
        variant={isConfirmNext ? 'secondary' : 'primary'}
        label={status === 'sending' ? 'Отправляем код…' : requestLabel}
        disabled={busy}
        busy={status === 'sending'}
        onPress={access.handleEmailRequestCode}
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
        onChangeText={access.editCode}
        onSubmitEditing={access.handleEmailConfirmCode}
        style={styles.code}
      />
      <Button
        variant={isConfirmNext ? 'primary' : 'secondary'}
        label={status === 'verifying' ? 'Проверяем…' : 'Подтвердить почту'}
        disabled={busy || !code}
        busy={status === 'verifying'}
        onPress={access.handleEmailConfirmCode}
      />
    </>
  );
}

const styles = StyleSheet.create({ code: { marginTop: space.sm } });
