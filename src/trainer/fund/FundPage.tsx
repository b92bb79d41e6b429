import type { ReactNode } from 'react';
import { hasDecided } from '@/lib/api/hasDecided';
import { failureText } from '@/lib/failureText';
import type { Resource } from '@/lib/resource';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useResource } from '@/ui/useResource';

interface FundPageProps<Value extends object> {
  title: string;
  back: Parameters<typeof goBack>[0];
  resource: Resource<Value>;
  /** Said where a failure has no words of its own. */
  failure: string;
  intro?: ReactNode;
  children: (value: Value, reload: () => void) => ReactNode;
}

/** A page of the member's money in the cooperative. */
export function FundPage<Value extends object>({
  title,
  back,
  resource,
  failure,
  intro,
  children,
}: FundPageProps<Value>) {
  const { state, reload, refresh } = useResource(resource);
  const onReload = () => void reload();
  const error = state.kind === 'ready' ? state.refreshError : state.kind === 'failed' && state.error;
  const text = error ? failureText(error, failure) : '';
  // Sums may stay when the service can't be asked, but not when it refuses to show them.
  const value = state.kind === 'ready' && !hasDecided(error) ? state.value : null;
  return (
    <Screen title={title} onBack={() => goBack(back)} refresh={refresh}>
      {intro}
      {state.kind === 'loading' && <Loading text="Загрузка…" />}
      {text && !value && <LoadFailure text={text} onRetry={onReload} />}
      {text && value && <RefreshFailure text={text} onRetry={onReload} />}
      {value && children(value, onReload)}
    </Screen>
  );
}
