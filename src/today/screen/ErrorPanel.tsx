import { Card } from '@/ui/Card';
import { leadsToProfile, LeadToSignIn } from '@/ui/LeadToSignIn';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine, useRetryWhenConnectionIsBack } from '@/ui/RefreshFailure';

interface ErrorProps {
  message: string;
  onRetry: () => void;
  retrying: boolean;
}

/** For a day that could not be loaded, or needs a sign-in or a profile. */
export function ErrorPanel({ message, onRetry, retrying }: ErrorProps) {
  useRetryWhenConnectionIsBack({ onRetry, retrying });
  if (!leadsToProfile(message)) {
    return (
      <Notice
        kind="warning"
        text={message}
        action={{ label: 'Повторить', busy: retrying, onPress: () => onRetry() }}
      />
    );
  }
  return (
    <Card>
      <LeadToSignIn message={message}>
        <Notice kind="error" text={message} />
      </LeadToSignIn>
    </Card>
  );
}

/** For a day that is on the screen and could not be refreshed. */
export function ErrorLine({ message, ...retry }: ErrorProps) {
  return <RefreshFailureLine text={message} {...retry} />;
}
