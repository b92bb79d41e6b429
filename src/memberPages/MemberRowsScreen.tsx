import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { readRecord } from '@/lib/read';
import type { Resource } from '@/lib/resource';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import type { IconName } from '@/ui/Icon';
import { List } from '@/ui/List';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useResource } from '@/ui/useResource';
import { rowsFailure } from './memberRows';

interface MemberRowsScreenProps<Row> {
  title: string;
  subtitle: string;
  rows: Resource<Row[]>;
  loading: string;
  failure: string;
  /** Left out where there is always something. */
  empty?: { icon: IconName; title: string; text: string };
  /** Search and filters above the rows. They can be used in every state. */
  filters?: ReactElement;
  select?: (rows: Row[]) => Row[];
  card: (row: Row) => ReactElement;
}

/** The frame of the member's pages: each is one list that loads, fails, is empty or has cards. */
export function MemberRowsScreen<Row extends { id: string }>({
  title,
  subtitle,
  rows,
  loading,
  failure,
  empty,
  filters,
  select = (all) => all,
  card,
}: MemberRowsScreenProps<Row>) {
  const { state: loaded, reload, refresh } = useResource(rows);
  const { refreshError } = readRecord(loaded);
  // Addresses and phone numbers don't stay for somebody whom the service no longer knows.
  const isShutOut = readRecord(refreshError).status === 401;
  const state = isShutOut ? ({ kind: 'failed', error: refreshError } as const) : loaded;
  return (
    <Screen
      title={title}
      subtitle={subtitle}
      onBack={() => goBack('/(tabs)')}
      scroll={false}
      footer={
        state.kind === 'ready' &&
        !!state.refreshError && (
          <RefreshFailureLine
            detail={rowsFailure(state.refreshError)}
            retrying={refresh.refreshing}
            onRetry={refresh.onRefresh}
          />
        )
      }
    >
      <List
        data={state.kind === 'ready' ? select(state.value) : []}
        keyExtractor={({ id }, index) => id || String(index)}
        renderItem={({ item }) => card(item)}
        ListHeaderComponent={filters}
        ListEmptyComponent={
          <>
            {state.kind === 'loading' && <Loading text={loading} />}
            {state.kind === 'failed' && (
              <LoadFailure
                title={failure}
                text={rowsFailure(state.error)}
                onRetry={isShutOut ? refresh.onRefresh : reload}
                retrying={refresh.refreshing}
              />
            )}
            {state.kind === 'ready' && empty && <EmptyState {...empty} />}
          </>
        }
        ItemSeparatorComponent={null}
        initialNumToRender={4}
        contentContainerStyle={styles.rows}
        refresh={refresh}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ rows: { gap: space.md, paddingTop: space.xs } });
