import { clock } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { refusalText, failureText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import {
  readSupplyPickupPage,
  supplyPickupPageAction,
  writeSupplyPickupPage,
} from '../caches/supplyPickupPages';
import {
  type FivepostMapViewport,
  materiallyDifferentViewport,
  normalizeViewport,
  viewportIdentity,
} from '../maps/fivepostMapProtocol';
import { resolveFivepostAppliedFilter, shouldAutoApplyFivepostStreet } from '../maps/fivepostPickerRules';
import { findPosition } from '../pickup/findPosition';
import {
  fetchFivepostCities,
  fetchFivepostPage,
  type FivepostCitySuggestion,
  type FivepostQuestion,
  PAGE_LIMIT,
} from './fivepostClient';
import {
  type FivepostDirectoryPoint,
  type FivepostPickupPage,
  isFivepostPickupPage,
  readFivepostPickupPage,
} from './fivepostPickupPage';

const VIEWPORT_PAUSE_MS = 450;
const STREET_PAUSE_MS = 450;
const CITY_PAUSE_MS = 250;
const CITY_MIN_CHARS = 2;
const NEARBY_DEGREES = 0.09;

type FivepostDirectoryState = ReturnType<typeof initialState>;
export type FivepostDirectory = ReturnType<typeof createFivepostDirectory>;

const initialState = (city: string) => ({
  cityDraft: city,
  /** The draft names a city that was suggested, or the one whose points are listed. */
  cityDraftValidated: city !== '',
  appliedCity: city,
  streetDraft: '',
  appliedStreet: '',
  /** The area alone is searched; the applied city and street wait. */
  viewportOnly: false,
  viewport: null as FivepostMapViewport | null,

  items: [] as FivepostDirectoryPoint[],
  pageOffset: 0,
  hasMore: false,
  filterZeroResults: false,
  fallbackMode: null as string | null,
  /** A page is on its way, and no kept copy of it is shown. */
  loading: city !== '',
  error: null as string | null,
  /** Stands under the filter's fields. */
  filterMessage: null as string | null,

  citySuggestions: [] as FivepostCitySuggestion[],
  citySuggestionsVisible: false,
  citiesLoading: false,

  selectedPointId: '',
  /** Stays when the list moves on to a page without it. */
  selectedPoint: null as FivepostDirectoryPoint | null,
  locating: false,
  /** Each increase asks the map to frame its points. */
  mapFitToken: 0,
});

/** What stands under the filter. */
const shownIn = (state: FivepostDirectoryState) => ({
  items: state.items,
  pageOffset: state.pageOffset,
  hasMore: state.hasMore,
  filterZeroResults: state.filterZeroResults,
  fallbackMode: state.fallbackMode,
  loading: state.loading,
  error: state.error,
  selectedPointId: state.selectedPointId,
  selectedPoint: state.selectedPoint,
  mapFitToken: state.mapFitToken,
  isAsked: state.appliedCity !== '' || state.streetDraft.trim() !== '',
});

const hasPosition = ({ lat, lng }: FivepostDirectoryPoint) => lat !== null && lng !== null;

function questionIn(state: FivepostDirectoryState, offset: number): FivepostQuestion {
  const { appliedCity, appliedStreet, viewport, viewportOnly } = state;
  return viewportOnly
    ? { city: '', query: '', viewport, offset }
    : { city: appliedCity, query: appliedStreet, viewport, offset };
}

/** The carrier's points, searched by city, street and area, one page at a time. */
export function createFivepostDirectory(initialCity: string) {
  const store = createStore(initialState(initialCity));
  /** Kept apart, so that a keystroke in the filter doesn't draw the list anew. */
  const shown = createStore(shownIn(store.get()));
  store.subscribe(() => shown.patch(shownIn(store.get())));
  const pages = createNewestRun();
  const cities = createNewestRun();
  const positions = createNewestRun();
  /** The next list is a new search's: the map frames it, unless the member has moved the map themselves. */
  let isFitDue = true;
  let lastViewport: FivepostMapViewport | null = null;
  let lastQuestion: FivepostQuestion | null = null;
  let viewportTimer: ReturnType<typeof setTimeout> | undefined;
  let streetTimer: ReturnType<typeof setTimeout> | undefined;
  let cityTimer: ReturnType<typeof setTimeout> | undefined;

  function showPage(
    { items, has_more, filter_zero_results, fallback_mode }: FivepostPickupPage,
    offset: number,
  ) {
    const { selectedPointId, selectedPoint, mapFitToken } = store.get();
    const isFitted = isFitDue && items.some(hasPosition);
    isFitDue = false;
    store.patch({
      items,
      pageOffset: offset,
      hasMore: has_more,
      filterZeroResults: filter_zero_results,
      fallbackMode: fallback_mode,
      selectedPoint: items.find((point) => point.pickup_point_id === selectedPointId) ?? selectedPoint,
      mapFitToken: mapFitToken + (isFitted ? 1 : 0),
    });
  }

  /** The points that are shown stay until others take their place. */
  async function loadQuestion(question: FivepostQuestion) {
    const { city, query, viewport, offset } = question;
    if (!city && !viewport) return;
    lastQuestion = question;
    // The directory is the same for everybody: only a newer search makes an answer worthless.
    const { signal } = pages.begin();
    store.patch({ error: null, loading: true });
    const identity = {
      ...{ city: city || '@viewport', query, offset, limit: PAGE_LIMIT },
      viewport: viewportIdentity(viewport),
    };
    const entry = await readSupplyPickupPage(identity);
    if (signal.aborted) return;
    const kept = readRecord(entry?.payload);
    const isKept = isFivepostPickupPage(kept);
    if (isKept) showPage(readFivepostPickupPage(kept), offset);
    store.patch({ loading: !isKept });
    if (isKept && supplyPickupPageAction(entry, clock.now()) === 'render_cached') return;

    try {
      const page = await fetchFivepostPage(question, signal);
      if (signal.aborted) return;
      showPage(page, page.offset);
      void writeSupplyPickupPage(identity, page);
    } catch (error) {
      if (signal.aborted) return;
      if (!isKept) store.patch({ error: refusalText(error, 'Не удалось загрузить ПВЗ') });
    }
    store.patch({ loading: false });
  }

  const search = () => loadQuestion(questionIn(store.get(), 0));

  /** A street is searched for by itself as soon as it is clear where. */
  function planStreetSearch() {
    clearTimeout(streetTimer);
    if (shouldAutoApplyFivepostStreet(store.get())) streetTimer = setTimeout(applyFilters, STREET_PAUSE_MS);
  }

  /** Neither an answer that is under way nor a move of the map may follow what the member does next. */
  function cancelFivepostPendingPointWork() {
    clearTimeout(viewportTimer);
    viewportTimer = undefined;
    pages.cancel();
  }

  function beginSearch(viewport: FivepostMapViewport | null, changes: Partial<FivepostDirectoryState>) {
    cancelFivepostPendingPointWork();
    lastViewport = viewport;
    isFitDue = true;
    store.patch({ ...changes, viewport, pageOffset: 0, selectedPointId: '', selectedPoint: null });
    planStreetSearch();
    void search();
  }

  function applyFilters(): boolean {
    const { cityDraft, cityDraftValidated, streetDraft, viewport } = store.get();
    const refuse = (filterMessage: string) => {
      store.patch({ filterMessage });
      return false;
    };
    if (cityDraft.trim() && !cityDraftValidated) {
      return refuse('Выберите город из подсказок. Текущая карта останется на прежнем фильтре.');
    }
    const filter = resolveFivepostAppliedFilter(cityDraft, streetDraft, viewport);
    if (!filter) return refuse('Выберите город или укажите местоположение на карте.');
    positions.cancel();
    beginSearch(filter.viewport, {
      locating: false,
      appliedCity: filter.city,
      appliedStreet: filter.street,
      viewportOnly: filter.viewportOnly,
      citySuggestionsVisible: false,
      filterMessage: null,
    });
    return true;
  }

  async function suggestCities() {
    const { signal } = cities.begin();
    store.patch({ citiesLoading: true });
    const found = await fetchFivepostCities(store.get().cityDraft.trim(), signal).catch(() => []);
    if (!signal.aborted) store.patch({ citySuggestions: found, citiesLoading: false });
  }

  function setCityDraft(cityDraft: string) {
    const { appliedCity } = store.get();
    const isApplied = appliedCity !== '' && cityDraft.trim().toLowerCase() === appliedCity.toLowerCase();
    store.patch({
      cityDraft,
      cityDraftValidated: isApplied,
      citySuggestionsVisible: true,
      filterMessage: null,
    });
    planStreetSearch();
    clearTimeout(cityTimer);
    if (cityDraft.trim().length >= CITY_MIN_CHARS) {
      cityTimer = setTimeout(() => void suggestCities(), CITY_PAUSE_MS);
    } else {
      cities.cancel();
      store.patch({ citySuggestions: [], citiesLoading: false });
    }
  }

  /** Searches nothing yet: the street may follow. */
  function chooseCity({ city }: FivepostCitySuggestion) {
    clearTimeout(cityTimer);
    cities.cancel();
    store.patch({
      cityDraft: city,
      cityDraftValidated: true,
      citySuggestions: [],
      citySuggestionsVisible: false,
      citiesLoading: false,
      filterMessage: null,
    });
    planStreetSearch();
  }

  /** "initial" is the area at which the map opens, "gesture" one to which the member has moved it. */
  function onViewportChange(shown: FivepostMapViewport, source: 'initial' | 'gesture' = 'gesture') {
    if (source === 'initial' && store.get().appliedCity) return;
    const viewport = normalizeViewport(shown);
    if (!viewport) return;
    // Moved there and back again, the map shows the old area, but the search that is planned is for the other.
    if (viewportTimer === undefined && !materiallyDifferentViewport(lastViewport, viewport)) return;
    clearTimeout(viewportTimer);
    if (source === 'gesture') {
      pages.cancel();
      isFitDue = false;
    }
    viewportTimer = setTimeout(() => {
      viewportTimer = undefined;
      lastViewport = viewport;
      store.patch({ viewport, viewportOnly: true });
      planStreetSearch();
      void search();
    }, VIEWPORT_PAUSE_MS);
  }

  /** The typed filter stays as it is. */
  async function loadNearby() {
    const { signal } = positions.begin();
    store.patch({ locating: true });
    try {
      const { latitude, longitude } = await findPosition(
        'Разрешите геолокацию, чтобы показать ближайшие ПВЗ 5Post.',
      );
      if (signal.aborted) return;
      const viewport = normalizeViewport({
        north: latitude + NEARBY_DEGREES,
        east: longitude + NEARBY_DEGREES,
        south: latitude - NEARBY_DEGREES,
        west: longitude - NEARBY_DEGREES,
      });
      if (!viewport) throw new Error('Получены некорректные координаты устройства.');
      const { cityDraft, cityDraftValidated, filterMessage } = store.get();
      const isFilterSound = !cityDraft.trim() || cityDraftValidated;
      beginSearch(viewport, { viewportOnly: true, filterMessage: isFilterSound ? null : filterMessage });
    } catch (error) {
      if (signal.aborted) return;
      store.patch({ filterMessage: failureText(error, 'Не удалось определить местоположение.') });
    }
    store.patch({ locating: false });
  }

  function loadPage(offset: number) {
    isFitDue = false;
    void loadQuestion(questionIn(store.get(), Math.max(0, offset)));
  }

  /** What has failed. It need not be the page that is shown. */
  const retry = () => void (lastQuestion && loadQuestion(lastQuestion));

  return {
    get: store.get,
    subscribe: store.subscribe,
    shown: { get: shown.get, subscribe: shown.subscribe },
    /** Searches while the screen is there. Give the result back to stop. */
    open() {
      void search();
      return () => {
        [viewportTimer, streetTimer, cityTimer].forEach(clearTimeout);
        [pages, cities, positions].forEach((runs) => runs.cancel());
      };
    },
    setCityDraft,
    setStreetDraft(streetDraft: string) {
      store.patch({ streetDraft });
      planStreetSearch();
    },
    chooseCity,
    applyFilters,
    loadPage,
    retry,
    onViewportChange,
    loadNearby,
    setSelectedPointId(id: string) {
      // Whoever picks a point right after typing has found it: the search for the typed street would drop it.
      clearTimeout(streetTimer);
      const selectedPointId = id.trim();
      const { items, selectedPoint } = store.get();
      const listed = items.find((point) => point.pickup_point_id === selectedPointId);
      store.patch({ selectedPointId, selectedPoint: selectedPointId ? (listed ?? selectedPoint) : null });
    },
  };
}
