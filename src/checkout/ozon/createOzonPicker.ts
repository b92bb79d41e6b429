import { isWordedForMember, messageOf, refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { clamp } from '@/lib/numbers';
import { after, createWatchedStore } from '@/lib/watchedStore';
import {
  readSupplyOzonPickupPage,
  supplyOzonPickupPageAction,
  writeSupplyOzonPickupPage,
} from '../caches/supplyOzonPickupPages';
import type { OzonMapViewport } from '../maps/ozonMapProtocol';
import { findPosition } from '../pickup/findPosition';
import type { OzonCitySuggestion } from './ozonCitySuggestion';
import { searchPublicOzonPickupCity, searchPublicOzonPickupNearby } from './ozonDirectoryClient';
import {
  deriveOzonPicker,
  INITIAL_FACTS,
  NO_POINTS,
  type OzonPickerFacts,
  type PointList,
} from './ozonPickerState';
import {
  type OzonPickupPoint,
  placeOf,
  readOzonPickupPoints,
  regionFromPickupPoints,
} from './ozonPickupPoint';
import { type AreaSearch, areaKeyOf, ozonViewportSearch } from './ozonViewportSearch';
import { distanceKm } from './place';
import { suggestOzonCities } from './suggestOzonCities';

export const PAGE_SIZE = 50;

const NEARBY_LIMIT = 100;
const CITY_RADIUS_KM = 25;
const NEARBY_RADIUS_KM = 50;
/** No town reaches as far. */
const NAMESAKE_KM = 100;

const SUGGEST_AFTER_MS = 250;
const CHOOSE_EXACT_CITY_AFTER_MS = 350;
const SEARCH_STREET_AFTER_MS = 450;
const SEARCH_AREA_AFTER_MS = 500;

const LOAD_FAILED = 'Не удалось загрузить ПВЗ Ozon';
const NO_STREET = { streetDraft: '', streetNotice: '' };

export type OzonPicker = ReturnType<typeof createOzonPicker>;

/** One visit to the picker: by town and street, round the member, or wherever the map is moved. */
export function createOzonPicker() {
  const store = createWatchedStore(INITIAL_FACTS, deriveOzonPicker);
  const { get, set } = store;
  /** Of all that fills the list, but for the street search, which waits for them. */
  const loads = createNewestRun();
  let searchedArea = '';
  /** What the map shows while no town is chosen. */
  let openingArea: AreaSearch | null = null;
  let lastSearch: () => unknown = () => {};
  let isInterrupted = false;

  /** The newest search is the one that «Повторить» repeats. */
  function search(run: () => unknown) {
    lastSearch = run;
    run();
  }

  /** What was found by street stays until something else is found, but no longer counts as that. */
  function withoutStreet() {
    searchedArea = '';
    return { ...NO_STREET, area: null, list: { ...get().list, street: '' } };
  }

  function begin() {
    set({ errorText: '', cacheNotice: '', selectedMapPointId: '', streetNotice: '' });
    return loads.begin();
  }

  const fail = (error: unknown, list: PointList) =>
    set({ list, loading: false, loaded: true, errorText: refusalText(error, LOAD_FAILED) });

  /** Gives what it has shown, or null if that is nothing new. */
  async function loadNearby(
    { latitude, longitude, radiusKm }: AreaSearch,
    { ofCity = false, keepsPoints = false } = {},
  ): Promise<OzonPickupPoint[] | null> {
    const question = { latitude, longitude, radiusKm: clamp(radiusKm, 5, 100), limit: NEARBY_LIMIT };
    const run = begin();
    const entry = await readSupplyOzonPickupPage(question);
    const stored = readOzonPickupPoints(entry?.payload);
    if (!run.isCurrent()) return null;

    function show(points: OzonPickupPoint[]) {
      const found = { ...NO_POINTS, points };
      // A street may have been searched while the stored list was being renewed.
      const list = ofCity && get().list.street ? get().list : found;
      set({ list, loading: false, loaded: true, ...(ofCity && { cityList: found }) });
      return points;
    }

    if (stored) show(stored);
    else set({ loading: true, ...(!keepsPoints && { list: NO_POINTS }) });
    if (stored && supplyOzonPickupPageAction(entry) === 'render_cached') return stored;
    if (stored) set({ cacheNotice: 'Показан сохранённый список. Проверяем актуальность в фоне…' });

    try {
      const { items } = await searchPublicOzonPickupNearby(question, run.signal);
      if (!run.isCurrent()) return null;
      void writeSupplyOzonPickupPage(question, { ok: true, items });
      set({ cacheNotice: '' });
      return show(items);
    } catch (error) {
      if (!run.isCurrent()) return null;
      if (!stored) fail(error, keepsPoints ? get().list : NO_POINTS);
      else set({ cacheNotice: 'Нет сети — показан сохранённый список. При оформлении ПВЗ проверит сервер.' });
      return stored;
    }
  }

  /** Has the map show all of them. */
  function framing(points: OzonPickupPoint[]) {
    const initialCenter = regionFromPickupPoints(points);
    return initialCenter && { initialCenter, fitRevision: get().fitRevision + 1 };
  }

  /**
   * The directory goes by the town's name alone: what lies far from the chosen town belongs to a namesake. A page with
   * nothing else is skipped.
   */
  async function searchCity(
    city: NonNullable<OzonPickerFacts['city']>,
    street: string,
    offset: number,
    signal: AbortSignal,
  ): Promise<PointList> {
    const { name, place } = city;
    const question = { city: name, query: street, limit: PAGE_SIZE, offset };
    const { items, hasMore } = await searchPublicOzonPickupCity(question, signal);
    const isNamesakes = (point: OzonPickupPoint) =>
      !!place && distanceKm(place, placeOf(point)) > NAMESAKE_KM;
    const points = items.filter((point) => !isNamesakes(point));
    const isSkipped = hasMore && items.length > 0 && points.length === 0;
    if (isSkipped) return searchCity(city, street, offset + PAGE_SIZE, signal);
    return { points, page: { offset, hasMore }, street };
  }

  async function loadCityPage(offset: number, street: string) {
    const { city } = get();
    if (!city) return;
    const run = begin();
    set({ loading: true });
    try {
      const list = await searchCity(city, street, offset, run.signal);
      if (!run.isCurrent()) return;
      const cityList = offset === 0 && !street ? list : get().cityList;
      set({ list, cityList, loading: false, loaded: true, ...framing(list.points) });
    } catch (error) {
      if (run.isCurrent()) fail(error, { ...NO_POINTS, street });
    }
  }

  /** The directory's name for a town may differ from the town's own, so its place comes first. */
  async function loadOzonCityCoordinateFirst() {
    const { city } = get();
    const found =
      city?.place && (await loadNearby({ ...city.place, radiusKm: CITY_RADIUS_KM }, { ofCity: true }));
    if (!city?.place || found?.length === 0) await loadCityPage(0, '');
  }

  async function loadRoundMember() {
    set({ ...withoutStreet(), loading: true });
    const run = begin();
    try {
      const place = await findPosition('Разрешите доступ к геопозиции, чтобы показать ближайшие ПВЗ Ozon');
      if (!run.isCurrent()) return;
      const points = await loadNearby({ ...place, radiusKm: NEARBY_RADIUS_KM });
      if (points) set({ ...framing(points) });
    } catch (error) {
      const errorText = isWordedForMember(error)
        ? messageOf(error)
        : 'Не удалось определить ближайшие ПВЗ Ozon';
      if (run.isCurrent()) set({ list: NO_POINTS, loading: false, loaded: false, errorText });
    }
  }

  function searchArea(area: AreaSearch) {
    const key = areaKeyOf(area);
    if (key === searchedArea) return set({ area: null });
    set(withoutStreet());
    searchedArea = key;
    search(() => void loadNearby(area, { keepsPoints: true }));
  }

  async function searchStreet(street: string, signal: AbortSignal) {
    const { city } = get();
    if (!city) return;
    try {
      const list = await searchCity(city, street, 0, signal);
      if (signal.aborted) return;
      if (list.points.length === 0) {
        return set({
          streetNotice: 'По этому адресу ПВЗ не найдены. Уточните улицу или переместите карту.',
        });
      }
      set({ list, errorText: '', selectedMapPointId: '', fitRevision: get().fitRevision + 1 });
    } catch {
      if (signal.aborted) return;
      set({ streetNotice: 'Не удалось уточнить адрес. Повторите поиск; положение карты сохранено.' });
    }
  }

  function chooseCity(city: NonNullable<OzonPickerFacts['city']>, cityText = city.name) {
    set({
      ...withoutStreet(),
      ...{ mode: 'city', city, cityText, cityError: '', isCitySubmitted: false },
      ...{ list: NO_POINTS, cityList: NO_POINTS, loading: true, loaded: false },
      initialCenter: city.place,
      fitRevision: get().fitRevision + 1,
    });
    search(loadOzonCityCoordinateFirst);
  }

  const chooseSuggestion = ({ name, latitude, longitude }: OzonCitySuggestion, cityText = name) =>
    chooseCity({ name, place: { latitude, longitude } }, cityText);

  function chooseTypedCity() {
    const { cityText, cityResolution } = get();
    if (cityResolution.candidate) return chooseSuggestion(cityResolution.candidate);
    if (cityResolution.reason !== 'multiple') return chooseCity({ name: cityText.trim(), place: null });
    set({
      isCitySubmitted: false,
      cityError: 'Найдено несколько городов с таким названием. Выберите нужный из подсказок.',
    });
  }

  /** For a watcher's task that may still be waiting when the watcher stops. */
  function afterPause(delayMs: number, task: (signal: AbortSignal) => unknown) {
    const controller = new AbortController();
    const stop = after(delayMs, () => task(controller.signal));
    return () => {
      stop();
      controller.abort();
    };
  }

  store.watch(
    ({ cityQuery, cityLookups }) => [cityQuery, cityLookups],
    ({ cityQuery: query, isCitySubmitted }) => {
      if (query.length < 2) return;
      return afterPause(isCitySubmitted ? 0 : SUGGEST_AFTER_MS, async (signal) => {
        await suggestOzonCities(query, signal, (items) => {
          set({ suggestions: { query, items } });
          if (get().isCitySubmitted) chooseTypedCity();
        });
        // Without suggestions the name has to do.
        if (!signal.aborted && get().isCitySubmitted) chooseTypedCity();
      });
    },
  );

  store.watch(
    ({ exactCity, cityText }) => [exactCity, cityText],
    ({ exactCity, cityText }) => {
      // The field stays as it is: the member may be typing on.
      if (exactCity) return after(CHOOSE_EXACT_CITY_AFTER_MS, () => chooseSuggestion(exactCity, cityText));
    },
  );

  store.watch(
    ({ wantedStreet }) => [wantedStreet],
    ({ wantedStreet: street }) => {
      if (street) return afterPause(SEARCH_STREET_AFTER_MS, (signal) => searchStreet(street, signal));
    },
  );

  store.watch(
    ({ area }) => [area],
    ({ area }) => {
      if (area) return after(SEARCH_AREA_AFTER_MS, () => searchArea(area));
    },
  );

  return {
    get,
    subscribe: store.subscribe,

    /** Whenever the screen comes into view. Gives what to do when it leaves. */
    open() {
      const close = store.open();
      // The right to know the position is asked for only at a tap.
      if (isInterrupted && lastSearch !== loadRoundMember) lastSearch();
      return () => {
        close();
        loads.cancel();
        const { loading, errorText } = get();
        isInterrupted = loading || !!errorText;
        set({ loading: false, errorText: '', cacheNotice: '' });
      };
    },

    setMode(mode: OzonPickerFacts['mode']) {
      const { mode: previous, city, cityText, area } = get();
      // Meanwhile list and map may have left the town.
      if (mode === 'city' && mode !== previous && city) return chooseCity(city, cityText);
      // What the map shows is still searched: it may be the first list.
      set({ mode, errorText: '', ...(mode === 'nearby' && { ...withoutStreet(), area }) });
    },

    setCityText(cityText: string) {
      loads.cancel();
      set({
        ...withoutStreet(),
        ...{ cityText, cityError: '', isCitySubmitted: false, city: null },
        ...{ list: NO_POINTS, cityList: NO_POINTS, selectedMapPointId: '', initialCenter: null },
        ...{ loading: false, loaded: false, errorText: '', cacheNotice: '' },
        ...(!cityText.trim() && { area: openingArea }),
      });
    },

    chooseSuggestion: (city: OzonCitySuggestion) => chooseSuggestion(city),

    /** A town that is chosen already stays: by its name alone, its namesakes would be found as well. */
    submitCityQuery() {
      const { cityText, city, cityResolution, cityLookups } = get();
      if (city) return;
      if (cityText.trim().length < 2) return set({ cityError: 'Введите название города' });
      if (cityResolution.reason !== 'pending') return chooseTypedCity();
      set({ isCitySubmitted: true, cityLookups: cityLookups + 1, cityError: '' });
    },

    setStreetDraft(streetDraft: string) {
      const { streetDraft: previous, list, cityList, loading } = get();
      searchedArea = '';
      set({ streetDraft, streetNotice: '', area: null, selectedMapPointId: '' });
      if (streetDraft.trim() || !previous.trim()) return;
      if (loading && list.street) {
        // The next of the street's pages is on its way.
        loads.cancel();
        set({ loading: false });
      }
      if (cityList.points.length > 0) set({ list: cityList });
    },

    /** The keyboard's search key. */
    repeatStreetSearch: () => set({ streetNotice: '' }),

    showPage(offset: number) {
      const { street } = get().list;
      // An area that has just come into view is no longer what the member wants.
      set({ area: null });
      search(() => void loadCityPage(Math.max(0, offset), street));
    },

    findRoundMember: () => search(loadRoundMember),
    repeat: () => lastSearch(),

    onViewportChanged(viewport: OzonMapViewport) {
      const area = ozonViewportSearch(viewport);
      openingArea ??= area;
      set({ area });
    },

    focusPoint: (selectedMapPointId: string) => set({ selectedMapPointId }),

    /** A marker was tapped: its point leads the list. */
    showPoint({ map_point_id }: Pick<OzonPickupPoint, 'map_point_id'>) {
      const { list } = get();
      const isTapped = (point: OzonPickupPoint) => point.map_point_id === map_point_id;
      const points = [
        ...list.points.filter(isTapped).slice(0, 1),
        ...list.points.filter((each) => !isTapped(each)),
      ];
      set({ list: { ...list, points }, selectedMapPointId: map_point_id });
    },
  };
}
