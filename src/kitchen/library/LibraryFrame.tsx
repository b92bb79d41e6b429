/*
 * Gives the kitchen's tabs their common screen: title, tab switch, search field, and one list for
 * the tab's rows. The switch and the query live in the kitchen store, so they are handled here,
 * and a tab passes only its words, rows and sources. Rows appear when each source is ready; until
 * then loading or a failure takes their place.
 */
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ResourceState } from '@/lib/resource';
import { AppText } from '@/ui/AppText';
import { goBack } from '@/ui/goBack';
import { List } from '@/ui/List';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { SearchField } from '@/ui/SearchField';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useStore } from '../useStore';
import type { Kitchen } from './createKitchen';

/**
 * The values are what the screen compares to choose a tab, and the labels also name the list for
 * screen readers.
 */
const TABS = [
  { value: 'foods', label: 'Мои продукты' },
  { value: 'recipes', label: 'Блюда/рецепты' },
  { value: 'soups', label: 'Супы' },
] as const;

interface LibraryFrameProps {
  kitchen: Kitchen;
  /** The lists that the tab is made of. */
  sources: ResourceState<unknown>[];
  loadingText: string;
  about: string;
  /** Between the words about the tab and its search field. */
  children?: ReactNode;
  searchPlaceholder: string;
  /** Each with a key. Only those near the view are drawn. */
  rows: ReactElement[];
  /**
   * Drawn only when the sources are ready and there are no rows; a tab that has headings among its
   * rows doesn't need it.
   */
  empty?: ReactElement;
  action?: ReactNode;
}

export function LibraryFrame(props: LibraryFrameProps) {
  const { kitchen, sources, loadingText, about, children, searchPlaceholder, rows, empty, action } = props;
  const { tab, query, errorText } = useStore(kitchen);
  const largeText = useLargeText();
  // With large text they would fill the screen, and so follow the list.
  const words = (
    <AppText variant="small" tone="muted">
      {about}
    </AppText>
  );
  // One failed source outweighs the others: with one ready and one failed, the rows are held back
  // and the failure is shown. Loading is shown only while none has failed.
  const isReady = sources.every(({ kind }) => kind === 'ready');
  const hasFailed = sources.some(({ kind }) => kind === 'failed');
  // Trying again loads all the lists, not just the one that failed.
  const awaited = hasFailed ? (
    <LoadFailure text={errorText} onRetry={kitchen.loadAll} />
  ) : (
    <Loading text={loadingText} />
  );

  // An error shows above the list only if no source failed, such as after a deletion that didn't
  // work; otherwise LoadFailure already carries the same text. The screen's own scrolling is off
  // because the list scrolls, and its header and footer move with the rows.
  return (
    <Screen
      title="Моя кухня"
      subtitle="Продукты, блюда, рецепты и супы"
      onBack={() => goBack('/plan')}
      scroll={false}
      footer={action}
    >
      {!!errorText && !hasFailed && (
        <View style={styles.error}>
          <Notice kind="error" text={errorText} />
        </View>
      )}
      <List
        aria-label={TABS.find(({ value }) => value === tab)?.label}
        data={isReady ? rows : []}
        keyExtractor={(row) => String(row.key)}
        renderItem={({ item }) => item}
        initialNumToRender={6}
        maxToRenderPerBatch={4}
        ItemSeparatorComponent={null}
        ListEmptyComponent={isReady ? empty : awaited}
        ListFooterComponent={largeText ? <View style={styles.head}>{words}</View> : null}
        ListHeaderComponent={
          <View style={styles.head}>
            <Segmented label="Раздел кухни" snug options={TABS} selected={tab} onPress={kitchen.showTab} />
            {!largeText && words}
            {children}
            <SearchField
              label="Поиск"
              placeholder={searchPlaceholder}
              value={query}
              onChangeText={kitchen.search}
            />
          </View>
        }
      />
    </Screen>
  );
}

/**
 * A heading is itself a row, so a tab that passes it must give it a key.
 */
export function ListHeading({ title, count }: { title: string; count: number }) {
  return (
    <AppText variant="eyebrow" tone="accentSoft" role="heading" aria-level={2} style={styles.heading}>
      {title} · {count}
    </AppText>
  );
}

const styles = StyleSheet.create({
  error: { paddingHorizontal: space.lg, paddingTop: space.sm },
  head: { gap: space.md, paddingVertical: space.sm },
  heading: { paddingTop: space.md, paddingBottom: space.xs },
});
