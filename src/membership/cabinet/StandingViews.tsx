import { router } from 'expo-router';
import type { MembershipProfile } from '@/lib/membership/membershipRecords';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { Notice } from '@/ui/Notice';
import { applicationIdOf, type CabinetState } from './cabinetData';

interface StandingProps {
  kind: 'warning' | 'error';
  record: MembershipProfile | null;
  /** Unless the service has one. */
  title: string;
  /** Values by label; the empty ones are left out. */
  facts: Record<string, string | undefined>;
}

function Standing({ kind, record, title, facts }: StandingProps) {
  const lines = [
    record?.summary.status_subtitle,
    record?.summary.explanation,
    ...Object.entries(facts).map(([label, value]) => value && `${label}: ${value}`),
  ];
  return (
    <Notice
      kind={kind}
      title={record?.summary.status_title || title}
      text={lines.filter(Boolean).join('\n')}
    />
  );
}

const BackButton = () => <Button variant="quiet" label="Назад" onPress={() => goBack('/(tabs)/profile')} />;

export function PendingView({ state: { record } }: { state: CabinetState }) {
  const facts = {
    'Номер заявки': record?.application.application_id,
    Статус: record?.application.status,
    Телефон: record?.profile.phone,
    'Телефон подтверждён': record?.profile.phone_verified ? 'Да' : 'Нет',
  };
  return <Standing kind="warning" record={record} title="Заявка подана" facts={facts} />;
}

export function ExcludedView({ state: { record } }: { state: CabinetState }) {
  const facts = {
    'Номер пайщика': record?.membership.member_id,
    'Статус в реестре': record?.membership.registry_status,
  };
  return (
    <>
      <Standing kind="error" record={record} title="Членство прекращено" facts={facts} />
      {record?.available_actions.can_open_notifications && (
        <Button
          variant="secondary"
          label="Уведомления"
          onPress={() => router.push('/membership/notifications')}
        />
      )}
      <BackButton />
    </>
  );
}

export function RejectedView({ state }: { state: CabinetState }) {
  const facts = {
    'Номер заявки': applicationIdOf(state),
    Причина: state.record?.application.decision_reason,
  };
  return (
    <>
      <Standing kind="error" record={state.record} title="Заявка отклонена" facts={facts} />
      <BackButton />
    </>
  );
}
