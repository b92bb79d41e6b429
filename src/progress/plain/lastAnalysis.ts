/*
 * Fetches the last analysis and turns the loosely typed record into plain texts ready to show.
 */
import { pathSegment } from '@/lib/api/pathSegment';
import { requestJson } from '@/lib/api/requestJson';
import { isRecord, readText } from '@/lib/read';
import type { Asker } from '@/lib/resource';
import { analysedUserId } from './analysedUserId';

const MEASUREMENTS = [
  ['Рост', 'height', 'см'],
  ['Вес', 'weight', 'кг'],
  ['Обхват груди', 'chest_circumference', 'см'],
  ['Талия', 'waist_circumference', 'см'],
  ['Бёдра', 'hip_circumference', 'см'],
  ['Шея', 'neck_circumference', 'см'],
  ['Бицепс', 'biceps_circumference', 'см'],
] as const;

/** Null when the service's record says nothing of the analysis. */
export async function getLastAnalysis({ userId, signal }: Asker) {
  // Throws before any request when nobody is signed in. The path uses this id, while the request
  // itself is made for the asker.
  const analysedId = analysedUserId(userId);
  const { info, front_photo, side_photo } = await requestJson(`/user/${pathSegment(analysedId)}/last`, {
    userId,
    signal,
    refusal: ({ status }) => `Ошибка ${status}`,
  });
  // Without an `info` record the result is null. With one, missing fields do not fail: an absent
  // weight becomes "Вес: — кг", and an absent photo an empty text for the page to filter out.
  if (!isRecord(info)) return null;
  return {
    userId: analysedId,
    date: readText(info.date),
    measurements: MEASUREMENTS.map(
      ([label, field, unit]) => `${label}: ${readText(info[field]) || '—'} ${unit}`,
    ),
    recommendation: readText(info.recommendation),
    photos: [readText(front_photo), readText(side_photo)],
  };
}
