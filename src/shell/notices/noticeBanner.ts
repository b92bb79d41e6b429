import { type Announcement, completes } from '@/lib/announcements/announcement';
import {
  type AnnouncementReceipt,
  flushReceipts,
  onReceipt,
  recordReceipt,
} from '@/lib/announcements/receipts';
import { createStore } from '@/lib/createStore';
import { subscribePlanStore } from '@/lib/planStore/planStore';
import { authHeadersOf, getAuthSession, observeAuthSession, signedInUserId } from '@/lib/session/authSession';
import { appState } from '@/platform/appState';
import { rememberDismissal } from './dismissedNotices';
import { findMeasurementPrompt, isLocalNotice } from './measurementPrompt';
import { findPendingNotice } from './pendingNotice';

const POLL_EVERY_MS = 90_000;

interface NoticeBannerState {
  /** Whose the two notices are; empty for a guest. */
  userId: string;
  notice: Announcement | null;
  /** The notice that is open in full. */
  opened: Announcement | null;
}

/** Keeps the one notice that the banner shows: the service's first pending one, else the phone's own prompt. */
export function createNoticeBanner() {
  const store = createStore<NoticeBannerState>({ userId: '', notice: null, opened: null });
  let generation = 0;
  let polling = false;
  let checking = false;

  /** Shows what is looked up from now on, unless the member has changed or put a notice away meanwhile. */
  function presenterFor(userId: string) {
    const mine = generation;
    return (notice: Announcement | null) => {
      if (mine === generation && userId === store.get().userId) store.patch({ notice });
    };
  }

  function follow(userId: string) {
    if (userId === store.get().userId) return;
    generation += 1;
    store.set({ userId, notice: null, opened: null });
  }

  async function poll() {
    if (polling) return;
    polling = true;
    const session = await getAuthSession();
    const userId = signedInUserId(session);
    const headers = authHeadersOf(session);
    const show = presenterFor(userId);
    try {
      void flushReceipts(userId);
      if (!userId || !headers.Authorization) return show(null);
      const notice = await findPendingNotice(userId, headers);
      // A prompt stays up while it is checked again, or it would blink at every poll.
      if (notice || !isLocalNotice(store.get().notice)) show(notice);
      if (!notice) show(await findMeasurementPrompt(userId));
    } catch {
      show(null);
    } finally {
      polling = false;
    }
  }

  async function checkMeasurements(userId: string) {
    if (checking || userId !== store.get().userId) return;
    checking = true;
    const show = presenterFor(userId);
    const prompt = await findMeasurementPrompt(userId).catch(() => null);
    checking = false;
    if (prompt && !store.get().notice) show(prompt);
  }

  function hide() {
    generation += 1;
    store.patch({ notice: null });
  }

  /** Also for the list of notices, where the member may read or confirm the one that the banner shows. */
  function hideSettled({ id, event }: AnnouncementReceipt) {
    const { notice } = store.get();
    if (notice?.notification_id === id && completes(notice, event)) hide();
  }

  /** The notice stays while its receipt cannot be queued. */
  async function dismiss() {
    const { userId, notice } = store.get();
    if (!notice) return;
    if (notice.confirmation_mode === 'none') await rememberDismissal(userId, notice.notification_id);
    try {
      await recordReceipt(userId, notice, 'dismissed');
    } catch {
      return;
    }
    if (store.get().notice?.notification_id === notice.notification_id) hide();
  }

  /** Gives the way to stop. */
  function start(): () => void {
    const timer = setInterval(() => void poll(), POLL_EVERY_MS);
    const stops = [
      () => clearInterval(timer),
      onReceipt(hideSettled),
      observeAuthSession((session) => follow(signedInUserId(session))),
      appState.subscribe((active) => void (active && poll())),
    ];

    void poll();
    void getAuthSession().then((session) => {
      const userId = signedInUserId(session);
      if (!userId || !stops.length) return;
      stops.push(subscribePlanStore({ userId }, () => void checkMeasurements(userId)));
      void checkMeasurements(userId);
    });

    return () => stops.splice(0).forEach((stop) => stop());
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    start,
    hide,
    dismiss,
    open: () => store.patch({ opened: store.get().notice }),
    close: () => store.patch({ opened: null }),
  };
}
