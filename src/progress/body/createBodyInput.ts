import { refusalText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { hasMeaningfulProfileData, profileOwner, type ProfileV2 } from '@/lib/profile/profileRecord';
import {
  getCachedProfile,
  getFullProfile,
  getPlanBaselineMeasurementStatus,
  updateBodyMeasurements,
} from '@/lib/profile/profileStore';
import { invalidateProgressSnapshot } from '@/lib/progress/progressSnapshotStore';
import type { JsonRecord } from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { createWatchedStore } from '@/lib/watchedStore';
import { alerts } from '@/platform/alerts';
import { analysisResultText } from '../photos/analysisResult';
import { photoAnalysisUpload, sendPhotoAnalysis, type BodyPhotos } from '../photos/photoAnalysis';
import { pickBodyPhoto } from '../photos/pickBodyPhoto';
import {
  type BodyInputFacts,
  deriveBodyInput,
  type Girth,
  GIRTH_KEYS,
  measurementOnly,
} from './bodyInputState';

const NOT_MEASURED = 'Заполни все замеры: грудь, талия, бёдра, шея и бицепс.';

export type BodyInput = ReturnType<typeof createBodyInput>;

/** The form of one visit to the screen. `openPlan` follows the button under an analysis. */
export function createBodyInput(openPlan: () => void) {
  const initial: BodyInputFacts = {
    isLoading: true,
    baseline: getPlanBaselineMeasurementStatus(null),
    typed: {},
    photos: {},
    isSaving: false,
    isSending: false,
  };
  const { get, set, subscribe } = createWatchedStore(initial, deriveBodyInput);
  const isSameMember = watchMember();
  let userId = '';

  const show = (profile: ProfileV2) =>
    set({ isLoading: false, baseline: getPlanBaselineMeasurementStatus(profile) });

  /** Shows the profile that the phone holds until the service's is here. What was typed meanwhile stays. */
  async function load() {
    try {
      userId = await ownIdentity();
      const kept = await getCachedProfile();
      if (isSameMember() && hasMeaningfulProfileData(kept)) show(kept);
      const profile = await getFullProfile();
      if (isSameMember()) show(profile);
    } catch (error) {
      log.warn('The measurements were not loaded', errorFields(error));
    } finally {
      set({ isLoading: false });
    }
  }

  function edit(key: Girth, text: string) {
    set({ typed: { ...get().typed, [key]: measurementOnly(text) } });
  }

  async function pickImage(side: keyof BodyPhotos) {
    if (get().regime !== 'open') return;
    const uri = await pickBodyPhoto({ noAccess: ['Ошибка', 'Разреши доступ к галерее.'] });
    if (uri && isSameMember()) set({ photos: { ...get().photos, [side]: uri } });
  }

  async function saveMeasurements() {
    const { regime, typed, numbers, isMeasured, isSaving } = get();
    if (isSaving) return;
    if (regime === 'baselineFixed') {
      return alerts.show(
        'Стартовые замеры зафиксированы',
        'Новые замеры вносятся через недельное обновление во вкладке «Прогресс».',
      );
    }
    if (!isMeasured) return alerts.show('Ошибка', NOT_MEASURED);

    set({ isSaving: true });
    try {
      // The others may have been measured anew on another phone.
      const own = GIRTH_KEYS.filter((key) => key in typed).map((key) => [key, numbers[key]]);
      const saved = await updateBodyMeasurements(Object.fromEntries(own));
      void invalidateProgressSnapshot(userId, 'body_measured');
      if (!isSameMember()) return;
      show(saved);
      alerts.show(
        'Готово',
        regime === 'open'
          ? 'Замеры сохранены в профиле. Недельное обновление попадёт в историю прогресса после фото и подтверждения на вкладке «Прогресс».'
          : 'Стартовые замеры добавлены. Следующие замеры вносятся через недельное обновление во вкладке «Прогресс».',
      );
    } catch (error) {
      log.warn('saveMeasurements failed', errorFields(error));
      if (isSameMember()) alerts.show('Ошибка', 'Не удалось сохранить замеры.');
    } finally {
      set({ isSaving: false });
    }
  }

  async function uploadForAnalysis() {
    if (get().isSending) return;
    if (get().regime !== 'open') {
      return alerts.show(
        'Стартовые данные зафиксированы',
        'Фото и новые замеры текущего цикла добавляются во вкладке «Прогресс».',
      );
    }
    set({ isSending: true });
    try {
      const reply = await analyse();
      void invalidateProgressSnapshot(userId, 'body_measured');
      if (!isSameMember()) return;
      alerts.show('Результат анализа', analysisResultText(reply), [{ text: 'Приступим', onPress: openPlan }]);
    } catch (error) {
      log.warn('uploadForAnalysis failed', errorFields(error));
      if (isSameMember()) alerts.show('Ошибка', refusalText(error, 'Не удалось отправить данные.'));
    } finally {
      set({ isSending: false });
    }
  }

  /** Asks for one missing thing at a time; the errors are for the member. */
  async function analyse(): Promise<JsonRecord> {
    const profile = await getFullProfile();
    const { photos, numbers, isMeasured } = get();
    const { gender, age, height, weight } = profile.basic;
    const userId = profileOwner(profile);
    if (!hasMeaningfulProfileData(profile)) throw new Error('Сначала сохрани анкету профиля.');
    const { front, side } = photos;
    if (!front || !side) throw new Error('Загрузи фото спереди и сбоку.');
    if (!userId) throw new Error('Не найден user_id профиля.');
    if (!gender || !age || !height || !weight) {
      throw new Error('Профиль не заполнен: пол, возраст, рост и вес обязательны.');
    }
    if (!isMeasured) throw new Error(NOT_MEASURED);
    const body = {
      weight_kg: weight,
      chest_cm: numbers.chest,
      waist_cm: numbers.waist,
      hip_cm: numbers.hips,
      neck_cm: numbers.neck,
      biceps_cm: numbers.biceps,
    };
    return sendPhotoAnalysis(photoAnalysisUpload(userId, profile, body), { front, side }, { userId });
  }

  return { get, subscribe, load, edit, pickImage, saveMeasurements, uploadForAnalysis };
}
