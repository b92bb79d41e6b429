/*
 * Reads a ward's photo reports and uploads photos to the member's own. Both go through
 * photoRequest, which sets the long timeout and the texts for refusals. Answers are read field by
 * field into plain records, so the screens don't depend on the raw shape.
 */
import { pathSegment } from '@/lib/api/pathSegment';
import type { Answer } from '@/lib/api/readAnswer';
import { requestJson } from '@/lib/api/requestJson';
import { MINUTE_MS } from '@/lib/clock';
import { readRecords, readText } from '@/lib/read';
import { withQuery } from '../clients/coachingSend';

export interface PhotoReport {
  report_id: string;
  created_at: string;
  photo_ids: string[];
  /** The ward may add a photo to it. */
  can_append: boolean;
}

export interface PhotoReportPage {
  /** Newest first. */
  items: PhotoReport[];
  can_create: boolean;
  /** Older ones follow. */
  has_more: boolean;
}

export interface PhotoReportUpload {
  /**
   * Stays the same when a photo is sent again, because the waiting upload is reused whole; that
   * lets a repeat be told from a second photo.
   */
  request_id: string;
  /** One that the service doesn't know begins a new report. */
  report_id: string;
  image_base64: string;
}

const REPORTS = 'workspace/photo-reports';

export const photoPath = (photoId: string) => `${REPORTS}/image/${pathSegment(photoId)}`;

/** Photos take longer than the area's other requests may. */
export const photoRequest = (owner: string, path: string, body?: PhotoReportUpload) =>
  requestJson(`/coaching/${path}`, { userId: owner, body, timeoutMs: MINUTE_MS, refusal: refusalText });

/**
 * The order matters: the limit's code is looked at before the status 422, so a full report isn't
 * explained as a wrong file type. Whatever matches nothing counts as unconfirmed and asks for a
 * repeat.
 */
function refusalText({ status, code }: Answer): string {
  if (status === 403) {
    return 'Нет доступа к фотоотчётам. Проверьте связь с тренером и разрешение «Фотоотчёты».';
  }
  if (code === 'coaching_photo_limit') return 'Лимит: 12 фото в отчёте и 20 фото в сутки.';
  if (status === 422 || code === 'coaching_photo_invalid') return 'Выберите JPG, PNG или WEBP до 3 МБ.';
  return 'Не удалось подтвердить отправку. Повторите её.';
}

export async function listPhotoReports(
  owner: string,
  ward: string,
  offset: number,
): Promise<PhotoReportPage> {
  const page = await photoRequest(owner, withQuery(REPORTS, { ward_id: ward, offset }));
  // Permissions hold only when they are exactly true, so a missing field hides the action instead
  // of offering it.
  return {
    items: readRecords(page.items).map((report) => ({
      report_id: readText(report.report_id),
      created_at: readText(report.created_at),
      photo_ids: readRecords(report.photos).map(({ photo_id }) => readText(photo_id)),
      can_append: report.can_append === true,
    })),
    can_create: page.can_create === true,
    has_more: page.has_more === true,
  };
}

/** It goes to the signed-in member's own reports. */
export const uploadPhoto = (owner: string, upload: PhotoReportUpload) => photoRequest(owner, REPORTS, upload);
