/** The evening has colours of its own, a little warmer than the app's. */
export const eveningColors = {
  bg: '#090c0d',
  surface: '#191d20',
  line: '#363d3e',
  text: '#f2efe4',
  muted: '#aeb5b1',
  /** The accent. On it stands `ink`. */
  gold: '#eddaa9',
  ink: '#22251f',
  hunger: '#c59873',
  /** A mark of a track that is not filled. */
  unfilled: '#303638',
} as const;
