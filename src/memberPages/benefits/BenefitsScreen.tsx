/*
 * Loads the bonus and benefit summary and shows it together with the invitation code. The outer
 * screen holds just a counter used as a key: raising it remounts `Benefits`, which discards the
 * old resource and starts a new load.
 */
import { useState } from 'react';
import { createResource } from '@/lib/resource';
import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { SignInButton } from '@/ui/LeadToSignIn';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { useOnFocus } from '@/ui/useOnFocus';
import { useOnForeground } from '@/ui/useOnForeground';
import { useResource } from '@/ui/useResource';
import { BenefitCards } from './BenefitCards';
import { benefitsFailure, issueInvitation, readBenefits } from './benefitsClient';
import { InvitationCard } from './InvitationCard';

/** Every look at the page begins with an empty one: a balance that may have been spent since is never shown. */
export function BenefitsScreen() {
  const [look, setLook] = useState(0);
  const lookAgain = () => setLook((count) => count + 1);
  useOnForeground(lookAgain);
  useOnFocus(() => {}, lookAgain);
  return (
    <Screen title="Бонусы и льготы" onBack={() => goBack('/(tabs)')}>
      <Benefits key={look} onRefresh={lookAgain} />
    </Screen>
  );
}

function Benefits({ onRefresh }: { onRefresh: () => void }) {
  // Made in the state initialiser, so a re-render keeps the resource and a new key replaces it
  // along with its data.
  const [benefits] = useState(() => createResource(readBenefits));
  const { state } = useResource(benefits);
  const isLoading = state.kind === 'loading';
  const failure = state.kind === 'failed' && benefitsFailure(state.error, 'Данные пока недоступны.');

  // The second function puts the new code into a copy of the summary, leaving bonuses and activity
  // as they are. `InvitationCard` then receives the code through the state.
  const issue = (requestId: string) =>
    benefits.change(
      (asker) => issueInvitation(requestId, asker),
      (summary, share_code) => ({ ...summary, share_code }),
    );

  // The refresh button stands under every state, a failed one too, and is disabled while loading
  // so that a tap can't discard a load in progress.
  return (
    <>
      {isLoading && <Loading text="Загружаем данные…" />}
      {!!failure && (
        <EmptyState role="alert" icon="cloud-alert-outline" title={failure}>
          <SignInButton message={failure} />
        </EmptyState>
      )}
      {state.kind === 'ready' && (
        <>
          <BenefitCards summary={state.value} />
          <InvitationCard code={state.value.share_code} onIssue={issue} />
        </>
      )}
      <Button
        variant="secondary"
        icon="refresh"
        label={isLoading ? 'Загрузка…' : 'Обновить'}
        disabled={isLoading}
        onPress={onRefresh}
      />
    </>
  );
}
