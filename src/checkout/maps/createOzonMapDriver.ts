import type { WebPageHandle } from '@/platform/WebPage.types';
import type { OzonMapCluster, OzonMapViewport, OzonMapWidgetMessage } from './ozonMapProtocol';
import { callIntoPage } from './serializeForInjection';

/**
 * Keeps the page showing what the screen has, also when it is loaded again. The map frames the points once for each
 * revision, and not at all once the member has moved it.
 */
export function createOzonMapDriver() {
  let page: WebPageHandle | null = null;
  let isReady = false;
  let clusters: OzonMapCluster[] = [];
  let selectedId = '';
  let revision: number | null = null;
  let framedRevision: number | null = null;
  /** Where the member has left the map under this revision. */
  let memberCamera: { viewport: OzonMapViewport; zoom: number } | null = null;

  const call = (operation: string, ...values: unknown[]) =>
    page?.run(callIntoPage('__VELMO_OZON_MAP__', operation, values));

  function sendClusters() {
    const fit = !memberCamera && framedRevision !== revision;
    call('setClusters', clusters, { fit });
    // The points may still be on their way, and they are what is to be framed.
    if (fit && clusters.length > 0) framedRevision = revision;
  }

  return {
    /** The page's handle, as a `ref` gives it. */
    attach(handle: WebPageHandle | null) {
      page = handle;
    },
    show(newClusters: OzonMapCluster[], newRevision: number) {
      if (newRevision !== revision) memberCamera = null;
      clusters = newClusters;
      revision = newRevision;
      if (isReady) sendClusters();
    },
    select(id: string) {
      selectedId = id;
      if (isReady) call('setSelectedMapPointId', id);
    },
    loadStarted() {
      isReady = false;
      framedRevision = null;
    },
    receive(message: OzonMapWidgetMessage) {
      if (message.type === 'viewport_changed') {
        memberCamera = { viewport: message.viewport, zoom: message.zoom };
      }
      if (message.type !== 'ready') return;
      isReady = true;
      if (memberCamera) call('restoreCamera', memberCamera.viewport, memberCamera.zoom);
      sendClusters();
      call('setSelectedMapPointId', selectedId);
    },
  };
}
