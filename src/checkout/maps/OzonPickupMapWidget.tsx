import { type ReactNode, useEffect, useEffectEvent, useMemo, useState } from 'react';
import { messageOf } from '@/lib/failureText';
import { Notice } from '@/ui/Notice';
import { buildOzonMapWidgetHtml } from './buildOzonMapWidgetHtml';
import { createOzonMapDriver } from './createOzonMapDriver';
import { MapFrame } from './MapFrame';
import { mapResourceConfig } from './mapResourceConfig';
import {
  isAllowedOzonMapTopLevelUrl,
  type OzonMapCluster,
  type OzonMapViewport,
  type OzonMapWidgetConfig,
  parseOzonMapWidgetMessage,
} from './ozonMapProtocol';

interface OzonPickupMapWidgetProps {
  /** A new one loads the page afresh. */
  config: OzonMapWidgetConfig | null;
  clusters: OzonMapCluster[];
  selectedMapPointId: string;
  /** A new one frames the clusters. */
  fitRevision: number;
  onViewportChanged: (viewport: OzonMapViewport, zoom: number) => void;
  onPointRequested: (mapPointId: string) => void;
  onClusterSelected?: (mapPointIds: string[]) => void;
  onReady?: () => void;
  onError?: (code: string) => void;
  /** Lies over the map and takes no taps. */
  overlay?: ReactNode;
  /** Stands below the map for as long as there is one. */
  children?: ReactNode;
}

/** After these the page may still bring its map. */
const PASSING_ERRORS = ['ozon_map_resource_failed', 'ozon_map_message_invalid'];

function buildPage(config: OzonMapWidgetConfig | null) {
  if (!config?.resourceProxyUrl) return { fault: 'ozon_map_not_configured' };
  try {
    const { documentUrl } = mapResourceConfig(new URL(config.resourceProxyUrl).origin);
    return { html: buildOzonMapWidgetHtml(config, []), documentUrl };
  } catch (error) {
    return { fault: messageOf(error) || 'ozon_map_config_invalid' };
  }
}

/** The map of Ozon's pickup points, without its surroundings. */
export function OzonPickupMapWidget({
  config,
  clusters,
  selectedMapPointId,
  fitRevision,
  overlay,
  children,
  ...on
}: OzonPickupMapWidgetProps) {
  const page = useMemo(() => buildPage(config), [config]);
  const [driver] = useState(createOzonMapDriver);
  const [stage, setStage] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);

  useEffect(() => driver.show(clusters, fitRevision), [driver, clusters, fitRevision]);
  useEffect(() => driver.select(selectedMapPointId), [driver, selectedMapPointId]);

  const reportFault = useEffectEvent((code: string) => on.onError?.(code));
  useEffect(() => {
    if (page.fault) reportFault(page.fault);
  }, [page]);

  function fail(code: string) {
    if (stage === 'loading' && !PASSING_ERRORS.includes(code)) setStage('failed');
    on.onError?.(code);
  }

  function failToLoad(reason: 'load' | 'http' | 'crash') {
    // Android ends a page's process when another app needs the memory. One that crashes at its start would do so for ever.
    if (reason === 'crash' && stage === 'shown') setAttempt((count) => count + 1);
    else fail(reason === 'http' ? 'ozon_map_http_failed' : 'ozon_map_webview_failed');
  }

  function receive(text: string) {
    const message = parseOzonMapWidgetMessage(text);
    if (!message) return fail('ozon_map_message_invalid');
    driver.receive(message);
    switch (message.type) {
      case 'ready':
        setStage('shown');
        return on.onReady?.();
      case 'viewport_changed':
        return on.onViewportChanged(message.viewport, message.zoom);
      case 'point_requested':
        return on.onPointRequested(message.map_point_id);
      case 'cluster_selected':
        return on.onClusterSelected?.(message.map_point_ids);
      case 'error':
        return fail(message.code);
    }
  }

  if (!page.html) {
    return (
      <Notice kind="error" title="Карта Ozon временно недоступна" text="Выберите пункт выдачи из списка." />
    );
  }
  // A failed page is only hidden, since it is loaded again for the next place.
  return (
    <>
      <MapFrame
        key={attempt}
        attach={driver.attach}
        html={page.html}
        documentUrl={page.documentUrl}
        label="Карта пунктов выдачи Ozon"
        isAllowedUrl={isAllowedOzonMapTopLevelUrl}
        hidden={stage === 'failed'}
        waitingText={stage === 'loading' ? 'Загружаем карту Ozon…' : null}
        onMessage={receive}
        onLoadStart={() => {
          driver.loadStarted();
          setStage('loading');
        }}
        onFailure={failToLoad}
      >
        {overlay}
      </MapFrame>
      {stage !== 'failed' && children}
    </>
  );
}
