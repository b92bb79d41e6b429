/*
 * Shows the state of the Ozon picker as one list, with the filter, the notices and the map at its
 * head. Filter, map, rows and pager call methods of the picker, and what they change comes back
 * through useOzonPicker as new state. Choosing takes two steps: a tap on a row or marker only
 * selects a point, and the footer that then appears hands it to choosePoint, which runs
 * pickOzonPoint.
 */
import type { Address } from '@/lib/addressValues';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { Loading } from '@/ui/Loading';
import { Notice } from '@/ui/Notice';
import { Screen } from '@/ui/Screen';
import { OzonPickupMapSection } from '../maps/OzonPickupMapSection';
import { readPickerParams } from '../pickup/pickerParams';
import { PickupPointList } from '../pickup/PickupPointList';
import { PickupPointRow } from '../pickup/PickupPointRow';
import { SelectedPickupPoint } from '../pickup/SelectedPickupPoint';
import { usePickupChoice } from '../pickup/usePickupChoice';
import { PAGE_SIZE } from './createOzonPicker';
import type { OzonPickupPoint } from './ozonPickupPoint';
import { OzonPointFilter } from './OzonPointFilter';
import { pickOzonPoint, titleOf } from './pickOzonPoint';
import { useOzonPicker } from './useOzonPicker';

/** Round one town there are points of others, and every town has its Садовая. */
function addressOf({ address, city }: OzonPickupPoint) {
  // Covers an empty text as well as null.
  if (!address) return 'Адрес уточняется';
  // In Ростов, «Садовая, 5» becomes «Ростов, Садовая, 5», while an address that names the town
  // already is left as it is.
  return address.includes(city) ? address : `${city}, ${address}`;
}

/**
 * Compared with null and not by truth, so that a distance of 0 reads «0.0 км». 1.26 becomes «1.3
 * км».
 */
const distanceOf = ({ distance_km }: OzonPickupPoint) =>
  distance_km === null ? 'ПВЗ' : `${distance_km.toFixed(1)} км`;

/** Where a member finds the Ozon point that their order goes to: by town, nearby, or on the map. */
export function OzonPickupPointsNativeScreen({ address }: { address: Address }) {
  const { picker, state } = useOzonPicker();
  const params = readPickerParams(address);
  const { choosing, choosePoint } = usePickupChoice({
    params,
    // There may be no town: a point can also be found by moving the map or round the member, and
    // the name is then empty.
    pick: (point: OzonPickupPoint) => pickOzonPoint(point, state.city?.name ?? '', params),
    failure: { title: 'Не удалось сохранить ПВЗ', text: 'Повторите выбор пункта выдачи Ozon' },
  });
  const { list, loading, loaded, errorText, selectedPoint, selectedMapPointId } = state;
  // The picker searches a map area only after a pause, and `loading` is false until then. The
  // second half shows the wait during that pause too, but only before the first list has loaded.
  const isWaiting = loading || (!loaded && !!state.area);

  // The empty text needs a finished search without an error, so a failure isn't taken for an area
  // without points. The error is held back while a repeat is loading. The pager belongs to the
  // town mode, and its size has to be the PAGE_SIZE that the picker requests, or its offsets would
  // skip or repeat points.
  return (
    <Screen
      title="Пункты выдачи Ozon"
      subtitle="Выберите город без геолокации или найдите действующие ПВЗ рядом с собой."
      onBack={() => goBack('/supply')}
      scroll={false}
      footer={
        selectedPoint && (
          <SelectedPickupPoint
            title={titleOf(selectedPoint)}
            address={addressOf(selectedPoint)}
            choosing={choosing}
            onChoose={() => void choosePoint(selectedPoint)}
          />
        )
      }
    >
      <PickupPointList
        label="Пункты выдачи Ozon"
        points={list.points}
        idOf={(point) => point.map_point_id}
        head={
          <>
            <OzonPointFilter picker={picker} state={state} />
            {!!state.cacheNotice && <Notice text={state.cacheNotice} />}
            {!!errorText && !loading && (
              <Notice
                kind="error"
                text={errorText}
                action={{ label: 'Повторить', onPress: () => void picker.repeat() }}
              />
            )}
            <OzonPickupMapSection
              points={list.points}
              initialCenter={state.initialCenter}
              loading={loading}
              selectedMapPointId={selectedMapPointId}
              fitRevision={state.fitRevision}
              onViewportChanged={picker.onViewportChanged}
              onPointLoaded={picker.showPoint}
            />
          </>
        }
        empty={
          <>
            {isWaiting && <Loading text="Ищем ближайшие ПВЗ…" />}
            {!isWaiting && loaded && !errorText && (
              <EmptyState icon="map-search-outline" title="В выбранной области действующие ПВЗ не найдены." />
            )}
          </>
        }
        renderPoint={(point) => (
          <PickupPointRow
            id={point.map_point_id}
            title={titleOf(point)}
            badge={distanceOf(point)}
            address={addressOf(point)}
            description={point.description}
            selected={point.map_point_id === selectedMapPointId}
            onSelect={picker.focusPoint}
          />
        )}
        pages={
          list.page && !loading && !errorText && state.mode === 'city' && list.points.length > 0
            ? { ...list.page, size: PAGE_SIZE, nextLabel: 'Дальше', onShow: picker.showPage }
            : null
        }
      />
    </Screen>
  );
}
