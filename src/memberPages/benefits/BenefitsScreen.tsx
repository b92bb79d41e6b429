import { useIsFocused } from 'expo-router';
import { createResource } from '@/lib/resource';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useOnForeground } from '@/ui/useOnForeground';
import { useResource } from '@/ui/useResource';
import { BenefitCards } from './BenefitCards';
import { benefitsFailure, issueInvitation, readBenefits } from './benefitsClient';
import { InvitationCard } from './InvitationCard';

const benefits = createResource(readBenefits);

const issue = (requestId: string) =>
  benefits.change(
    (asker) => issueInvitation(requestId, asker),
    (summary, share_code) => ({ ...summary, share_code }),
  );

const wordingOf = (error: unknown) => benefitsFailure(error, 'Данные пока недоступны.');

export function BenefitsScreen() {
  const { state, reload, refresh } = useResource(benefits);
  const { refreshing, onRefresh } = refresh;
  const isInView = useIsFocused();
  useOnForeground(() => isInView && onRefresh());

  return (
    <Screen title="Бонусы и льготы" onBack={() => goBack('/(tabs)')}>
      {state.kind === 'loading' && <Loading text="Загружаем данные…" />}
      {state.kind === 'failed' && <LoadFailure text={wordingOf(state.error)} onRetry={reload} />}
      {state.kind === 'ready' && (
        <>
          {!!state.refreshError && (
            <RefreshFailure text={wordingOf(state.refreshError)} retrying={refreshing} onRetry={onRefresh} />
          )}
          <BenefitCards summary={state.value} />
          <InvitationCard code={state.value.share_code} onIssue={issue} />
          <Button
            variant="secondary"
            icon="refresh"
            label={refreshing ? 'Загрузка…' : 'Обновить'}
            disabled={refreshing}
            onPress={onRefresh}
          />
        </>
      )}
    </Screen>
  );
}
