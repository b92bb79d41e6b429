/*
 * Assembles the whole HTML document of a carrier's map: policy, styles, settings, then the shared
 * script and the carrier's own. In the page `startMap` fetches the map library, creates the map
 * and calls the carrier back, while the object it returns lets the carrier draw, frame and select.
 * That object exists before the library has come, so drawing and framing must wait for `isLoaded`,
 * whereas `select` merely remembers the id until there are markers. Failures go out as codes that
 * begin with the carrier, such as `ozon_map_load_timeout` after 30 seconds without a loaded map.
 */
import { mapTransformScript } from './mapTransformScript';
import { MAX_ZOOM, type OzonMapWidgetConfig } from './ozonMapProtocol';
import { serializeForInjection } from './serializeForInjection';

/** The colour of bare land in the map's style. It holds the place until the map is drawn. */
export const MAP_GROUND = '#f8f4f0';

/**
 * `css`, `overlay` and `script` enter the page as they stand, so a caller encodes the values
 * inside them beforehand. The label and the config's values are encoded here.
 */
interface MapPage {
  /** Begins the code of each failure. */
  carrier: 'ozon' | 'fivepost';
  /** For screen readers. */
  label: string;
  /**
   * The logo is left out because only the Ozon page has one, and brings it along in its overlay
   * and script.
   */
  config: Omit<OzonMapWidgetConfig, 'officialLogoUrl'>;
  /**
   * Follows the shared rules in the same style element, so it wins where both are equally
   * specific. The Ozon `.group` relies on this to take taps although `.marker` turns them off.
   */
  css: string;
  /** Markup that lies over the map. */
  overlay?: string;
  /** The carrier's own script. It calls `startMap` once. */
  script: string;
}

/**
 * The keys are the map library's own names for its texts and must match them exactly. A text
 * without an entry here stays in the library's default language.
 */
const LANGUAGE = {
  'Map.Title': 'Карта',
  'NavigationControl.ZoomIn': 'Приблизить',
  'NavigationControl.ZoomOut': 'Отдалить',
};

/**
 * Turns a double quote into `&#34;`, for example. All characters are replaced in one pass, so the
 * ampersand of a new reference isn't encoded again. Single quotes stay, which makes the result fit
 * for text and double-quoted attributes only.
 */
export const escapeHtml = (text: string) =>
  text.replace(/[&<>"]/g, (character) => `&#${character.charCodeAt(0)};`);

function cspOrigins(trustedResourceOrigins: string[]): string {
  // Paths are cut off, since a policy source with a path would cover that path alone. Two
  // addresses on one host become a single entry, and one that can't be parsed throws, so no page
  // is built.
  return [...new Set(trustedResourceOrigins.map((each) => new URL(each).origin))].join(' ');
}

function securityPolicy(origins: string): string {
  // With `default-src` closed, a kind of resource loads only if a line here opens it, and a new
  // host has to be among the trusted origins first. Inline code must stay allowed because settings
  // and scripts stand in the markup. `base-uri` and `form-action` don't fall back to `default-src`
  // and so are closed by name. The text goes into a double-quoted attribute, so it must hold no
  // double quotes.
  return [
    "default-src 'none'",
    `script-src 'unsafe-inline' 'unsafe-eval' ${origins}`,
    `style-src 'unsafe-inline' ${origins}`,
    `img-src data: blob: ${origins}`,
    `font-src data: ${origins}`,
    `connect-src ${origins}`,
    // The library makes its workers from text. Without them the map waits for ever and says nothing.
    'worker-src blob:',
    'child-src blob:',
    "object-src 'none'",
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
}

/**
 * The library places a marker by writing a transform on its element, so scaling is done on the
 * child inside. Below zoom 11.5 the map has the class `far` and pictures shrink to 0.68, except
 * the selected one. A marker with bare text has no child, so it keeps its size and has to turn
 * taps on for itself.
 */
const CSS = `
html, body, #map { width: 100%; height: 100%; margin: 0; background: ${MAP_GROUND}; }
body { overflow: hidden; font-family: system-ui, sans-serif; }
.maplibregl-ctrl-group button { width: 44px; height: 44px; }
.maplibregl-ctrl-attrib { font-size: 10px; }
.marker { padding: 0; border: 0; background: none; -webkit-tap-highlight-color: transparent; }
/* The picture alone takes taps, and so none that are meant for a neighbour. */
.marker { pointer-events: none; }
.marker > * { pointer-events: auto; cursor: pointer; transform-origin: var(--foot); }
.far .marker:not([aria-pressed=true]) > * { transform: scale(0.68); }
.marker[aria-pressed=true] { z-index: 1; }
.marker:focus-visible { outline: 3px solid #1a1a1a; outline-offset: 2px; border-radius: 8px; }
`;

/**
 * Runs in the page, where both carriers' scripts build on it. `startMap` takes what differs between them:
 * - `report(code)` tells the app of a failure,
 * - `onLoad()` and `onMemberMove()` tell of the map; moves that the page makes itself are not told,
 * - `drawMarker(item)` gives a marker's `element` and `anchor`, and the `id` by which it can be selected, if any.
 */
const SHARED_SCRIPT = `
const post = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));

function markerButton(label, className, html) {
  const element = document.createElement('button');
  element.type = 'button';
  element.className = 'marker ' + className;
  element.setAttribute('aria-label', label);
  element.innerHTML = html;
  return element;
}

function startMap({ report, onLoad, onMemberMove, drawMarker }) {
  let map = null;
  let isLoaded = false;
  let isMemberMoving = false;
  let drawnSignature = '';
  let markers = [];
  let selectedId = '';

  const fail = (what) => report(settings.carrier + what);
  const loadTimer = setTimeout(() => isLoaded || fail('_map_load_timeout'), 30000);

  function removeMarkers() {
    for (const { marker } of markers) marker.remove();
    markers = [];
  }

  function addMarker(item) {
    const { element, anchor, id } = drawMarker(item);
    // The map would take two taps on markers for its double tap, and zoom.
    element.addEventListener('click', (event) => {
      event.stopPropagation();
      map.doubleClickZoom.disable();
      map.doubleClickZoom.enable();
    });
    element.addEventListener('dblclick', (event) => event.stopPropagation());
    const position = [item.longitude, item.latitude];
    return { id, element, marker: new maplibregl.Marker({ element, anchor }).setLngLat(position).addTo(map) };
  }

  function showSelection() {
    for (const { id, element } of markers) {
      if (id) element.setAttribute('aria-pressed', String(id === selectedId));
    }
  }

  function createMap() {
    map = new maplibregl.Map({
      container: 'map',
      style: settings.style,
      transformRequest: settings.transformRequest,
      center: [settings.center.longitude, settings.center.latitude],
      zoom: settings.center.zoom,
      // From further out an area is larger than a search may be.
      minZoom: 4,
      maxZoom: ${MAX_ZOOM},
      renderWorldCopies: false,
      attributionControl: { compact: false },
      dragRotate: false,
      pitchWithRotate: false,
      touchPitch: false,
      fadeDuration: 0,
      locale: settings.language,
    });
    // Without a compass nobody could turn the map back.
    map.touchZoomRotate.disableRotation();
    map.keyboard.disableRotation();
    map.addControl(new maplibregl.NavigationControl({ showCompass: false }), 'bottom-right');
    // Seen from afar, whole towns would disappear under their markers.
    const showDistance = () => map.getContainer().classList.toggle('far', map.getZoom() < 11.5);
    map.on('zoom', showDistance);
    showDistance();
    map.on('load', () => {
      clearTimeout(loadTimer);
      isLoaded = true;
      onLoad();
    });
    map.on('error', () => isLoaded || fail('_map_resource_failed'));
    map.on('movestart', ({ originalEvent }) => { isMemberMoving = Boolean(originalEvent); });
    map.on('moveend', () => {
      if (!isMemberMoving) return;
      isMemberMoving = false;
      onMemberMove();
    });
  }

  // Added from here, since a stylesheet in the markup that doesn't come would hold this script up.
  const stylesheet = document.createElement('link');
  stylesheet.rel = 'stylesheet';
  stylesheet.href = settings.stylesheet;
  stylesheet.onerror = () => fail('_map_resource_failed');

  const library = document.createElement('script');
  library.src = settings.library;
  library.onerror = () => fail('_maplibre_script_load_failed');
  library.onload = () => {
    if (!window.maplibregl || !maplibregl.Map) return fail('_maplibre_constructor_missing');
    try {
      createMap();
    } catch {
      fail('_map_init_failed');
    }
  };
  document.head.append(stylesheet, library);

  addEventListener('pagehide', () => {
    clearTimeout(loadTimer);
    removeMarkers();
    if (map) map.remove();
  });

  return {
    isLoaded: () => isLoaded,
    bounds: () => map.getBounds(),
    zoom: () => map.getZoom(),
    jumpTo: (latitude, longitude, zoom) => map.jumpTo({ center: [longitude, latitude], zoom }),
    fit: (box, options) => map.fitBounds(box, options),

    /** Markers whose signature is already drawn stay as they are. */
    draw(items, signature) {
      if (signature !== drawnSignature || markers.length === 0) {
        drawnSignature = signature;
        removeMarkers();
        // From north to south, so that each stands before those behind it.
        markers = [...items].sort((one, other) => other.latitude - one.latitude).map(addMarker);
      }
      showSelection();
    },
    frame(items) {
      if (items.length === 0) return;
      if (items.length === 1) return this.jumpTo(items[0].latitude, items[0].longitude, 15);
      const box = new maplibregl.LngLatBounds();
      for (const { longitude, latitude } of items) box.extend([longitude, latitude]);
      this.fit(box, { padding: 52, maxZoom: 15, duration: 0 });
    },
    select(id) {
      selectedId = id;
      showSelection();
    },
  };
}
`;

/** A whole page with a map. Every value that goes into it is encoded. */
export function buildMapPage({ carrier, label, config, css, overlay = '', script }: MapPage): string {
  // The order matters. The policy comes before the styles and scripts, as it binds only what
  // follows it, and `#map` comes before the script that looks it up. Settings, shared script and
  // carrier script share one scope: a carrier that declared `settings` or `post` again would stop
  // the whole script with a syntax error. `transformRequest` is inserted as code, not as an
  // encoded value.
  return `<!doctype html>
<html lang="ru">
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${securityPolicy(cspOrigins(config.trustedResourceOrigins))}">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<title>${escapeHtml(label)}</title>
<style>${CSS}${css}</style>
</head>
<body>
<div id="map" role="region" aria-label="${escapeHtml(label)}"></div>
${overlay}
<script>
'use strict';
const settings = {
  carrier: ${serializeForInjection(carrier)},
  library: ${serializeForInjection(config.maplibreScriptUrl)},
  stylesheet: ${serializeForInjection(config.maplibreCssUrl)},
  style: ${serializeForInjection(config.mapStyleUrl)},
  center: ${serializeForInjection(config.initialCenter)},
  language: ${serializeForInjection(LANGUAGE)},
  transformRequest: ${mapTransformScript(config.resourceProxyUrl ?? '')},
};
${SHARED_SCRIPT}
${script}
</script>
</body>
</html>`;
}
