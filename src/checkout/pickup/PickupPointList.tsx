import { type ReactElement, type ReactNode, useRef } from 'react';
import { type FlatList, StyleSheet, View } from 'react-native';
import { List } from '@/ui/List';
import { space } from '@/ui/theme';
import { PageSwitch } from './PageSwitch';

interface PickupPointListProps<Point> {
  label: string;
  points: Point[];
  idOf: (point: Point) => string;
  renderPoint: (point: Point) => ReactElement;
  /** Filter and map. They scroll with the points. */
  head: ReactNode;
  /** Stands where there are no points. */
  empty: ReactElement;
  /** Null when the points are all there is. */
  pages: {
    offset: number;
    size: number;
    hasMore: boolean;
    nextLabel: string;
    onShow: (offset: number) => void;
  } | null;
}

/** All of a picker's screen between its header and the selected point. */
export function PickupPointList<Point>({
  label,
  points,
  idOf,
  renderPoint,
  head,
  empty,
  pages,
}: PickupPointListProps<Point>) {
  const list = useRef<FlatList<Point>>(null);
  const pointsTop = useRef(0);

  function turnPage({ offset, size, onShow }: NonNullable<typeof pages>, step: number) {
    list.current?.scrollToOffset({ offset: pointsTop.current, animated: false });
    onShow(offset + step * size);
  }

  return (
    <List
      ref={list}
      aria-label={label}
      data={points}
      keyExtractor={idOf}
      initialNumToRender={6}
      // With the usual one, the first letter of another town would have to clear away some fifty points.
      windowSize={4}
      // Android would take the map out of the window each time it leaves the view.
      removeClippedSubviews={false}
      ListHeaderComponent={
        <View
          style={styles.head}
          onLayout={({ nativeEvent }) => {
            pointsTop.current = nativeEvent.layout.height;
          }}
        >
          {head}
        </View>
      }
      ListEmptyComponent={empty}
      renderItem={({ item }) => renderPoint(item)}
      ListFooterComponent={
        pages && (
          <PageSwitch
            page={Math.floor(pages.offset / pages.size) + 1}
            hasMore={pages.hasMore}
            nextLabel={pages.nextLabel}
            onTurn={(step) => turnPage(pages, step)}
          />
        )
      }
    />
  );
}

const styles = StyleSheet.create({
  head: { gap: space.md, paddingTop: space.sm, paddingBottom: space.md },
});
