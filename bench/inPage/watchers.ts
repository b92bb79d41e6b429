/** Sent to the page as text and run before the app, so each function stands on its own. */

declare global {
  /** Resolves with the time at which the first frame that passes the test has been drawn. */
  function whenDrawn(test: (visibleText: string) => boolean): Promise<number>;
  /** Resolves when the app has nothing left to do: no request, script, short timer or change of the screen. */
  function whenAtRest(): Promise<void>;
}

export function installWhenDrawn() {
  globalThis.whenDrawn = (test) =>
    new Promise((resolve) => {
      let frame = 0;
      // Looking at every frame would make the slowed thread draw frames that the app never asked for.
      const changes = new MutationObserver(() => (frame ||= requestAnimationFrame(look)));
      changes.observe(document, { subtree: true, childList: true, characterData: true, attributes: true });

      function look() {
        frame = 0;
        if (!test(document.body?.innerText ?? '')) return;
        changes.disconnect();
        // The first task after this frame. A timer would queue behind the app's next work and further frames.
        resolve(scheduler.postTask(() => performance.now(), { priority: 'user-blocking' }));
      }
    });
}

export function installWhenAtRest() {
  /** Longer ones are deadlines and pauses between retries, which a member does not wait for either. */
  const SHORT_TIMER_MS = 1500;
  const QUIET_MS = 120;
  /** For a screen that never stands still. */
  const LONGEST_WAIT_MS = 6000;

  const { setTimeout: startTimer, clearTimeout: stopTimer, fetch: request } = window;
  const timersDueAt = new Map<unknown, number>();
  let openRequests = 0;

  Object.assign(window, {
    setTimeout(action: TimerHandler, delayMs = 0, ...rest: unknown[]) {
      const timer = startTimer(action, delayMs, ...rest);
      if (delayMs <= SHORT_TIMER_MS) timersDueAt.set(timer, performance.now() + delayMs);
      return timer;
    },
    clearTimeout(timer: number) {
      timersDueAt.delete(timer);
      stopTimer(timer);
    },
    fetch(...call: Parameters<typeof fetch>) {
      openRequests += 1;
      return request(...call).finally(() => (openRequests -= 1));
    },
  });

  globalThis.whenAtRest = async () => {
    const startedAt = performance.now();
    let busyAt = startedAt;
    const changes = new MutationObserver(() => (busyAt = performance.now()));
    changes.observe(document, { subtree: true, childList: true, characterData: true, attributes: true });

    while (performance.now() - busyAt < QUIET_MS && performance.now() - startedAt < LONGEST_WAIT_MS) {
      await new Promise((resolve) => startTimer(resolve, 20));
      await new Promise((resolve) => requestIdleCallback(resolve, { timeout: LONGEST_WAIT_MS }));
      // A script that is loaded later stands in the head until it has run.
      const isWaiting = openRequests > 0 || document.querySelector('head script[src]');
      busyAt = Math.max(busyAt, isWaiting ? performance.now() : 0, ...timersDueAt.values());
    }
    changes.disconnect();
  };
}
