import { failureText } from '@/lib/failureText';
import { alerts } from '@/platform/alerts';
import { photos } from '@/platform/photos';

interface PhotoQuestion {
  /** The title and text for a member who keeps the gallery closed to us. Without them access is not asked for. */
  noAccess?: readonly [title: string, text: string];
  /** From 0 to 1. */
  quality?: number;
  crop?: boolean;
  /** Refuses a file that is larger, where its size is known. */
  limit?: { bytes: number; text: string };
  /** For a form that has a line of its own for messages. */
  tell?: (title: string, text: string) => void;
}

/**
 * The address of a photo from the gallery, for showing and sending it. Null when there is none; the member then knows
 * why. Our app is in the background meanwhile, so what was typed must not live in anything that reloads on return.
 */
export async function pickBodyPhoto({
  noAccess,
  quality = 0.9,
  crop,
  limit,
  tell = alerts.show,
}: PhotoQuestion): Promise<string | null> {
  try {
    if (noAccess && !(await photos.requestPermission())) {
      tell(...noAccess);
      return null;
    }
    const photo = await photos.pick({ quality, crop });
    if (limit && photo?.sizeBytes && photo.sizeBytes > limit.bytes) {
      tell('Ошибка', limit.text);
      return null;
    }
    return photo?.uri || null;
  } catch (error) {
    tell('Ошибка', failureText(error, 'Не удалось выбрать фото.'));
    return null;
  }
}
