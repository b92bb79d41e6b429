/*
 * Floats a card above the tab bar while an account deletion is being checked or has failed. A null
 * error means the check is running: the text says so and the retry button is busy. An error brings
 * its own message and, if a new confirmation could help, a button that leads to the email sign-in.
 * The card holds no state of its own; retrying and dismissing are left to the caller.
 */
import { router } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { space } from '@/ui/theme';
import { useInsets } from '@/ui/useInsets';
import { useLargeText } from '@/ui/useLargeText';
import { useTyping } from '@/ui/useTyping';
import { floatingCard } from '../floatingCard';
import { useTabBarSize } from '../tabs/useTabBarSize';
import type { DeletionError } from './deletionGate';

/**
 * Stands in for the error's message while there is none.
 */
const CHECKING = 'Проверяем сохранённый запрос. Данные будут очищены только после подтверждения сервера.';

interface DeletionBannerProps {
  /** Null while the deletion is being checked. */
  error: DeletionError | null;
  onRetry: () => void;
  onDismiss: () => void;
}

export function DeletionBanner({ error, onRetry, onDismiss }: DeletionBannerProps) {
  const top = useInsets().top + space.md;
  // Keeps the card 14 above the tab bar, so the tabs stay visible and usable.
  const bottom = useTabBarSize().height + 14;
  const largeText = useLargeText();
  // Follows from the error alone, so a card without an error cannot offer a retry that looks idle.
  const busy = !error;
  // Hides the card while the member types. This is the last hook, so returning here keeps the
  // order of hooks the same in every render; a hook added below this line would break that.
  if (useTyping()) return null;

  // Built once and placed in one of two spots. At normal text size it is compact and sits beside
  // the heading; with large text it would squeeze the heading, so it moves to the button row at
  // full size.
  const later = (
    <Button
      testID="account-deletion-dismiss-button"
      label="Позже"
      aria-label="Скрыть уведомление об удалении"
      variant="quiet"
      compact={!largeText}
      style={!largeText && styles.later}
      onPress={onDismiss}
    />
  );

  // The outer view spans the space between the top inset and the tab bar and pushes the card to
  // its lower end. With box-none it lets touches outside the card through to the screen below. The
  // words scroll while the buttons stay outside the scroll view, so long or enlarged text does not
  // carry them out of reach.
  return (
    <View testID="account-deletion-status-surface" aria-live="polite" style={[styles.place, { top, bottom }]}>
      <View testID="account-deletion-status-banner" style={floatingCard}>
        <ScrollView tabIndex={0} contentContainerStyle={styles.words}>
          <View style={styles.header}>
            <AppText variant="bodyStrong" role="heading" aria-level={2} style={styles.title}>
              Удаление профиля не завершено
            </AppText>
            {!largeText && later}
          </View>
          <AppText variant="small" tone="soft">
            {error?.message ?? CHECKING}
          </AppText>
          <AppText variant="meta" tone="muted">
            Доступные разделы приложения остаются открыты — можно продолжить работу или повторить позже.
          </AppText>
        </ScrollView>
        <View style={styles.buttons}>
          <ButtonRow>
            {error?.canReauthenticate && (
              <Button
                testID="account-deletion-reauth-button"
                label="Подтвердить email"
                aria-label="Подтвердить email для удаления профиля"
                onPress={() =>
                  router.push({ pathname: '/auth/email', params: { returnTo: 'account_deletion' } })
                }
              />
            )}
            <Button
              testID="account-deletion-retry-button"
              label={busy ? 'Проверяем…' : 'Повторить'}
              aria-label="Повторить удаление профиля"
              variant={error?.canReauthenticate ? 'secondary' : 'primary'}
              busy={busy}
              style={busy && styles.waiting}
              onPress={onRetry}
            />
            {largeText && later}
          </ButtonRow>
        </View>
      </View>
    </View>
  );
}

/**
 * The words have no bottom padding because the buttons below bring their own on all sides.
 */
const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: space.md,
    right: space.md,
    alignItems: 'center',
    justifyContent: 'flex-end',
    pointerEvents: 'box-none',
  },
  words: { gap: space.sm, padding: space.lg, paddingBottom: 0 },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  // The label lines up with the text; its touch area reaches into the margins.
  later: { marginVertical: -space.md, marginRight: -space.md, paddingHorizontal: space.md },
  buttons: { padding: space.lg },
  waiting: { opacity: 0.55 },
});
