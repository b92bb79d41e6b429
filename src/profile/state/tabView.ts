import type { CheckedField } from '../form/findFault';

export type AskedField = CheckedField | 'email' | 'code';

/** What the tab's operations ask of its screen. */
export interface TabView {
  /** Opens the panel that holds the field. */
  reveal(field: AskedField): void;
  /** Puts the cursor into it, once the alert over it has gone. */
  focus(field: AskedField): void;
  showSaved(): void;
  showSignedIn(isNewAccount: boolean): void;
}
