/*
 * Draws two kinds of messages above the days: the progress or failure of a plan request, and the
 * state of the family check. Both components only display what they are given; the family card
 * hands a retry back through `onRetry`.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { LeadToSignIn } from '@/ui/LeadToSignIn';
import { Spinner } from '@/ui/Spinner';
import { space } from '@/ui/theme';
import type { FamilyStatus } from '../state/planTabState';

export function PlanStatus({ isRequesting, error }: { isRequesting: boolean; error: string }) {
  // Comes before the error, so a message left from an earlier attempt is hidden while a new
  // request runs.
  if (isRequesting) {
    return (
      <AppText variant="small" tone="muted" role="status" aria-live="polite" centered>
        Загружаю план с сервера…
      </AppText>
    );
  }
  // An empty text means no failure, and then no card takes up space.
  if (!error) return null;
  return (
    <Card>
      <LeadToSignIn message={error}>
        <AppText tone="muted" role="alert" aria-live="polite">
          {error}
        </AppText>
      </LeadToSignIn>
    </Card>
  );
}

/**
 * The spinner and the retry depend on separate fields: `isBusy` picks the icon, `errorText` brings
 * the button. The `!!` matters, as a bare empty string would become a child outside a text
 * element, which React Native rejects.
 */
export function FamilyStatusCard({ status, onRetry }: { status: FamilyStatus; onRetry: () => void }) {
  return (
    <Card variant="rail" contentStyle={styles.card}>
      <View role="status" aria-live="polite" style={styles.row}>
        {status.isBusy ? <Spinner /> : <Icon name="cloud-alert-outline" tone="accent" />}
        <AppText variant="bodyStrong" style={styles.words}>
          {status.title}
        </AppText>
      </View>
      <AppText variant="small" tone="soft">
        Личное меню вместо общего не показывается. Дни, тренировки и ручной учёт еды остаются доступны.
      </AppText>
      {!!status.errorText && (
        <>
          <AppText variant="small" tone="muted">
            {status.errorText}
          </AppText>
          <Button variant="secondary" compact icon="refresh" label="Повторить" onPress={onRetry} />
        </>
      )}
    </Card>
  );
}

/**
 * `flex: 1` gives the title the width left beside the icon, so a long one wraps inside the card.
 */
const styles = StyleSheet.create({
  card: { gap: space.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { flex: 1 },
});
