/*
 * Shows the roster of one day with the trainer's schedule above it, and lays the open ward over
 * both. The state lives in a directory object outside React: the screen subscribes to it, and
 * rows, search, day and back button call its methods, whose changes come back as a new snapshot.
 * The roster stays mounted and hidden beneath the ward, so its scroll position survives. A raised
 * `refreshKey` reaches the directory through an effect, and the schedule and the ward as a prop.
 */
import { type ReactNode, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { localDay } from '@/coaching/kit/monthDays';
import { formatDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { List } from '@/ui/List';
import { Notice } from '@/ui/Notice';
import type { Refresh } from '@/ui/PullToRefresh';
import { Screen } from '@/ui/Screen';
import { SearchField } from '@/ui/SearchField';
import { space } from '@/ui/theme';
import { useBackButton } from '@/ui/useBackButton';
import { useLatest } from '@/ui/useLatest';
import { IsHidden } from '@/ui/useMayMove';
import { useOnFocus } from '@/ui/useOnFocus';
import { NativeTrainerSchedule } from '../calendar/NativeTrainerSchedule';
import { createWardDirectory } from './createWardDirectory';
import { WardRow } from './WardRow';
import { forgetSettledEnds } from './wardTerminationDelivery';
import { WardWorkspace } from './WardWorkspace';

interface NativeWardDirectoryProps {
  /** The trainer. Give the element a key made of it. */
  owner: string;
  /** Above the schedule. */
  header: ReactNode;
  /** Under the roster. */
  footer?: ReactNode;
  refresh?: Refresh;
  /** A new number has the roster read again, or the open ward. */
  refreshKey?: number;
  /**
   * Called with false on mount too, then whenever a ward is opened or closed.
   */
  onSelectionChange: (isOpen: boolean) => void;
}

/** A trainer's whole page: the roster of one day, and in its place the ward that is open. */
export function NativeWardDirectory({
  owner,
  header,
  footer,
  refresh,
  refreshKey = 0,
  onSelectionChange,
}: NativeWardDirectoryProps) {
  // Passed as an initializer, so one directory is made per mount. It isn't told the owner, which
  // is why another trainer needs a new key: the old roster would otherwise stay.
  const [directory] = useState(createWardDirectory);
  // What `open` returns becomes the effect's cleanup.
  useEffect(() => directory.open(), [directory]);
  // Clears away ends of coaching that no longer wait for an answer. The page doesn't depend on it,
  // so a failure is dropped.
  useEffect(() => void forgetSettledEnds(owner).catch(() => {}), [owner]);
  useOnFocus(directory.focus, directory.blur);
  // React calls both functions detached from the directory, and `get` has to return the same
  // object until something changes, or the screen would render without end.
  const state = useSyncExternalStore(directory.subscribe, directory.get);
  const { day, search, cards, nextCursor, isLoading, message, ward } = state;
  // Keeps the content at least as high as the head and the window together. With a head of 400 and
  // a window of 800 that is 1200, so a list scrolled by 400 can stay there even when a search
  // leaves no rows.
  const [headHeight, setHeadHeight] = useState(0);
  const { height } = useWindowDimensions();

  useEffect(() => {
    // Zero means no refresh yet, so a first mount doesn't ask for one. Mounted with the key
    // already at 3, it refreshes at once.
    if (refreshKey !== 0) directory.refresh();
  }, [directory, refreshKey]);

  const isOpen = ward !== null;
  const tellSelection = useLatest(onSelectionChange);
  // Runs on a change of `isOpen`; going through `useLatest`, a new callback from the parent
  // doesn't set it off.
  useEffect(() => tellSelection(isOpen), [tellSelection, isOpen]);
  // Taken over only while a ward is open; otherwise back leaves the page as usual.
  useBackButton(isOpen, directory.closeWard);

  // An element and not a component defined in here: a new component type on every render would
  // remount the search field and lose its focus. Its height is measured for the list's minimum.
  const head = (
    <View style={styles.head} onLayout={({ nativeEvent }) => setHeadHeight(nativeEvent.layout.height)}>
      {header}
      <NativeTrainerSchedule
        owner={owner}
        day={day}
        onDayChange={directory.setDay}
        refreshKey={refreshKey}
        isCovered={isOpen}
        onSaved={directory.refresh}
      />
      <View style={styles.title}>
        <AppText variant="heading" role="heading" aria-level={2}>
          Подопечные
        </AppText>
        <AppText variant="small" tone="muted" aria-live="polite">
          {isLoading ? 'Загружаем…' : day === localDay() ? 'Сегодня' : formatDay(day)}
        </AppText>
      </View>
      <SearchField label="Поиск подопечных" maxLength={100} value={search} onChangeText={directory.search} />
      {!!message && (
        <Notice
          kind="warning"
          text={message}
          action={{ label: 'Повторить', busy: isLoading, onPress: directory.refresh }}
        />
      )}
    </View>
  );

  // With fewer rows the search would slide down from under the finger.
  const isHeld = search !== '' || isLoading;
  // The ward is keyed by id, so another ward never inherits the state of the last. With the roster
  // hidden, `IsHidden` tells what is inside it so. The empty text waits until nothing is loading
  // and no message stands, as an unread roster isn't an empty one.
  return (
    <View style={styles.page}>
      {/* Under the open ward too, so that the trainer comes back to where they were. */}
      <View aria-hidden={isOpen} style={[styles.page, isOpen && styles.hidden]}>
        <IsHidden value={isOpen}>
          <Screen scroll={false}>
            <List
              data={cards}
              keyExtractor={(card) => card.user_id}
              // What stands above them leaves room for no more.
              initialNumToRender={4}
              renderItem={({ item }) => <WardRow card={item} onPress={directory.openWard} />}
              refresh={refresh}
              contentContainerStyle={isHeld && { minHeight: headHeight + height }}
              ListHeaderComponent={head}
              ListEmptyComponent={
                !isLoading && !message ? <AppText tone="muted">Подопечных пока нет.</AppText> : null
              }
              ListFooterComponent={
                <View style={styles.foot}>
                  {!!nextCursor && (
                    <EditorAction label="Показать ещё" disabled={isLoading} onPress={directory.showMore} />
                  )}
                  {footer}
                </View>
              }
            />
          </Screen>
        </IsHidden>
      </View>
      {ward && (
        <View style={StyleSheet.absoluteFill}>
          <WardWorkspace
            key={ward.card.user_id}
            owner={owner}
            ward={ward}
            state={state}
            directory={directory}
            refresh={refresh}
            refreshKey={refreshKey}
          />
        </View>
      )}
    </View>
  );
}

/**
 * The hidden roster keeps its layout, and with it the scroll position, but takes no touches.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  hidden: { opacity: 0, pointerEvents: 'none' },
  head: { gap: space.md, paddingBottom: space.sm },
  title: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    columnGap: space.md,
    marginTop: space.sm,
  },
  foot: { gap: space.md, paddingTop: space.md },
});
