import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { readRecord } from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { appState } from '@/platform/appState';
import { crypto } from '@/platform/crypto';
import { photos } from '@/platform/photos';
import { listPhotoReports, type PhotoReportPage, type PhotoReportUpload, uploadPhoto } from './photoRequest';

interface PhotoReportsState {
  isOpen: boolean;
  /** Whoever looks at them, for the photos. */
  owner: string;
  /** Null while it is read, or couldn't be. */
  page: PhotoReportPage | null;
  /** Reports that are newer than the page. */
  offset: number;
  message: string;
  isSaving: boolean;
  /** A photo without an answer. Until it has one, no other can be chosen. */
  pending: PhotoReportUpload | null;
}

const PAGE = 20;
const MOST_BASE64_CHARS = 4_000_000;
const FINAL_STATUSES: unknown[] = [400, 401, 403, 409, 422];

/** The photo reports of a ward, as one screen shows them. */
export function createPhotoReports(ward: string, isOpen: boolean) {
  const store = createStore<PhotoReportsState>({
    isOpen,
    owner: '',
    page: null,
    offset: 0,
    message: '',
    isSaving: false,
    pending: null,
  });
  const loads = createNewestRun();

  /** The message stays over the page, such as how an upload has ended. */
  async function load(message = '') {
    const { isCurrent } = loads.begin();
    store.patch({ message });
    try {
      const owner = store.get().owner || (await ownIdentity());
      const page = await listPhotoReports(owner, ward, store.get().offset);
      if (isCurrent()) store.patch({ owner, page });
    } catch (error) {
      // A photo that has arrived must not seem lost because the list is.
      if (isCurrent()) store.patch({ page: null, message: message || failureText(error, LIST_FAILED) });
    }
  }

  function setOpen(open: boolean) {
    store.patch({ isOpen: open });
    if (open) void load();
    else loads.cancel();
  }

  function showFrom(offset: number) {
    store.patch({ offset: Math.max(0, offset), page: null });
    void load();
  }

  /** Null when the member then knows why, or has thought better of it. */
  async function pick(reportId: string): Promise<PhotoReportUpload | null> {
    if (!(await photos.requestPermission())) throw new Error('Разрешите доступ к фотографиям.');
    const photo = await photos.pick({ quality: 0.65, withBase64: true }).finally(() => {
      // The gallery is an app of its own, and leaving ours has closed the list.
      if (!store.get().isOpen) setOpen(true);
    });
    if (!photo) return null;
    const { base64 } = photo;
    if (!base64 || base64.length > MOST_BASE64_CHARS) throw new Error('Выберите фотографию до 3 МБ.');
    return { request_id: crypto.randomUuid(), report_id: reportId, image_base64: base64 };
  }

  /** Sends the photo that waits, else one that the member picks for that report. */
  async function upload(reportId: string = crypto.randomUuid()) {
    if (store.get().isSaving) return;
    const isSameMember = watchMember();
    store.patch({ isSaving: true, message: '' });
    try {
      const photo = store.get().pending ?? (await pick(reportId));
      if (!photo || !isSameMember()) return;
      store.patch({ pending: photo });
      await uploadPhoto(store.get().owner, photo);
      if (!isSameMember()) return;
      store.patch({ pending: null });
      await load('Фото отправлено. Отчёт можно дополнить позже.');
    } catch (error) {
      if (FINAL_STATUSES.includes(readRecord(error).status)) store.patch({ pending: null });
      store.patch({ message: failureText(error, 'Не удалось отправить фото.') });
    } finally {
      store.patch({ isSaving: false });
    }
  }

  /** For as long as the screen exists. */
  function open(): () => void {
    if (store.get().isOpen) void load();
    const stopWatching = appState.subscribe((isActive) => {
      if (isActive) return;
      loads.cancel();
      store.patch({ isOpen: false, page: null });
    });
    return () => {
      loads.cancel();
      stopWatching();
    };
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    open,
    toggle: () => setOpen(!store.get().isOpen),
    reload: () => void load(),
    showNewer: () => showFrom(store.get().offset - PAGE),
    showOlder: () => showFrom(store.get().offset + PAGE),
    upload,
  };
}

const LIST_FAILED = 'Фотоотчёты пока недоступны. Обновите их ещё раз.';
