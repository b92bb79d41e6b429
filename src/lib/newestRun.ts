import { watchMember } from './session/memberTurn';

export interface Run {
  /** For the run's requests: aborted when a newer run begins, and by `cancel`. */
  signal: AbortSignal;
  /** Ask after every wait. False once the signal is aborted, or the member has changed. */
  isCurrent(): boolean;
}

/** Of work that may overlap (loads, searches), only the newest run counts. */
export function createNewestRun() {
  let newest: AbortController | undefined;
  const cancel = () => newest?.abort();

  function begin(): Run {
    cancel();
    const { signal } = (newest = new AbortController());
    const isSameMember = watchMember();
    return { signal, isCurrent: () => !signal.aborted && isSameMember() };
  }

  return { begin, cancel };
}
