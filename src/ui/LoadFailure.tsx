import { Button } from './Button';
import { EmptyState } from './EmptyState';
import { SignInButton } from './LeadToSignIn';

interface LoadFailureProps {
  title?: string;
  text?: string;
  onRetry: () => void;
  retrying?: boolean;
}

/** For when there is nothing to show. While older data is on screen, use `RefreshFailure`. */
export function LoadFailure({ title = 'Не удалось загрузить', text, onRetry, retrying }: LoadFailureProps) {
  return (
    <EmptyState icon="cloud-alert-outline" title={title} text={text}>
      {!!text && <SignInButton message={text} />}
      <Button
        variant="secondary"
        icon="refresh"
        label="Повторить"
        busy={retrying}
        onPress={() => onRetry()}
      />
    </EmptyState>
  );
}
