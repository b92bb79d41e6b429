import { createSignal } from './signal';

type AppEvent = 'velmo.auth.session.invalidated' | 'velmo.accountDeletion.recoveryRetry';

const bus = createSignal<{ event: AppEvent; detail: unknown }>();

/** The app-wide event bus. It is plain JavaScript, so one variant serves everywhere. */
export const appEvents = {
  emit: (event: AppEvent, detail?: unknown) => bus.emit({ event, detail }),
  listen: (event: AppEvent, listener: (detail?: unknown) => void) =>
    bus.listen((news) => {
      if (news.event === event) listener(news.detail);
    }),
};
