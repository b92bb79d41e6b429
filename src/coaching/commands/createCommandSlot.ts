import { isWebPage } from '@/lib/api/readAnswer';
import { type JsonRecord, parseJson, readRecord, readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { ownIdentity } from '@/lib/session/authSession';
import { onClear } from '@/lib/session/memberData';
import { watchMember } from '@/lib/session/memberTurn';
import { WrongMemberError } from '@/lib/session/wrongMemberError';
import { secureKey } from '@/lib/storageKey';
import { keyValueStore } from '@/platform/keyValueStore';
import { secureStore } from '@/platform/secureStore';

/** What the member reads about a slot. */
const TEXTS = {
  busy: 'Запрос уже отправляется.',
  /** Somebody else is signed in before anything was stored. */
  wrongOwner: 'Аккаунт изменился.',
  /** The same afterwards: the command waits for its owner. */
  accountChanged: 'Аккаунт изменился.',
  unreadable: 'Не удалось прочитать незавершённый запрос.',
  /** The same on a screen that opens. */
  unread: 'Не удалось прочитать незавершённый запрос. Откройте экран заново.',
  /** A new command meets a waiting one that doesn't stand for it. */
  conflict: 'Есть незавершённый запрос. Сначала проверьте его отправку.',
  tooLarge: 'Запрос слишком велик.',
  saved: 'Сохранено.',
  /** After a failure without words for the member. */
  unconfirmed: 'Результат не подтверждён. Повторите проверку.',
  /** What waited has gone out in place of what the member has just entered. */
  earlierSent: 'Отправлено предыдущее изменение. Новое ещё не отправлено: сохраните ещё раз.',
  /** In place of a refusal's own words, by its status. */
  refusals: {} as Partial<Record<number, string>>,
};

type SlotTexts = typeof TEXTS;

interface SlotRules<Command extends object, Reply, Scope extends string[]> {
  /** What stands before the owner in the key. It needs its place in `memberStores`. */
  key: string;
  /** For what nobody may read on a locked phone. */
  isSecret?: boolean;
  /** Stored as a record of `owner` and `command`. */
  isWrapped?: boolean;
  /** Of the stored text. */
  maxChars?: number;
  /** Whether a stored command can be sent again. Unless given, it needs a `request_id`. */
  isSound?: (command: JsonRecord, owner: string, ...scope: Scope) => boolean;
  /** Whether the waiting command goes in place of the new one, which is refused otherwise. It does unless given. */
  standsFor?: (waiting: Command, given: Command) => boolean;
  /** With these the service refuses for good. After any other failure the command waits to be sent again. */
  finalStatuses: readonly number[];
  /** After these the screen's own data is no longer true: nothing more can be sent until it is opened again. */
  outdatedBy?: readonly number[];
  /** One at a time for each owner, rather than for the phone. */
  isBusyByOwner?: boolean;
  /** Fails without a status when the reply confirms nothing. */
  send: (command: Command, owner: string, ...scope: Scope) => Promise<Reply>;
  texts?: Partial<SlotTexts>;
}

interface Delivery<Command, Reply> {
  /** The one that was sent. */
  command: Command;
  reply: Reply;
  /** An earlier command that was waiting has gone in place of the given one, which is neither sent nor stored. */
  isEarlier: boolean;
}

/** Keeps one command of each owner, and of each scope such as a ward and a day. */
export interface CommandSlot<Command extends object, Reply = unknown, Scope extends string[] = []> {
  texts: SlotTexts;
  outdatedBy: readonly unknown[];
  /** The waiting command. For a screen that opens: an unreadable one fails once, and is gone the next time. */
  pending: (owner: string, ...scope: Scope) => Promise<Command | null>;
  /** A function is called only if nothing waits. */
  deliver: (
    owner: string,
    given: Command | (() => Promise<Command>),
    ...scope: Scope
  ) => Promise<Delivery<Command, Reply>>;
}

export const isSameCommand = (one: object, other: object) => JSON.stringify(one) === JSON.stringify(other);

/**
 * For changes that the service must apply exactly once. A command is stored before it is sent, and stays until the
 * service has taken it or refused it for good. Nothing is sent in the background: the member sends it again.
 */
export function createCommandSlot<Command extends object, Reply, Scope extends string[] = []>(
  rules: SlotRules<Command, Reply, Scope>,
): CommandSlot<Command, Reply, Scope> {
  const { isSecret, isWrapped, maxChars = Infinity, finalStatuses } = rules;
  const { standsFor = () => true, isSound = ({ request_id }) => typeof request_id === 'string' } = rules;
  const texts = { ...TEXTS, ...rules.texts };
  const store = isSecret ? secureStore : keyValueStore;
  /** The secure store doesn't keep the order of calls by itself. */
  const storage = createSerialQueue();
  const busy = new Set<string>();
  const reportedUnreadable = new Set<string>();
  onClear(isSecret ? 'secureCoachingQueues' : 'coachingCommands', storage.settled);

  const keyOf = (owner: string, scope: Scope) =>
    isSecret ? secureKey(rules.key, owner) : rules.key + [owner, ...scope].join('.');

  function decode(text: string, owner: string, scope: Scope): Command | null {
    const stored = readRecord(text.length <= maxChars && parseJson(text));
    const command = readRecord(isWrapped ? stored.owner === owner && stored.command : stored);
    return isSound(command, owner, ...scope) ? (command as Command) : null;
  }

  async function read(owner: string, scope: Scope): Promise<Command | null> {
    const key = keyOf(owner, scope);
    const text = await storage.run(() => store.get(key));
    if (!text) return null;
    const command = decode(text, owner, scope);
    if (!command) throw new UnreadableCommandError(texts.unreadable);
    return command;
  }

  /** Should it fail, the command goes out once more, which the service can tell. */
  const clear = (key: string) => void storage.run(() => store.remove(key)).catch(() => {});

  async function pending(owner: string, ...scope: Scope): Promise<Command | null> {
    const key = keyOf(owner, scope);
    const wasReported = reportedUnreadable.has(key);
    if (!owner || (await ownIdentity()) !== owner) throw new Error(texts.wrongOwner);
    try {
      return await read(owner, scope);
    } catch (error) {
      if (!(error instanceof UnreadableCommandError)) throw error;
      if (!wasReported) {
        reportedUnreadable.add(key);
        throw error;
      }
      // It can never be sent, and would close the slot for good.
      await storage.run(() => store.remove(key));
      reportedUnreadable.delete(key);
      return null;
    }
  }

  async function sendStored(
    owner: string,
    given: Command | (() => Promise<Command>),
    scope: Scope,
  ): Promise<Delivery<Command, Reply>> {
    // Tells of a sign-in the moment it begins, so no wait below lets one member's command go out as another's.
    const isSameMember = watchMember();
    if (!owner || (await ownIdentity()) !== owner || !isSameMember()) throw new Error(texts.wrongOwner);

    const key = keyOf(owner, scope);
    const waiting = await read(owner, scope);
    const isRefused = waiting && typeof given === 'object' && !standsFor(waiting, given);
    if (isRefused) throw new Error(texts.conflict);

    const command = waiting ?? (typeof given === 'function' ? await given() : given);
    const text = JSON.stringify(isWrapped ? { owner, command } : command);
    if (text.length > maxChars) throw new Error(texts.tooLarge);
    const stored = decode(text, owner, scope);
    if (!stored) throw new Error(texts.unreadable);
    if (!waiting) {
      await storage.run(() => {
        if (!isSameMember()) throw new Error(texts.wrongOwner);
        return store.set(key, text);
      });
    }
    if (!isSameMember()) throw new Error(texts.accountChanged);

    try {
      const reply = await rules.send(stored, owner, ...scope);
      clear(key);
      const isEarlier = waiting !== null && (typeof given === 'function' || !isSameCommand(waiting, given));
      return { command: stored, reply, isEarlier };
    } catch (error) {
      if (isFinal(error, finalStatuses)) clear(key);
      throw error;
    }
  }

  return {
    texts,
    outdatedBy: rules.outdatedBy ?? [],
    pending,
    async deliver(owner, given, ...scope) {
      const turn = rules.isBusyByOwner ? owner : '';
      if (busy.has(turn)) throw new Error(texts.busy);
      busy.add(turn);
      return sendStored(owner, given, scope).finally(() => busy.delete(turn));
    },
  };
}

class UnreadableCommandError extends Error {}

/**
 * Whatever the error's status, nobody has refused a command that was held back because its member has left, or that a
 * gateway has answered with a page of its own.
 */
function isFinal(error: unknown, statuses: readonly unknown[]): boolean {
  const { status, payload } = readRecord(error);
  if (error instanceof WrongMemberError || isWebPage(readText(readRecord(payload)._raw))) return false;
  return statuses.includes(status);
}
