/*
 * Connects a screen's list of Ozon points with the map widget. Each point goes in as a cluster of
 * one, and a tap comes back as an id, which is looked up in the current list so that the screen
 * gets its own point object. The config made from the opening place decides when the page is
 * loaded afresh and which fault text still applies. A first search area is reported once, unless
 * the screen has given a place.
 */
import { type ReactNode, useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { API_BASE } from '@/lib/api/apiAccess';
import { AppText } from '@/ui/AppText';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { MapBusyBadge } from './MapBusyBadge';
import { mapResourceConfig } from './mapResourceConfig';
import {
  normalizeOzonMapClusters,
  OZON_INITIAL_PICKUP_RADIUS_KM,
  OZON_MAPLIBRE_PROTOTYPE_CONFIG,
  type OzonMapViewport,
  type OzonMapWidgetConfig,
  ozonMapViewportAround,
} from './ozonMapProtocol';
import { OzonPickupMapWidget } from './OzonPickupMapWidget';

interface OzonMapPoint {
  map_point_id: string;
  lat?: number | null;
  lng?: number | null;
}

interface OzonPickupMapSectionProps<Point extends OzonMapPoint> {
  points: Point[];
  /** Where the map opens. Another place loads it afresh. */
  initialCenter?: { latitude: number; longitude: number } | null;
  loading: boolean;
  selectedMapPointId: string;
  /** Raised whenever a new set of points is to be framed. */
  fitRevision: number;
  /** An area to search in. */
  onViewportChanged: (viewport: OzonMapViewport) => void;
  /** The member has tapped a marker. */
  onPointLoaded: (point: Point) => void;
  /** The list below the map. */
  children?: ReactNode;
}

function configFor(center: OzonMapWidgetConfig['initialCenter']): OzonMapWidgetConfig | null {
  try {
    return { ...mapResourceConfig(API_BASE), initialCenter: center };
  } catch {
    // This runs while rendering, so a throw would take the list down too. With null the widget
    // puts a notice in the map's place and reports an error.
    return null;
  }
}

const clusterOf = ({ map_point_id, lat, lng }: OzonMapPoint) => ({
  coordinate: { lat, lng },
  map_point_ids: [map_point_id],
  points_count: 1,
  is_same_building: true,
});

/** The map on the screen of Ozon's pickup points, with what is to be said about it. */
export function OzonPickupMapSection<Point extends OzonMapPoint>({
  points,
  initialCenter,
  loading,
  selectedMapPointId,
  fitRevision,
  onViewportChanged,
  onPointLoaded,
  children,
}: OzonPickupMapSectionProps<Point>) {
  const clusters = useMemo(() => normalizeOzonMapClusters(points.map(clusterOf)), [points]);

  const usual = OZON_MAPLIBRE_PROTOTYPE_CONFIG.initialCenter;
  // Taken apart into numbers, so that a parent which builds an equal `initialCenter` object on
  // each render doesn't change the config and reload the page.
  const { latitude, longitude } = initialCenter ?? usual;
  const zoom = initialCenter ? 11 : usual.zoom;
  const config = useMemo(() => configFor({ latitude, longitude, zoom }), [latitude, longitude, zoom]);

  // What went wrong with one place's map says nothing about the next.
  const [fault, setFault] = useState({ config, text: '' });
  const showFault = (text: string) => setFault({ config, text });
  // A fault counts only for the config it was stored with. Once the place changes, the old text is
  // gone in that same render, with no effect to reset it.
  const faultText = fault.config === config ? fault.text : '';

  const hasReportedArea = useRef(false);
  /** Lets the screen search before the member has chosen a place. */
  function reportFirstArea() {
    // Both the mount effect and the widget's ready event come here. With a place given the flag
    // stays unset, so a later ready event without one still reports.
    if (initialCenter || hasReportedArea.current) return;
    hasReportedArea.current = true;
    onViewportChanged(ozonMapViewportAround(usual, OZON_INITIAL_PICKUP_RADIUS_KM));
  }
  const reportWhenShown = useEffectEvent(reportFirstArea);
  useEffect(() => reportWhenShown(), []);

  function pick(mapPointId: string) {
    const point = points.find((each) => each.map_point_id === mapPointId);
    // The page may name a point from a list that has been replaced since. A point that is found
    // also clears an earlier message, even one about loading.
    showFault(point ? '' : 'Выбранный ПВЗ отсутствует в текущем списке.');
    if (point) onPointLoaded(point);
  }

  return (
    <View style={styles.section}>
      {!!faultText && <Notice kind="warning" text={faultText} />}
      <OzonPickupMapWidget
        config={config}
        clusters={clusters}
        selectedMapPointId={selectedMapPointId}
        fitRevision={fitRevision}
        onViewportChanged={(viewport) => onViewportChanged(viewport)}
        onPointRequested={pick}
        onReady={reportFirstArea}
        onError={() => showFault('Не удалось полностью загрузить карту Ozon. Список ПВЗ доступен ниже.')}
        overlay={loading && <MapBusyBadge label="Обновляем пункты выдачи Ozon" place="middle" />}
      >
        <AppText variant="small" tone="muted">
          На карте показаны ПВЗ из списка. Нажмите на синюю точку, чтобы выбрать пункт.
        </AppText>
      </OzonPickupMapWidget>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ section: { gap: space.md } });
