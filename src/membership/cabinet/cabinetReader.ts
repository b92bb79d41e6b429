/*
 * Fills one window with either a membership document or the text of an application. A document is
 * shown at once, from the bundle or else from the built-in copies. A filed application is fetched
 * by its id; without an id, or when the fetch fails, a locally built draft is shown instead.
 */
import { createStore } from '@/lib/createStore';
import { charter } from '@/lib/membership/documents/charter';
import { edo } from '@/lib/membership/documents/edo';
import { regulations } from '@/lib/membership/documents/regulations';
import { createNewestRun } from '@/lib/newestRun';
import { alerts } from '@/platform/alerts';
import { alertNoSuchDocument } from '../applying';
import type { LegalBundle } from '../createLegalBundle';
import { fetchApplicationText } from '../fetchApplicationText';
import { applicationIdOf, type CabinetData } from './cabinetData';

/** For when the service's own can't be had. */
const BUILT_IN: Record<string, typeof charter> = {
  membership_charter: charter,
  membership_regulations: regulations,
  membership_edo: edo,
};

const PREVIEW_TITLE = 'Заявление о приёме в пайщики';

/** The cabinet's window for a document or the application. Its content is null while that is loading. */
export function createCabinetReader(data: CabinetData, bundle: LegalBundle, buildDraft: () => string) {
  const store = createStore({ open: false, title: '', content: null as string | null });
  const previews = createNewestRun();

  function openMembershipDocument(code: string) {
    // The built-in copy serves only when the bundle has no such document. One that is found there
    // with empty content is kept, and gets the placeholder text below.
    const document = bundle.find(code) ?? BUILT_IN[code];
    if (!document) return alertNoSuchDocument();
    store.set({
      open: true,
      title: document.title,
      content: document.content || 'Текст документа пока недоступен.',
    });
  }

  async function openApplicationPreview() {
    const id = applicationIdOf(data.get());
    store.set({ open: true, title: PREVIEW_TITLE, content: id ? null : buildDraft() });
    if (!id) return;

    const { signal, isCurrent } = previews.begin();
    // A failure becomes null, which keeps it apart from a fetched text that is empty: the first
    // gives the draft and an alert, the second only a notice in the window.
    const filed = await fetchApplicationText(id, { userId: data.get().userId, signal }).catch(() => null);
    // A run that is no longer the current one changes nothing and raises no alert.
    if (!isCurrent()) return;
    store.patch({ content: filed ? filed.text || 'Текст заявления пуст.' : buildDraft() });
    if (!filed)
      alerts.show(
        'Показан черновик',
        'Серверный текст заявления пока не загрузился. Открыт локальный предварительный вариант.',
      );
  }

  function close() {
    // Without this a late answer could still raise the alert about the draft over a closed window.
    previews.cancel();
    store.patch({ open: false });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    openMembershipDocument,
    openApplicationPreview,
    close,
  };
}
