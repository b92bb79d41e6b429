export interface Links {
  /** Hands the link to the app that deals with it (in a browser, to a new tab); rejects when there is none. */
  open(url: string): Promise<void>;
  canOpen(url: string): Promise<boolean>;
  /** Shows a web page over the app and gives the browser's word for what happened, such as "opened". */
  openInApp(url: string): Promise<string>;
  /** The link that started the app. */
  getInitial(): Promise<string | null>;
  /** Told of every link that reaches the running app. */
  listen(listener: (url: string) => void): () => void;
}
