/*
 * Gives differently built ways of sending a change the one shape of `Sender`, so that a caller can
 * open, submit and look at each of them alike. `loadSenders` imports the app's modules when it is
 * called and returns functions by name; each takes a slot, an owner and a scope and makes a new
 * sender. A caller opens the sender, keeps the function it gets back for closing, and submits.
 * Results that are a word, a flag or a command are all turned into a change for success and null
 * for the rest.
 */
import type { Change, Slot } from './slots';

/** What a screen has in hand to send one slot's changes. */
export interface Sender {
  /** Undefined until it is known. */
  waiting: () => Change | null | undefined;
  get: () => { busy: boolean; message: string };
  open: () => () => void;
  /** Gives what is reported as saved. */
  submit: (given: Change) => Promise<Change | null>;
}

type OpenSender = (slot: Slot, owner: string, scope: string[]) => Sender;

/** Each kind of screen, from the modules of the app's present life. */
export async function loadSenders() {
  const [{ requestJson }, queued, forms, edits, roles, schedules, directory] = await Promise.all([
    import('@/lib/api/requestJson'),
    import('@/coaching/commands/queuedCommand'),
    import('@/coaching/progress/createFormDelivery'),
    import('@/coaching/kit/createDayEdit'),
    import('@/trainer/role/createRoleChange'),
    import('@/trainer/calendar/createTrainerSchedule'),
    import('@/trainer/directory/mutateDirectory'),
  ]);

  return {
    plain(slot, owner, scope) {
      const command = queued.createQueuedCommand(slot, owner, ...scope);
      // The spread brings the other members; `waiting` comes after it, so this reading of the
      // slot, under owner and scope, wins.
      return { ...command, waiting: () => slot.waiting(owner, ...scope) };
    },

    form(slot, owner) {
      const form = forms.createFormDelivery(slot, owner, { owner, object: 'form' });
      return {
        waiting: () => slot.waiting(owner),
        get: () => ({ busy: form.get().isBusy, message: form.get().message }),
        open() {
          form.recall();
          return form.close;
        },
        // `send` takes a function that makes the change, and this one gives back `given`. Any
        // result but the exact word 'saved' becomes null.
        submit: async (given) => ((await form.send(async () => given)) === 'saved' ? given : null),
      };
    },

    edit(slot, owner, scope) {
      const { card, busy, save } = edits.createDayEdit({
        owner,
        slot,
        scope,
        read: () => requestJson('/coaching/day'),
        wordFailure: () => 'Недоступно.',
      });
      return {
        waiting: () => slot.waiting(owner, ...scope),
        get: () => ({ busy: busy.get(), message: card.news.get().message }),
        open: card.open,
        submit: async (given) => ((await save(given)) ? given : null),
      };
    },

    role(slot, owner) {
      const change = roles.createRoleChange(owner, { onSaved() {}, onRefresh() {} });
      return {
        waiting: () => slot.waiting(owner),
        get: () => ({ busy: change.get().isBusy, message: change.get().message }),
        open: change.open,
        submit: async (given) => ((await change.confirm(() => given as never)) ? given : null),
      };
    },

    schedule(slot, owner) {
      const schedule = schedules.createTrainerSchedule(owner);
      return {
        waiting: () => slot.waiting(owner),
        get: () => ({ busy: schedule.get().saving, message: schedule.get().error }),
        open() {
          const close = schedule.open();
          // Chosen on each opening, before a submit can follow. It is the same day that the
          // schedule's `fields` in slots.ts put into a change.
          schedule.showDay('2026-03-11' as never);
          return close;
        },
        submit: async (given) => ((await schedule.save(given as never)) ? given : null),
      };
    },

    directory(_slot, owner) {
      const { directorySlot, mutateDirectory } = directory;
      const state = { busy: false, message: '' };
      const waiting = () => directorySlot.waiting(owner);
      return {
        // A falsy result passes through as it is, so undefined (not yet known) stays apart from
        // null; a command is unwrapped to its body.
        waiting: () => waiting() && (waiting()?.body as unknown as Change),
        get: () => state,
        open() {
          // Starts the read without waiting for it. The empty catch keeps a failing disk from
          // ending as an unhandled rejection.
          directorySlot.pending(owner).catch(() => {});
          return () => {};
        },
        async submit(given) {
          state.busy = true;
          try {
            // With a command waiting, `mutateDirectory` gets no path and no body, so `given` stays
            // unsent and the change returned is the body of the command that went.
            const isNew = !waiting();
            const body = { ...given, base_revision: 1 };
            const { command } = await (isNew
              ? mutateDirectory(owner, '/inquiries/action', body)
              : mutateDirectory(owner));
            return command.body as unknown as Change;
          } catch (error) {
            state.message = String(error);
            return null;
          } finally {
            state.busy = false;
          }
        },
      };
    },
  } satisfies Record<string, OpenSender>;
}

export type SenderName = keyof Awaited<ReturnType<typeof loadSenders>>;
