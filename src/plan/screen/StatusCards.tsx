import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { leadsToProfile, LeadToSignIn } from '@/ui/LeadToSignIn';
import { Notice } from '@/ui/Notice';
import { Spinner } from '@/ui/Spinner';
import { space } from '@/ui/theme';
import type { FamilyStatus } from '../state/planTabState';

interface PlanStatusProps {
  isRequesting: boolean;
  error: string;
  /** Given when it is the plan itself that could not be loaded. */
  onRetry?: () => void;
}

export function PlanStatus({ isRequesting, error, onRetry }: PlanStatusProps) {
  if (isRequesting) {
    return (
      <AppText variant="small" tone="muted" role="status" aria-live="polite" centered>
        Загружаю план с сервера…
      </AppText>
    );
  }
  if (!error) return null;
  if (onRetry && !leadsToProfile(error)) {
    return <Notice kind="warning" text={error} action={{ label: 'Повторить', onPress: () => onRetry() }} />;
  }
  return (
    <Card>
      <LeadToSignIn message={error}>
        <Notice kind="error" text={error} />
      </LeadToSignIn>
    </Card>
  );
}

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

const styles = StyleSheet.create({
  card: { gap: space.sm },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { flex: 1 },
});
