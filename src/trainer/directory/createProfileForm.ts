/*
 * Holds what a trainer types into their card and sends it to the service as one change. open()
 * lays a stored draft over the profile's values, change() updates the state and the stored draft,
 * and send() does nothing until open() has finished. While a sent card has no answer, isChecking
 * turns send() from making a new change into repeating the one that waits.
 */
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { crypto } from '@/platform/crypto';
import { type DirectoryProfileDraft, directoryDrafts } from './directoryDraftStore';
import type { DirectoryMine } from './directoryRecords';
import { mutateDirectory, pendingDirectory } from './mutateDirectory';

interface ProfileFormState {
  card: DirectoryProfileDraft;
  /** The draft has been looked for. */
  isReady: boolean;
  /** The card has been sent and not answered: it can only be sent again as it is. */
  isChecking: boolean;
  isSending: boolean;
  message: string;
}

/** A trainer's card in the making. Every change is on the phone at once. */
export function createProfileForm(owner: string, { profile }: DirectoryMine) {
  const store = createStore<ProfileFormState>({
    card: {
      name: profile?.display_name ?? '',
      bio: profile?.bio ?? '',
      avatar: profile?.avatar_id ?? null,
    },
    isReady: false,
    isChecking: false,
    isSending: false,
    message: '',
  });

  const isCardWaiting = async () => (await pendingDirectory(owner))?.path === '/profile';

  async function open() {
    try {
      const [draft, isChecking] = await Promise.all([directoryDrafts.read(owner), isCardWaiting()]);
      // Without a draft the card keeps the profile's values, since spreading null adds no key to
      // the patch.
      store.patch({ isChecking, ...(draft && { card: draft }) });
    } catch {
      store.patch({ message: 'Не удалось восстановить черновик.' });
    }
    // Set after a failed read too: send() returns null until then.
    store.patch({ isReady: true });
  }

  function change(changes: Partial<DirectoryProfileDraft>) {
    const card = { ...store.get().card, ...changes };
    store.patch({ card });
    directoryDrafts.save(owner, card).catch(() => {
      store.patch({ message: 'Не удалось сохранить черновик на устройстве.' });
    });
  }

  /** Null unless the service has confirmed it. `published` false takes the card down. */
  async function send(published: boolean, { profile: current, terms_version }: DirectoryMine) {
    const { isReady, isSending, isChecking, card } = store.get();
    if (!isReady || isSending) return null;
    store.patch({ isSending: true, message: '' });
    try {
      // The repeat passes nothing but the owner, so `published` and the card on screen don't count
      // in it. A member without a card yet sends base_revision 0.
      return await (isChecking
        ? mutateDirectory(owner)
        : mutateDirectory(owner, '/profile', {
            request_id: crypto.randomUuid(),
            base_revision: current?.revision ?? 0,
            display_name: card.name.trim(),
            bio: card.bio.trim(),
            avatar_id: card.avatar,
            published,
            terms_version,
          }));
    } catch (error) {
      // The slot is read again to learn whether the card still waits after this error. If that
      // read fails as well, it counts as not waiting.
      store.patch({
        isChecking: await isCardWaiting().catch(() => false),
        message: failureText(error, 'Не удалось сохранить. Черновик остался на устройстве.'),
      });
      return null;
    } finally {
      store.patch({ isSending: false });
    }
  }

  return { get: store.get, subscribe: store.subscribe, open: () => void open(), change, send };
}
