/** What the picker knows, and what follows from it. */
import { normalizeOzonCityQuery } from './normalizeOzonCityQuery';
import type { OzonCitySuggestionList } from './ozonCitySuggestion';
import type { AreaSearch } from './ozonViewportSearch';
import type { OzonPickupPoint } from './ozonPickupPoint';
import type { Place } from './place';
import { isExactOzonCityName, resolveOzonCityCandidate } from './resolveOzonCityCandidate';

export interface PointList {
  points: OzonPickupPoint[];
  /** Of the directory; null for the points round a place, which come all at once. */
  page: { offset: number; hasMore: boolean } | null;
  /** The street or address they were searched by, else empty. */
  street: string;
}

export const NO_POINTS: PointList = { points: [], page: null, street: '' };

export interface OzonPickerFacts {
  mode: 'city' | 'nearby';
  /** As typed. */
  cityText: string;
  cityError: string;
  /** The member wants the typed town, and the towns of that name aren't known yet. */
  isCitySubmitted: boolean;
  /** Raised to ask for them again. */
  cityLookups: number;
  suggestions: OzonCitySuggestionList | null;
  /** Without a place, the directory is searched by the name alone. */
  city: { name: string; place: Place | null } | null;
  streetDraft: string;
  streetNotice: string;
  list: PointList;
  /** The town's own, for when its street is wiped from the field. */
  cityList: PointList;
  selectedMapPointId: string;
  /** What the map shows, until it has been searched. */
  area: AreaSearch | null;
  loading: boolean;
  /** False before the first list, and once another town is being typed. */
  loaded: boolean;
  errorText: string;
  /** Tells that the list shown is a stored one. */
  cacheNotice: string;
  /** Where the map opens. */
  initialCenter: Place | null;
  /** Raised whenever the map is to show all the points. */
  fitRevision: number;
}

export const INITIAL_FACTS: OzonPickerFacts = {
  mode: 'city',
  cityText: '',
  cityError: '',
  isCitySubmitted: false,
  cityLookups: 0,
  suggestions: null,
  city: null,
  streetDraft: '',
  streetNotice: '',
  list: NO_POINTS,
  cityList: NO_POINTS,
  selectedMapPointId: '',
  area: null,
  loading: false,
  loaded: false,
  errorText: '',
  cacheNotice: '',
  initialCenter: null,
  fitRevision: 0,
};

export type OzonPickerState = ReturnType<typeof deriveOzonPicker>;

export function deriveOzonPicker(facts: OzonPickerFacts) {
  const { mode, cityText, city, suggestions, streetDraft, streetNotice, list, loading } = facts;
  const cityQuery = city ? '' : normalizeOzonCityQuery(cityText);
  const citySuggestions = suggestions?.query === cityQuery ? suggestions.items : [];
  const resolution = resolveOzonCityCandidate(citySuggestions, cityQuery, suggestions?.query ?? '');
  const { candidate } = resolution;
  const street = streetDraft.trim();
  const isStreetOpen = mode === 'city' && !!city && !loading && !streetNotice;
  return {
    ...facts,
    /** The town to look for; empty once one is chosen. */
    cityQuery,
    citySuggestions,
    cityResolution: resolution,
    /** The only town that is called just what was typed. */
    exactCity: candidate && isExactOzonCityName(candidate, cityQuery) ? candidate : null,
    /** The street still to be searched, empty when there is none. */
    wantedStreet: isStreetOpen && street !== list.street ? street : '',
    selectedPoint: list.points.find((point) => point.map_point_id === facts.selectedMapPointId) ?? null,
  };
}
