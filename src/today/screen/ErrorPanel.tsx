import { Card } from '@/ui/Card';
import { leadsToProfile, LeadToSignIn } from '@/ui/LeadToSignIn';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine } from '@/ui/RefreshFailure';

/** A message may quote a whole answer of the service, and must not grow over the day. */
const LONGEST_MESSAGE = 120;

/** A refusal comes in the service's own words, which tell a member nothing by themselves. */
const isForMember = (message: string) => /^[А-ЯЁ]/.test(message);

const shortened = (message: string) =>
  message.length > LONGEST_MESSAGE ? `${message.slice(0, LONGEST_MESSAGE)}…` : message;

interface ErrorProps {
  message: string;
  onRetry: () => void;
  retrying: boolean;
}

/** For a day that could not be loaded, or needs a sign-in or a profile. */
export function ErrorPanel({ message, onRetry, retrying }: ErrorProps) {
  const words = {
    title: isForMember(message) ? undefined : 'Не удалось загрузить день.',
    text: shortened(message),
  };
  if (!leadsToProfile(message)) {
    return (
      <Notice
        kind="warning"
        {...words}
        action={{ label: 'Повторить', busy: retrying, onPress: () => onRetry() }}
      />
    );
  }
  return (
    <Card>
      <LeadToSignIn message={message}>
        <Notice kind="error" {...words} />
      </LeadToSignIn>
    </Card>
  );
}

/** For a day that is on the screen and could not be refreshed. */
export function ErrorLine({ message, ...retry }: ErrorProps) {
  return <RefreshFailureLine text={isForMember(message) ? shortened(message) : undefined} {...retry} />;
}
