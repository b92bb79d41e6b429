/**
 * A diary command is stored before it is sent, and stays until the service has taken it or refused it for good.
 * The phone holds one such command; while it does, nothing but that command is sent.
 */
import { parseJson, readRecord, readText } from '@/lib/read';
import type { KeyValueStore } from '@/platform/keyValueStore.types';
import { type DiaryReply, isRevision, type PersonalDiaryCommand } from './personalDiaryClient';

const KEY = 'nutrition.personal.pending.v1';
const MAX_CHARS = 32_000;
const FINAL_STATUSES: unknown[] = [400, 403, 404, 409, 422];
/** The service is still working on a first copy of the command. */
const STILL_OPEN_CODE = 'personal_diary_recovery_conflict';

export const RELOAD_FIRST_TEXT = 'Обновите питание перед сохранением.';

/** Until that day has been opened, no other can be read or changed. */
export class OtherDayWaits extends Error {
  constructor(readonly day: string) {
    super(`Сначала проверьте сохранение питания за ${day}.`);
  }
}

interface PendingPersonalDiaryCommand {
  owner: string;
  command: PersonalDiaryCommand;
}

function isPending(value: unknown): value is PendingPersonalDiaryCommand {
  const { owner, command } = readRecord(value);
  const { request_id, day, base_revision } = readRecord(command);
  return !!owner && !!request_id && /^\d{4}-\d{2}-\d{2}$/.test(readText(day)) && isRevision(base_revision);
}

/** The same for two presses that want the same thing, as long as commands keep their order of fields. */
const wishOf = ({ request_id: _id, base_revision: _base, ...wish }: PersonalDiaryCommand) =>
  JSON.stringify(wish);

export function personalDiaryDelivery(
  store: Pick<KeyValueStore, 'get' | 'set' | 'remove'>,
  send: (command: PersonalDiaryCommand) => Promise<DiaryReply>,
  identity: () => Promise<string>,
) {
  let isBusy = false;
  /** Keeps a command whose removal failed from being sent again. */
  let settledId = '';
  let lastRemoval = Promise.resolve();

  function remove() {
    lastRemoval = store.remove(KEY).catch(() => {});
  }

  function settle({ request_id }: PersonalDiaryCommand) {
    settledId = request_id;
    remove();
  }

  async function assertOwner(owner: string) {
    if ((await identity()) !== owner) throw new Error('Аккаунт изменился. Откройте питание заново.');
  }

  async function readStored(owner: string, day: string): Promise<PersonalDiaryCommand | null> {
    await assertOwner(owner);
    await lastRemoval;
    const text = await store.get(KEY);
    if (!text) return null;

    const stored = text.length <= MAX_CHARS && parseJson(text);
    if (!isPending(stored)) {
      // It can never be sent, and would lock the diary for good.
      remove();
      throw new Error('Не удалось прочитать незавершённое сохранение.');
    }
    const { command } = stored;
    if (command.request_id === settledId) return null;
    if (stored.owner !== owner) {
      throw new Error('Есть незавершённое сохранение другого аккаунта. Вернитесь в него для проверки.');
    }
    if (command.day !== day) throw new OtherDayWaits(command.day);
    return command;
  }

  async function write(pending: PendingPersonalDiaryCommand) {
    const text = JSON.stringify(pending);
    if (text.length > MAX_CHARS) throw new Error('Запись слишком велика.');
    if (pending.command.request_id === settledId) settledId = '';
    if (!isPending(pending)) throw new Error(RELOAD_FIRST_TEXT);
    await store.set(KEY, text);
  }

  async function sendAndSettle(owner: string, command: PersonalDiaryCommand, isStored: boolean) {
    if (command.user_id !== owner) throw new Error('Команда принадлежит другому аккаунту.');
    if (!isStored) await write({ owner, command });
    await assertOwner(owner);

    const reply = await send(command).catch((error: unknown) => {
      const { status, code } = readRecord(error);
      if (FINAL_STATUSES.includes(status) && code !== STILL_OPEN_CODE) settle(command);
      throw error;
    });
    const { user_id, ymd } = reply.day_log;
    if (
      reply.request_id !== command.request_id ||
      user_id !== owner ||
      ymd !== command.day ||
      !isRevision(reply.revision)
    ) {
      throw new Error('Ответ не соответствует сохранению. Обновите экран для проверки.');
    }
    settle(command);
    await assertOwner(owner);
    return reply;
  }

  async function alone<Result>(run: () => Promise<Result>): Promise<Result> {
    if (isBusy) throw new Error('Сохранение уже выполняется.');
    isBusy = true;
    return run().finally(() => (isBusy = false));
  }

  return {
    /** Sends the command, or the stored one that it repeats. */
    deliver: (owner: string, command: PersonalDiaryCommand) =>
      alone(async () => {
        const stored = await readStored(owner, command.day);
        if (stored && wishOf(stored) !== wishOf(command)) {
          throw new Error('Сначала обновите экран для проверки предыдущего сохранения.');
        }
        return sendAndSettle(owner, stored ?? command, stored !== null);
      }),

    /** Sends the stored command again, unchanged, and returns it. Null when there is none. */
    resume: (owner: string, day: string) =>
      alone(async () => {
        const stored = await readStored(owner, day);
        if (stored) await sendAndSettle(owner, stored, true);
        return stored;
      }),
  };
}
