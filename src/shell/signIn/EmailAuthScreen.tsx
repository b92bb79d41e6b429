/*
 * Draws the email sign-in form in two steps on one screen: first the address, then the address
 * together with the code from the letter. It holds no state of its own. useEmailSignIn owns the
 * texts, the step, the busy flag and the two actions, while useFieldFocus owns the refs and
 * decides where the focus and the scroll go. The screen joins the two and passes the whole form on
 * to the buttons in the footer.
 */
import { StyleSheet, View } from 'react-native';
import { AboveKeyboard } from '@/ui/AboveKeyboard';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { IconButton } from '@/ui/IconButton';
import { TextField } from '@/ui/TextField';
import { space, surfaces } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { SignInPicture } from './SignInPicture';
import type { SignInPurpose } from './signInPurpose';
import { useEmailSignIn } from './useEmailSignIn';
import { useFieldFocus } from './useFieldFocus';

/** The card stands on the keyboard. Short of room its fields scroll, and its buttons stay in sight. */
export function EmailAuthScreen({ purpose }: { purpose: SignInPurpose }) {
  // The top inset is padding on the screen. The bottom one goes to AboveKeyboard and into the
  // card's margin, so Body gets 0 and does not add it again.
  const insets = useInsets();
  // showLastField runs whenever the card's layout changes, for instance when the code field
  // appears or the keyboard takes room. codeRef is empty until the code step is drawn, hence the
  // optional call on it below.
  const { emailRef, codeRef, scrollRef, focusAfterAlert, showLastField } = useFieldFocus();
  // Comes after useFieldFocus because it needs focusAfterAlert, its way to move the focus without
  // holding the refs itself.
  const form = useEmailSignIn(purpose, focusAfterAlert);

  // The card, the panel and the panel's content must all be able to shrink. React Native views do
  // not shrink by default, so one rigid link in that chain would push the buttons out of sight
  // instead of letting the fields scroll. The email field's enter key follows the step: it sends
  // the request first, and later moves on to the code. While a request runs both fields are
  // read-only, so their text stays visible but cannot drift from what was sent.
  return (
    <AboveKeyboard bottomInset={insets.bottom} style={[styles.screen, { paddingTop: insets.top }]}>
      <IconButton
        icon="arrow-left"
        label="Назад"
        tone="text"
        style={styles.back}
        onPress={() => goBack('/(tabs)')}
      />
      <SignInPicture letterSent={form.step === 'code'} />
      <View style={[styles.card, { marginBottom: insets.bottom + space.md }]} onLayout={showLastField}>
        <VmPremiumPanel variant="instrument" style={styles.shrinking} contentStyle={styles.shrinking}>
          <Body bottomInset={0} scrollRef={scrollRef} footer={<Buttons {...form} />}>
            <View style={styles.heading}>
              <AppText variant="title" role="heading">
                Вход по email
              </AppText>
              <AppText variant="small" tone="muted">
                Один email = один аккаунт. После входа вернётся тот же user_id.
              </AppText>
            </View>
            <TextField
              ref={emailRef}
              label="Email"
              icon="email-outline"
              placeholder="name@example.ru"
              inputMode="email"
              autoComplete="email"
              autoCapitalize="none"
              autoCorrect={false}
              enterKeyHint={form.step === 'email' ? 'send' : 'next'}
              readOnly={form.busy}
              value={form.emailText}
              onChangeText={form.editEmail}
              onSubmitEditing={
                form.step === 'email' ? form.handleRequestCode : () => codeRef.current?.focus()
              }
            />
            {form.step === 'code' && (
              <Appear>
                <TextField
                  ref={codeRef}
                  label="Код из письма"
                  icon="key-outline"
                  placeholder="Введите код"
                  inputMode="numeric"
                  autoComplete="one-time-code"
                  autoCorrect={false}
                  enterKeyHint="go"
                  selectTextOnFocus
                  inputStyle={!!form.code && styles.code}
                  readOnly={form.busy}
                  value={form.code}
                  onChangeText={form.editCode}
                  onSubmitEditing={form.handleConfirmCode}
                />
              </Appear>
            )}
          </Body>
        </VmPremiumPanel>
      </View>
    </AboveKeyboard>
  );
}

/**
 * Gets the whole form by spreading and picks out what it needs, so renaming one of these in the
 * hook has to be followed here. Both steps ask for a code through the same handler; the code step
 * merely offers it as a resend.
 */
function Buttons({ step, busy, handleRequestCode, handleConfirmCode }: ReturnType<typeof useEmailSignIn>) {
  if (step === 'email') {
    return <Button label={busy ? 'Отправка...' : 'Получить код'} busy={busy} onPress={handleRequestCode} />;
  }
  // Both buttons are blocked while a request runs, so a resend and a confirmation cannot overlap.
  // The tests find the buttons by these labels, the busy one included.
  return (
    <>
      <Button label={busy ? 'Проверка...' : 'Войти'} busy={busy} onPress={handleConfirmCode} />
      <Button variant="secondary" label="Отправить код заново" disabled={busy} onPress={handleRequestCode} />
    </>
  );
}

/**
 * The card's bottom margin is missing here because it depends on the inset and is added where the
 * card is drawn. The code style is applied only once something is typed, which leaves the
 * placeholder in ordinary type; tabular figures give the digits equal width.
 */
const styles = StyleSheet.create({
  screen: { overflow: 'hidden', backgroundColor: surfaces.screen },
  back: { alignSelf: 'flex-start', marginLeft: space.xs, marginTop: space.xxs, marginBottom: space.sm },
  card: { flexShrink: 1, marginHorizontal: space.lg },
  shrinking: { flexShrink: 1 },
  heading: { gap: space.xs, paddingTop: space.md },
  // The line keeps its height, so the field does not jump at the first digit.
  code: { fontSize: 22, fontWeight: '700', letterSpacing: 6, fontVariant: ['tabular-nums'] },
});
