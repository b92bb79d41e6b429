export type AppEvent = 'velmo.auth.session.invalidated' | 'velmo.accountDeletion.recoveryRetry';

type Listener = (detail?: unknown) => void;

const subscriptions = new Set<{ event: AppEvent; listener: Listener }>();

/** The app-wide event bus. It is plain JavaScript, so one variant serves everywhere. */
export const appEvents = {
  emit(event: AppEvent, detail?: unknown) {
    for (const subscription of [...subscriptions]) {
      if (subscription.event === event) subscription.listener(detail);
    }
  },
  listen(event: AppEvent, listener: Listener): () => void {
    const subscription = { event, listener };
    subscriptions.add(subscription);
    return () => void subscriptions.delete(subscription);
  },
};
