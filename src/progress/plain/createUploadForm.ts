/*
 * Keeps the typed texts, picked photos and latest outcome in one store, and sends them as a photo
 * analysis. Submitting checks the photos first, then the identity, and ends with either the
 * formatted answer or an error in `result`.
 */
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import { type BodyPhotos, sendPhotoAnalysis } from '../photos/photoAnalysis';
import { pickBodyPhoto } from '../photos/pickBodyPhoto';
import { analysedUserId } from './analysedUserId';

/** Shown and sent in this order. */
const UNTOUCHED = {
  gender: 'male',
  age: '',
  height: '',
  weight: '',
  waist_circumference: '',
  hip_circumference: '',
  chest_circumference: '',
  neck_circumference: '',
  biceps_circumference: '',
  activity_level: '3',
};

type UploadField = keyof typeof UNTOUCHED;

/**
 * Object keys keep their insertion order, so reordering the defaults reorders the inputs.
 */
export const UPLOAD_FIELDS = Object.keys(UNTOUCHED) as UploadField[];

/** Sends what is typed as it is typed, and shows what the service answers as it answers. */
export function createUploadForm() {
  const { get, patch, subscribe } = createStore({
    texts: UNTOUCHED,
    photos: {} as Partial<BodyPhotos>,
    result: '',
  });
  const isSameMember = watchMember();

  // Copies rather than changes the texts, since a new form starts with the shared `UNTOUCHED`
  // object itself.
  const edit = (field: UploadField, text: string) => patch({ texts: { ...get().texts, [field]: text } });

  // The photos are read after the wait, so one stored meanwhile for the other slot is kept. A
  // cancelled pick leaves the earlier photo in place.
  async function pickImage(slot: keyof BodyPhotos) {
    const uri = await pickBodyPhoto({ quality: 0.8, crop: true });
    if (uri) patch({ photos: { ...get().photos, [slot]: uri } });
  }

  async function handleSubmit() {
    const { texts, photos } = get();
    const { front, side } = photos;
    if (!front || !side) return alerts.show('Пожалуйста, выбери оба фото');
    patch({ result: 'Отправляем…' });
    try {
      // Fetching the identity takes time, and the phone may change hands meanwhile. The check
      // after it stops one member's photos from going out under another's name.
      const userId = await ownIdentity();
      if (!isSameMember()) return;
      // The two ids can differ: the form names the member under analysis, the request the one
      // signed in.
      const upload = { ...texts, user_id: analysedUserId(userId) };
      const reply = await sendPhotoAnalysis(upload, { front, side }, { userId });
      patch({ result: JSON.stringify(reply, null, 2) });
    } catch (error) {
      log.warn('The photos were not analysed', errorFields(error));
      patch({ result: `Ошибка: ${refusalText(error, 'Не удалось отправить данные.')}` });
    }
  }

  return { get, subscribe, edit, pickImage, handleSubmit };
}
