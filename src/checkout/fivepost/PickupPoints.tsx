/*
 * Puts the 5Post pickup screen together: filter, map and list over one directory, and a footer for
 * the selected point. useFivepostPickupDirectory gives the directory, which takes the commands,
 * and shown, the state to draw. A tap on the map or on a row only sets the selected id. The point
 * is picked later, when the footer's button calls choosePoint, which runs pickFivepostPoint with
 * the screen's params. The same items feed both the map and the list, so the two agree.
 */
import type { SupplyPickerOpenParams } from '@/supply/item/openParams';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { FivepostPickupMap } from '../maps/FivepostPickupMap';
import { PickupPointList } from '../pickup/PickupPointList';
import { PickupPointRow } from '../pickup/PickupPointRow';
import { SelectedPickupPoint } from '../pickup/SelectedPickupPoint';
import { usePickupChoice } from '../pickup/usePickupChoice';
import { PAGE_LIMIT } from './fivepostClient';
import type { FivepostDirectoryPoint } from './fivepostPickupPage';
import { PickupFilter } from './PickupFilter';
import { pickFivepostPoint } from './pickFivepostPoint';
import { useFivepostPickupDirectory } from './useFivepostPickupDirectory';

/**
 * Keys are the provider's own type codes. A code that isn't here is still shown, as 'Точка
 * выдачи'.
 */
const KINDS = new Map([
  ['POSTAMAT', 'Постамат'],
  ['ISSUE_POINT', 'ПВЗ'],
  ['TOBACCO', 'Касса'],
]);

/**
 * Used by the rows and the footer alike, so a point reads the same in both places, also when it
 * has no title.
 */
const titleOf = ({ title }: FivepostDirectoryPoint) => title || 'ПВЗ 5Post';
/**
 * A missing city or address line leaves no stray separator: with the city alone the result is just
 * 'Тверь'.
 */
const placeOf = (point: FivepostDirectoryPoint) =>
  [point.city, point.address_line].filter(Boolean).join(' • ');

/**
 * The screen's own scrolling is off because the list scrolls, with the filter and the map as its
 * head. Moving them out of the head would leave them fixed above the points.
 */
export function PickupPoints({ params }: { params: SupplyPickerOpenParams }) {
  // The city from the params is handed to the directory; whatever the member types afterwards
  // lives in the directory's state, not in the params.
  const { directory, shown } = useFivepostPickupDirectory(params.city);
  const { choosing, choosePoint } = usePickupChoice({
    params,
    // The hook calls pick with the point alone, so the params are bound here.
    pick: (point: FivepostDirectoryPoint) => pickFivepostPoint(point, params),
    failure: { title: 'Не удалось выбрать ПВЗ', text: 'Не удалось сохранить выбранный пункт выдачи' },
  });
  // An error shows in one of two places. With points on the screen it is a line in the footer and
  // the points stay; with none it takes the list's empty place. Likewise, points that remain
  // during a load are marked outdated, and the pager is hidden until it ends. The pager needs
  // somewhere to go: offset 0 without hasMore gives none, while a last page at an offset above 0
  // keeps it. The selected point may be missing, and then the footer has no button for choosing.
  const { items, loading, error, pageOffset, hasMore, selectedPoint, selectedPointId } = shown;

  return (
    <Screen
      title="Доставка 5Post"
      subtitle="Выберите пункт выдачи 5Post."
      onBack={() => goBack('/supply')}
      scroll={false}
      footer={
        (selectedPoint || (error && items.length > 0)) && (
          <>
            {error && items.length > 0 && (
              <RefreshFailureLine text="Ошибка" detail={error} onRetry={directory.retry} />
            )}
            {selectedPoint && (
              <SelectedPickupPoint
                title={titleOf(selectedPoint)}
                address={placeOf(selectedPoint)}
                choosing={choosing}
                onChoose={() => void choosePoint(selectedPoint)}
              />
            )}
          </>
        )
      }
    >
      <PickupPointList
        label="Пункты выдачи 5Post"
        points={items}
        idOf={(point) => point.pickup_point_id}
        head={
          <>
            <PickupFilter directory={directory} />
            <FivepostPickupMap
              items={items}
              selectedPointId={selectedPointId}
              fitToken={shown.mapFitToken}
              loading={loading}
              onFocusPoint={(point) => directory.setSelectedPointId(point.pickup_point_id)}
              onViewportChange={directory.onViewportChange}
            />
            {shown.filterZeroResults && items.length > 0 && (
              <Notice
                title="По запросу точных совпадений нет"
                text={`Показываем точки ${
                  shown.fallbackMode === 'viewport' ? 'в видимой области карты' : 'в выбранном городе'
                }. Текст поиска сохранён.`}
              />
            )}
          </>
        }
        empty={
          <>
            {loading && <Loading text="Загружаем пункты выдачи" />}
            {error && <LoadFailure title="Ошибка" text={error} onRetry={directory.retry} />}
            {!loading && !error && (
              <EmptyState
                icon="map-search-outline"
                {...(shown.isAsked
                  ? { title: 'ПВЗ не найдены', text: 'Уточните улицу, код или название точки.' }
                  : { title: 'Где искать?', text: 'Выберите город или определите своё местоположение.' })}
              />
            )}
          </>
        }
        renderPoint={(point) => (
          <PickupPointRow
            id={point.pickup_point_id}
            title={titleOf(point)}
            kind={KINDS.get(point.provider_point_type) ?? 'Точка выдачи'}
            address={placeOf(point)}
            description={point.description}
            code={`Код: ${point.provider_point_code || '—'}`}
            selected={point.pickup_point_id === selectedPointId}
            outdated={loading}
            onSelect={directory.setSelectedPointId}
          />
        )}
        pages={
          !loading && items.length > 0 && (pageOffset > 0 || hasMore)
            ? {
                offset: pageOffset,
                size: PAGE_LIMIT,
                hasMore,
                nextLabel: 'Ещё',
                onShow: directory.loadPage,
              }
            : null
        }
      />
    </Screen>
  );
}
