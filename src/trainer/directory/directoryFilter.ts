/**
 * Describes how the list of trainers is narrowed and ordered, and turns that into the query for
 * the service.
 */
export interface DirectoryFilter {
  /** As typed. */
  q: string;
  sort: 'rating' | 'reviews';
  minRating: 0 | 4;
  withReviews: boolean;
}

export const MOST_SEARCH_CHARS = 60;

export const defaultDirectoryFilter: DirectoryFilter = {
  q: '',
  sort: 'rating',
  minRating: 0,
  withReviews: false,
};

/**
 * The search is trimmed here and not in the filter, so ' run ' is asked for as 'run' while the
 * field keeps what was typed.
 */
export const directoryQuery = ({ q, sort, minRating, withReviews }: DirectoryFilter, offset = 0) =>
  `?offset=${offset}&q=${encodeURIComponent(q.trim())}&sort=${sort}&min_rating=${minRating}&with_reviews=${withReviews}`;

/** Whether it can leave trainers out. The order can't. */
export const narrows = ({ q, minRating, withReviews }: DirectoryFilter) =>
  !!q.trim() || minRating > 0 || withReviews;
