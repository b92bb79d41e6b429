/*
 * Loads the text of one application and shows it as a selectable document under its id. The load
 * goes through a resource made for the given id, so a failed refresh keeps the text on the screen
 * and adds a retry line in the footer, while a failed first load takes the whole body.
 */
import { useMemo } from 'react';
import { createResource } from '@/lib/resource';
import { DocumentText } from '@/ui/DocumentReader';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useResource } from '@/ui/useResource';
import { failureLine } from '../failureMessage';
import { fetchApplicationText } from '../fetchApplicationText';

export function MembershipApplicationTextScreen({ applicationId }: { applicationId: string }) {
  // Made again only when the id changes; a new resource on each render would start from nothing
  // each time. An empty user id is passed as undefined.
  const filed = useMemo(
    // Somebody signed out asks too, and is shown the service's refusal.
    () =>
      createResource(({ userId, signal }) =>
        fetchApplicationText(applicationId, { userId: userId || undefined, signal }),
      ),
    [applicationId],
  );
  const { state, reload, refresh } = useResource(filed);
  // The screen's own scrolling is off once the text is there, because DocumentText takes over the
  // scrolling and the pull to refresh.
  const isReady = state.kind === 'ready';
  return (
    <Screen
      title={state.kind === 'failed' ? 'Заявление' : 'Текст заявления'}
      onBack={() => goBack('/membership/status')}
      scroll={!isReady}
      footer={
        isReady &&
        !!state.refreshError && (
          <RefreshFailureLine retrying={refresh.refreshing} onRetry={refresh.onRefresh} />
        )
      }
    >
      {state.kind === 'loading' && <Loading text="Загрузка заявления…" />}
      {state.kind === 'failed' && <LoadFailure text={failureLine(state.error)} onRetry={reload} />}
      {isReady && (
        <DocumentText
          selectable
          refresh={refresh}
          text={`ID: ${state.value.application_id}\n${state.value.text || 'Текст отсутствует'}`}
        />
      )}
    </Screen>
  );
}
