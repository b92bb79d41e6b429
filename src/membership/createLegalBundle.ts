import { createStore } from '@/lib/createStore';
import { fetchMembershipLegalBundle, type MembershipLegalBundle } from '@/lib/membership/membershipClient';
import { createNewestRun } from '@/lib/newestRun';

export type BundleState =
  { kind: 'loading' } | { kind: 'failed' } | ({ kind: 'ready' } & MembershipLegalBundle);

export type LegalBundle = ReturnType<typeof createLegalBundle>;

/** Unlike a resource it keeps no older value: terms that may have been replaced must not be accepted. */
export function createLegalBundle() {
  const store = createStore<BundleState>({ kind: 'loading' });
  const loads = createNewestRun();

  async function load() {
    const { signal } = loads.begin();
    store.set({ kind: 'loading' });
    const outcome = await fetchMembershipLegalBundle(signal).then(
      (bundle): BundleState => ({ kind: 'ready', ...bundle }),
      (): BundleState => ({ kind: 'failed' }),
    );
    // The documents are the same for everybody, so a change of member doesn't matter.
    if (!signal.aborted) store.set(outcome);
  }

  function loaded() {
    const state = store.get();
    return state.kind === 'ready' ? state : undefined;
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    load,
    sha256: () => loaded()?.bundle_sha256,
    find: (code: string) => loaded()?.documents.find((each) => each.document_code === code),
  };
}
