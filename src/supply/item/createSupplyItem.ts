import type { Address } from '@/lib/addressValues';
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { refreshMembershipStatus } from '@/lib/membership/heldMembership';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { profileOwner } from '@/lib/profile/profileRecord';
import { getCachedProfile, getFullProfile } from '@/lib/profile/profileStore';
import { type SessionCheck, validateStoredAuthSession } from '@/lib/session/authSessionService';
import { memberTurn, watchMember } from '@/lib/session/memberTurn';
import { appState } from '@/platform/appState';
import { prefetchSupplyThumbnails } from '../images/supplyImages';
import type { SupplyAuthState } from './enrollmentGates';
import { createEnrollmentSubmission, type SubmissionWays } from './enrollmentSubmission';
import { fetchPickupPoints, fetchSupplyItem } from './itemClient';
import { choiceIn, selectionFor, type SupplyItemState, tariffRequestsIn } from './itemView';
import { withReturnedPoints, withSavedPoints } from './pickupPoints';
import { createPickupTariffs, NO_TARIFFS } from './pickupTariffs';
import { type Carrier, readReturnParams, type SupplyItemReturnParams } from './returnParams';

export type SupplyItemStore = ReturnType<typeof createSupplyItem>;

const INITIAL: SupplyItemState = {
  params: readReturnParams({}),
  content: { kind: 'loading' },
  profile: null,
  authState: 'checking',
  membership: 'checking',
  selectedFlavorId: '',
  selectedTierId: '',
  selectedPaymentId: '',
  programRulesAccepted: false,
  points: [],
  chosenPointIds: { fivepost: '', ozon: '' },
  carrier: 'fivepost',
  tariffs: NO_TARIFFS,
  submitting: false,
  showGateErrors: false,
};

const AUTH_STATES: Record<SessionCheck['status'], SupplyAuthState> = {
  valid: 'authenticated',
  unavailable: 'unavailable',
  no_session: 'required',
  invalidated: 'required',
};

/** One item of a programme and what the member has chosen of it. Nothing of it is stored on the device. */
export function createSupplyItem(ways: SubmissionWays) {
  const store = createStore(INITIAL);
  const loads = createNewestRun();
  const tariffs = createPickupTariffs((answered) => store.patch({ tariffs: answered }));
  const submission = createEnrollmentSubmission({ get: store.get, patch: store.patch, checkSignIn }, ways);
  /** The address whose choices have been taken over. */
  let takenAddress = '';

  /** The price changes in the same step as the choice, so that no old one is ever beside a new choice. */
  function change(changes: Partial<SupplyItemState>) {
    const next = { ...store.get(), ...changes };
    store.set({
      ...next,
      tariffs: tariffs.refreshPickupTariffs(choiceIn(next).tier, tariffRequestsIn(next)),
    });
  }

  /** Null when somebody else has the phone by now: the answer says nothing of them, and their own load has begun. */
  async function checkSignIn(): Promise<SessionCheck | null> {
    const isSameMember = watchMember();
    const check = await validateStoredAuthSession({ force: true });
    // A dead session is ended by the check itself.
    if (!isSameMember() && check.status !== 'invalidated') return null;
    store.patch({ authState: AUTH_STATES[check.status] });
    return check;
  }

  async function loadMembership(userId: string, run: Run) {
    const { value, answered } = await refreshMembershipStatus(userId);
    if (!run.isCurrent()) return;
    const isMember = value?.user.membership_status.toLowerCase() === 'member';
    store.patch({ membership: isMember ? 'member' : value || answered ? 'guest' : 'unknown' });
  }

  async function loadSavedDeliveryProfiles(userId: string, run: Run) {
    // A failure changes nothing: a point that was chosen in the cellar is still chosen.
    const saved = await fetchPickupPoints(userId).catch(() => null);
    if (saved && run.isCurrent()) change(withSavedPoints(store.get(), saved, store.get().params));
  }

  async function loadDetail(run: Run, check: SessionCheck) {
    const profile = await (check.status === 'valid' ? getFullProfile() : getCachedProfile());
    if (!run.isCurrent()) return;
    const userId = profileOwner(profile);
    store.patch({ profile });
    void loadMembership(userId, run);
    if (check.status === 'valid' && check.user_id === userId) void loadSavedDeliveryProfiles(userId, run);
    else if (check.status === 'valid') store.patch({ authState: 'required' });

    const { id: programId, itemId } = store.get().params;
    const detail = await fetchSupplyItem({ programId, itemId }, profile, run.signal);
    if (!run.isCurrent()) return;
    const loaded: SupplyItemState = { ...store.get(), content: { kind: 'ready', detail } };
    change({ content: loaded.content, ...selectionFor(loaded, loaded) });
    void prefetchSupplyThumbnails(choiceIn(store.get()).flavors.map((flavor) => flavor.preview_image));
  }

  /** Never fails. An item on the screen outlives a load that does. */
  async function loadItem() {
    const fail = (text: string) => change({ content: { kind: 'failed', text } });
    const { id, itemId } = store.get().params;
    if (!id || !itemId) return fail('Не переданы id программы или варианта');
    if (store.get().content.kind === 'failed') change({ content: { kind: 'loading' } });

    // It may find the session dead and end it, and what begins before that would count as another member's.
    const check = await checkSignIn();
    if (!check) return;
    const run = loads.begin();
    try {
      await loadDetail(run, check);
    } catch (error) {
      const isShown = store.get().content.kind === 'ready';
      if (run.isCurrent() && !isShown) fail(refusalText(error, 'Не удалось загрузить вариант'));
    }
  }

  /** Each address gives its choices once. Later loads would else undo what the member has changed since. */
  function applyReturnedSelection(params: SupplyItemReturnParams) {
    const shown = store.get();
    const isSameItem = params.id === shown.params.id && params.itemId === shown.params.itemId;
    const state = { ...(isSameItem ? shown : INITIAL), params };
    change({
      ...state,
      ...selectionFor(state, {
        selectedFlavorId: params.selectedFlavorId || state.selectedFlavorId,
        selectedTierId: params.selectedTierId || state.selectedTierId,
        selectedPaymentId: params.selectedPaymentId || state.selectedPaymentId,
      }),
      programRulesAccepted: params.rulesAccepted ? params.rulesAccepted === '1' : state.programRulesAccepted,
      ...withReturnedPoints(state, params),
    });
  }

  /** Whenever the screen comes into view, and when its address changes while it is. */
  function open(address: Address): Promise<void> {
    const params = readReturnParams(address);
    // All of it: a point that is picked again, over another carrier's, differs only in the moment.
    const text = JSON.stringify(address);
    if (text !== takenAddress) {
      takenAddress = text;
      // What is still on its way may be another item.
      loads.cancel();
      applyReturnedSelection(params);
    }
    submission.onReturn();
    return loadItem();
  }

  /**
   * Whoever comes next sees nothing of the last member's, also not the points in the address, and accepts the rules
   * anew. A guest only signs in.
   */
  function onMemberTurn() {
    const { params, selectedFlavorId, selectedTierId, selectedPaymentId, ...state } = store.get();
    const { id, itemId, flavorMode } = params;
    const { programRulesAccepted, points, chosenPointIds, carrier } = state;
    change({
      ...INITIAL,
      ...{ selectedFlavorId, selectedTierId, selectedPaymentId },
      ...(state.authState === 'required'
        ? { params, programRulesAccepted, points, chosenPointIds, carrier }
        : { params: readReturnParams({ id, itemId, flavorMode }) }),
    });
    void loadItem();
  }

  function subscribe(listener: () => void): () => void {
    const stops = [
      store.subscribe(listener),
      memberTurn.subscribe(onMemberTurn),
      // A price may be days old by then. Beneath the checkout it can wait until the item is opened.
      appState.subscribe((active) => void (active && !store.get().submitting && loadItem())),
    ];
    return () => stops.forEach((stop) => stop());
  }

  const select = (selectedFlavorId: string, selectedTierId: string) =>
    change(selectionFor(store.get(), { selectedFlavorId, selectedTierId, selectedPaymentId: '' }));

  return {
    get: store.get,
    subscribe,
    open,
    reload: loadItem,
    /** For when the screen goes for good. */
    close() {
      loads.cancel();
      tariffs.cancel();
    },

    /** Another flavour begins with its first tier, sold out or not. */
    selectFlavor: (flavorId: string) => select(flavorId, ''),
    /** Also for the same tier, the payment is the first one again. */
    selectParticipationTier: (tierId: string) => select(store.get().selectedFlavorId, tierId),
    selectPayment: (selectedPaymentId: string) => change({ selectedPaymentId }),
    selectCarrier(carrier: Carrier) {
      const { option, point } = choiceIn(store.get()).carriers[carrier];
      if (option && point) change({ carrier });
    },
    toggleRules: () => change({ programRulesAccepted: !store.get().programRulesAccepted }),
    submit: submission.submit,
    openMembershipEntry: ways.openMembershipEntry,
  };
}
