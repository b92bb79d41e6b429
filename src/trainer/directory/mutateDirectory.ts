import { createCommandSlot } from '@/coaching/commands/createCommandSlot';
import { forgetForm } from '@/coaching/commands/keptForms';
import { createStore } from '@/lib/createStore';
import { errorFields, log } from '@/lib/log';
import { readRecord, readTextFields } from '@/lib/read';
import { directoryDrafts } from './directoryDraftStore';
import { directoryForm, successForm } from './directoryForm';
import { DirectoryError, directoryRequest, FINAL_STATUSES } from './directoryRequest';

export type DirectoryPath = '/profile' | '/success' | '/inquiries' | '/inquiries/action';

/** The other fields are those of its path. */
export type DirectoryChange = { request_id: string; base_revision: number } & Record<string, unknown>;

export interface DirectoryCommand {
  path: DirectoryPath;
  body: DirectoryChange;
}

export interface DirectoryReceipt {
  revision: number;
  /** An earlier sending had arrived. */
  replayed: boolean;
}

/** A change that the service has. */
export interface ConfirmedChange extends DirectoryReceipt {
  command: DirectoryCommand;
}

/** Keeps one change of the owner's part in the directory until the service has it or refuses it for good. */
const directorySlot = createCommandSlot<DirectoryCommand, DirectoryReceipt>({
  key: 'coaching.directory.pending.v1:',
  isBusyByOwner: true,
  isSound({ path, body }) {
    const { request_id: id } = readRecord(body);
    return typeof path === 'string' && path.startsWith('/') && typeof id === 'string' && id !== '';
  },
  standsFor: (waiting, given) => waiting.body.request_id === given.body.request_id,
  finalStatuses: FINAL_STATUSES,
  async send({ path, body }, owner) {
    const { revision, replayed } = await directoryRequest(owner, path, body);
    if (!Number.isSafeInteger(revision) || Number(revision) < 1 || typeof replayed !== 'boolean') {
      throw new DirectoryError('Не удалось подтвердить результат. Проверьте предыдущий запрос.');
    }
    await forgetTyped({ path, body }, owner);
    return { revision: Number(revision), replayed };
  },
  texts: {
    busy: 'Запрос уже выполняется.',
    wrongOwner: 'Аккаунт изменился. Откройте раздел заново.',
    accountChanged: 'Аккаунт изменился. Откройте раздел заново.',
    unreadable: 'Проверьте сохранённую заявку.',
    conflict: 'Сначала нажмите «Проверить предыдущий запрос».',
  },
});

/** Whichever screen has sent the change: what was typed for it would come back as something new. */
async function forgetTyped({ path, body }: DirectoryCommand, owner: string) {
  const { base_revision: revision } = body;
  const { trainer_id, publication_id, inquiry_id } = readTextFields(
    body,
    'trainer_id',
    'publication_id',
    'inquiry_id',
  );
  if (path === '/success') return forgetForm(successForm(owner, publication_id, revision));
  if (path === '/inquiries') return forgetForm(directoryForm(owner, path, trainer_id, revision));
  if (path === '/inquiries/action') return forgetForm(directoryForm(owner, path, inquiry_id, revision));
  await directoryDrafts.clear(owner).catch((error: unknown) => {
    log.warn("A trainer card's draft stays on the phone", errorFields(error));
  });
}

function nothingWaits(): never {
  throw new Error('Нет неподтверждённых запросов.');
}

export const pendingDirectory = (owner: string) => directorySlot.pending(owner);

const attempts = createStore(0);
/** Tells when an attempt to send a change is over, which may have left it waiting. */
export const subscribeToAttempts = attempts.subscribe;

/** Sends a change once, however often it is tried. Without one, sends what waits. */
export async function mutateDirectory(
  owner: string,
  path?: DirectoryPath,
  body?: DirectoryChange,
): Promise<ConfirmedChange> {
  const given = path && body ? { path, body } : async () => nothingWaits();
  try {
    const { command, reply } = await directorySlot.deliver(owner, given);
    return { ...reply, command };
  } finally {
    attempts.set(attempts.get() + 1);
  }
}
