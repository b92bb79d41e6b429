/** Answers true when it has dealt with the press; otherwise the listener before it is asked. */
export type BackListener = () => boolean;

/** The phone's back button; in a browser, Escape. The newest listener is asked first. */
export interface BackButton {
  listen(listener: BackListener): () => void;
}
