import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { readRecord } from '@/lib/read';
import type { Resource } from '@/lib/resource';
import { alerts } from '@/platform/alerts';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import type { IconName } from '@/ui/Icon';
import { List } from '@/ui/List';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useOnFocus } from '@/ui/useOnFocus';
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
  /** Whether pulling the list down asks for it again. */
  canPull?: boolean;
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
  canPull,
}: MemberRowsScreenProps<Row>) {
  // Before the load of `useResource`: only what a visit has brought is shown in it.
  useOnFocus(() => rows.empty());
  const { state, reload, refresh } = useResource(rows);

  async function onRefresh() {
    const { error, refreshError = error } = readRecord(await refresh.onRefresh());
    if (refreshError) alerts.show('Не удалось обновить', rowsFailure(refreshError));
  }

  return (
    <Screen title={title} subtitle={subtitle} onBack={() => goBack('/(tabs)')} scroll={false}>
      <List
        data={state.kind === 'ready' ? select(state.value) : []}
        keyExtractor={({ id }, index) => id || String(index)}
        renderItem={({ item }) => card(item)}
        ListHeaderComponent={filters}
        ListEmptyComponent={
          <>
            {state.kind === 'loading' && <Loading text={loading} />}
            {state.kind === 'failed' && (
              <LoadFailure title={failure} text={rowsFailure(state.error)} onRetry={reload} />
            )}
            {state.kind === 'ready' && empty && <EmptyState {...empty} />}
          </>
        }
        ItemSeparatorComponent={null}
        initialNumToRender={4}
        contentContainerStyle={styles.rows}
        refresh={canPull ? { ...refresh, onRefresh } : undefined}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ rows: { gap: space.md, paddingTop: space.xs } });
