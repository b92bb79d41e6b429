/*
 * Turns a version policy result into what the update card shows, with default words where the
 * policy has none.
 */
import { readText } from '@/lib/read';
import { getAppVersionPolicyMode, type VersionPolicyResult } from './versionPolicy';

const TEXTS = {
  force: { title: 'Требуется обновление', message: 'Нужна новая версия Velmo. Данные сохранятся.' },
  soft: { title: 'Обновление Velmo', message: 'Доступно обновление Velmo.' },
};

export interface UpdateOffer {
  /** An offer that was put off stays away for as long as this is the same. */
  id: string;
  mode: keyof typeof TEXTS;
  title: string;
  message: string;
  version: string;
  /**
   * Empty when the policy gives no address; the card then has no download button.
   */
  url: string;
  buttonLabel: string;
}

export function updateOfferOf(result: VersionPolicyResult | null): UpdateOffer | null {
  const mode = getAppVersionPolicyMode(result);
  if (!result?.ok || mode === 'none') return null;
  const { min_supported_version, latest_version, message, update_url, update_button_label } = result.policy;
  // The id joins the mode, both versions and the policy's own message, as in 'soft:1.0.0:1.2.0:'.
  // Address and button label stay out of it, so correcting them does not bring back a notice
  // already put off.
  return {
    id: [mode, min_supported_version, latest_version, message].map(readText).join(':'),
    mode,
    title: TEXTS[mode].title,
    message: readText(message) || TEXTS[mode].message,
    version: readText(latest_version),
    url: readText(update_url),
    buttonLabel: readText(update_button_label) || 'Скачать обновление',
  };
}
