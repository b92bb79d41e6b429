/*
 * Shows the directory's points on a web map inside a frame and passes on what the member does
 * there. Items, selection and framing go to the page through a driver, and the page's messages
 * come back through the same driver as text. The component keeps only whether the page could be
 * built and whether it is still loading; points, selection and viewport belong to the parent.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { API_BASE } from '@/lib/api/apiAccess';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { buildFivepostMapHtml } from './buildFivepostMapHtml';
import { createFivepostMapDriver } from './createFivepostMapDriver';
import { FivepostBadge } from './FivepostBadge';
import { type FivepostMapViewport, isAllowedFivepostMapDocumentUrl } from './fivepostMapProtocol';
import { MapBusyBadge } from './MapBusyBadge';
import { MapFrame } from './MapFrame';
import { mapResourceConfig } from './mapResourceConfig';

interface FivepostMapItem {
  pickup_point_id: string;
  title?: string;
  lat?: number | null;
  lng?: number | null;
}

interface FivepostPickupMapProps<Item extends FivepostMapItem> {
  /** Compared by identity: an equal list that is another one is sent to the map again. */
  items: readonly Item[];
  selectedPointId: string;
  /** Raised whenever the items are to be framed. */
  fitToken: number;
  loading: boolean;
  /** The member has tapped a marker. */
  onFocusPoint: (point: Item) => void;
  /** "initial" is the area with which the map opens. */
  onViewportChange: (viewport: FivepostMapViewport, source: 'initial' | 'gesture') => void;
}

/**
 * A page that can't be built counts as a failed map: null leads to the notice instead of an error
 * in rendering.
 */
function buildPage() {
  try {
    return { html: buildFivepostMapHtml(API_BASE), documentUrl: mapResourceConfig(API_BASE).documentUrl };
  } catch {
    return null;
  }
}

/** The map on the screen of 5Post's pickup points. One that fails makes room for the list below it. */
export function FivepostPickupMap<Item extends FivepostMapItem>({
  items,
  selectedPointId,
  fitToken,
  loading,
  onFocusPoint,
  onViewportChange,
}: FivepostPickupMapProps<Item>) {
  const [page, setPage] = useState(buildPage);
  const [isWaiting, setWaiting] = useState(true);
  // One driver for the life of the component: the effects, the frame and receive must all speak to
  // the same one.
  const [driver] = useState(createFivepostMapDriver);

  // Runs again for a new list or a raised token, so the parent must not build an equal list on
  // each render.
  useEffect(() => driver.show(items, fitToken), [driver, items, fitToken]);
  useEffect(() => driver.select(selectedPointId), [driver, selectedPointId]);

  // Nothing sets the page again, so the notice stays until the component is mounted anew.
  const fail = () => setPage(null);

  function receive(text: string) {
    const message = driver.receive(text);
    switch (message?.type) {
      case 'ready':
        setWaiting(false);
        // Reported as "initial", so that opening the map doesn't count as a move by the member,
        // which would cancel a running search.
        return onViewportChange(message.viewport, 'initial');
      case 'viewport':
        return onViewportChange(message.viewport, 'gesture');
      case 'select': {
        // The list may have changed since the marker was drawn; a tap on a point that is no longer
        // listed does nothing.
        const point = items.find((each) => each.pickup_point_id === message.pickupPointId);
        return point && onFocusPoint(point);
      }
      case 'map_error':
        return fail();
    }
  }

  // Stands below the hooks, because React needs the same hooks to run on every render.
  if (!page) {
    return <Notice kind="warning" title="Карта временно недоступна" text="Выберите пункт в списке ниже." />;
  }
  return (
    <View style={styles.map}>
      <MapFrame
        attach={driver.attach}
        html={page.html}
        documentUrl={page.documentUrl}
        label="Карта пунктов выдачи 5Post"
        isAllowedUrl={isAllowedFivepostMapDocumentUrl}
        waitingText={isWaiting ? 'Загружаем карту 5Post…' : null}
        onMessage={receive}
        onLoadStart={() => {
          // The frame may load more than once, so the driver is told of each start and the waiting
          // text returns until the next "ready".
          driver.loadStarted();
          setWaiting(true);
        }}
        onLoad={driver.loaded}
        onFailure={fail}
      >
        <FivepostBadge />
        {loading && <MapBusyBadge label="Обновляем пункты выдачи 5Post" place="right" />}
      </MapFrame>
      <AppText variant="small" tone="muted">
        Двигайте карту — тот же список точек обновится после короткой паузы.
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({ map: { gap: space.sm } });
