/*
 * Shows where a member stands: the overall label, the personal data and the course of the
 * application. One resource loads the status for the current user, and the screen picks its
 * content by the state of that resource. Once loaded, the status is passed down to StatusCards,
 * and its application id to the footer button that opens the text. The two helpers only draw what
 * they are given.
 */
import { router } from 'expo-router';
import { fetchMembershipStatus, type MembershipStatus } from '@/lib/membership/membershipRecords';
import { createResource } from '@/lib/resource';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useResource } from '@/ui/useResource';
import { failureLine } from '../failureMessage';
import { formatMoment } from '../formatMoment';
import { InfoRow } from '../InfoRow';
import { getStatusLabel } from './getStatusLabel';

/**
 * Being signed out is thrown as an error, so it takes the same path as a failed request: the
 * failed state, with its text from failureLine and a retry.
 */
const membershipStatus = createResource(async (asker) => {
  if (!asker.userId) throw new Error('user_auth_required');
  return fetchMembershipStatus(asker);
});

/**
 * A failed refresh leaves the state ready, so its message stands above the cards with the last
 * loaded status still under it. Only a load that has nothing to show replaces the cards. The
 * footer button needs an application id and so appears in the ready state alone.
 */
export function MembershipStatusScreen() {
  const { state, reload, refresh } = useResource(membershipStatus);
  return (
    <Screen
      title="Членство"
      onBack={() => goBack('/(tabs)/profile')}
      refresh={refresh}
      footer={state.kind === 'ready' && <OpenText applicationId={state.value.application.application_id} />}
    >
      {state.kind === 'loading' && <Loading text="Загрузка членского статуса…" />}
      {state.kind === 'failed' && <LoadFailure text={failureLine(state.error)} onRetry={reload} />}
      {state.kind === 'ready' && !!state.refreshError && (
        <RefreshFailure
          text={failureLine(state.refreshError)}
          retrying={refresh.refreshing}
          onRetry={refresh.onRefresh}
        />
      )}
      {state.kind === 'ready' && <StatusCards status={state.value} />}
    </Screen>
  );
}

/**
 * Disabled without an id: the route needs one, and fetchApplicationText throws on an empty one.
 */
function OpenText({ applicationId }: { applicationId: string }) {
  return (
    <Button
      label="Открыть текст заявления"
      disabled={!applicationId}
      onPress={() =>
        router.push({ pathname: '/membership/application/[applicationId]', params: { applicationId } })
      }
    />
  );
}

/**
 * The heading's label is derived from both the user and the application, while the rows below give
 * the raw status words of each. Dates go through formatMoment without a locale, so they follow the
 * phone's language. One that can't be parsed, such as an empty string for a decision not yet made,
 * comes back unchanged.
 */
function StatusCards({ status }: { status: MembershipStatus }) {
  const { user, application } = status;
  return (
    <>
      <Card variant="hero">
        <AppText variant="eyebrow" tone="accentSoft">
          Текущий статус
        </AppText>
        <AppText variant="title">{getStatusLabel(status)}</AppText>
        <InfoRow label="User ID" value={user.user_id} />
        <InfoRow label="Статус member" value={user.membership_status} />
        <InfoRow label="Телефон подтверждён" value={user.phone_verified ? 'Да' : 'Нет'} />
        <InfoRow label="Номер пайщика" value={user.member_id} />
        <InfoRow label="Дата вступления" value={formatMoment(user.member_since)} />
      </Card>
      <Card title="Профиль">
        <InfoRow label="ФИО" value={user.full_name} />
        <InfoRow label="Телефон" value={user.phone} />
        <InfoRow label="E-mail" value={user.email} />
        <InfoRow label="Дата рождения" value={user.birth_date} />
      </Card>
      <Card title="Заявление">
        <InfoRow label="ID заявления" value={application.application_id} />
        <InfoRow label="Статус заявления" value={application.status} />
        <InfoRow label="Подано" value={formatMoment(application.submitted_at)} />
        <InfoRow label="Решение принято" value={formatMoment(application.decision_at)} />
        <InfoRow label="Кем рассмотрено" value={application.decision_by} />
        <InfoRow label="Орган" value={application.decision_body} />
        <InfoRow label="Причина / комментарий" value={application.decision_reason} />
      </Card>
    </>
  );
}
