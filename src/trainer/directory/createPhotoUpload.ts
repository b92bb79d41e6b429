import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { readText } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { crypto } from '@/platform/crypto';
import { photos } from '@/platform/photos';
import { DirectoryError, directoryRequest } from './directoryRequest';

const MOST_BASE64_CHARS = 4_000_000;

interface PhotoUploadState {
  isRunning: boolean;
  /** A chosen photo has no answer yet: it is sent again before another can be chosen. */
  isHeld: boolean;
  message: string;
}

/** Has the member choose a photo, and brings it to the service once. */
export function createPhotoUpload(owner: string) {
  const store = createStore<PhotoUploadState>({ isRunning: false, isHeld: false, message: '' });
  let held: { request_id: string; image_base64: string } | null = null;

  async function pick() {
    if (!(await photos.requestPermission())) throw new Error('Разрешите доступ к фотографиям.');
    const photo = await photos.pick({ quality: 0.65, crop: true, withBase64: true });
    if (!photo) return null;
    const { base64 } = photo;
    if (!base64 || base64.length > MOST_BASE64_CHARS) throw new Error('Выберите фотографию до 3 МБ.');
    return { request_id: crypto.randomUuid(), image_base64: base64 };
  }

  /** Gives the photo's id; null when there is none, and the member knows why. */
  async function upload(): Promise<string | null> {
    if (store.get().isRunning) return null;
    const isSameMember = watchMember();
    store.patch({ isRunning: true, message: '' });
    try {
      held ??= await pick();
      if (!held || !isSameMember()) return null;
      const id = readText((await directoryRequest(owner, '/media', held)).media_id);
      if (!id) throw new Error('Загрузка фото не подтверждена. Повторите запрос.');
      held = null;
      return id;
    } catch (error) {
      if (error instanceof DirectoryError && error.definitive) held = null;
      store.patch({ message: failureText(error, 'Фото не загружено.') });
      return null;
    } finally {
      store.patch({ isRunning: false, isHeld: held !== null });
    }
  }

  return { get: store.get, subscribe: store.subscribe, upload };
}
