import type { LocalDay } from '@/lib/localDay';
import { clamp, roundTo } from '@/lib/numbers';
import { memberPart, type Member } from '../member';
import type { Body } from './bodyTrend';
import { keepPicture } from './bodyPhotos';
import { silhouette } from './silhouette';
import { reportsInOrder } from './weeklyReports';

interface Person {
  isMale: boolean;
  heightCm: number;
}

/** One photo analysis. */
export interface PhotoRun extends Person {
  id: string;
  day: LocalDay;
  body: Body;
  front: string;
  side: string;
}

/** Oldest first; the seeded ones belong to weekly reports. */
export const photoRunsOf = memberPart('photoRuns', (member): PhotoRun[] => {
  const { height, gender } = member.profile?.basic ?? {};
  if (!height) return [];
  return reportsInOrder(member).flatMap(({ photoRun, body }) => {
    if (!photoRun) return [];
    const [front, side] = (['front', 'side'] as const).map((view) =>
      keepPicture(member, { type: 'image/png', bytes: silhouette(view) }),
    );
    return {
      ...photoRun,
      isMale: gender === 'М',
      heightCm: height,
      body,
      front: front ?? '',
      side: side ?? '',
    };
  });
});

/** Estimated from height and girths, as tape-measure tables do; the pictures themselves are not looked at. */
export function bodyFatPercent({ isMale, heightCm, body }: Pick<PhotoRun, 'isMale' | 'heightCm' | 'body'>) {
  const { waist_cm: waist, hip_cm: hip, neck_cm: neck } = body;
  const girth = Math.log10(Math.max(1, isMale ? waist - neck : waist + hip - neck));
  const height = Math.log10(heightCm);
  const density = isMale
    ? 1.0324 - 0.19077 * girth + 0.15456 * height
    : 1.29579 - 0.35004 * girth + 0.221 * height;
  return roundTo(clamp(495 / density - 450, 3, 60), 1);
}

export function buildOf({ heightCm, body }: Pick<PhotoRun, 'heightCm' | 'body'>) {
  return {
    BMI: roundTo(body.weight_kg / (heightCm / 100) ** 2, 1),
    waist_to_height: roundTo(body.waist_cm / heightCm, 2),
  };
}

/** So light with such a waist: one of the figures must be wrong. */
export function isImplausible(run: Pick<PhotoRun, 'heightCm' | 'body'>): boolean {
  const build = buildOf(run);
  return build.BMI < 18.5 && build.waist_to_height >= 0.5;
}

export function photoRunPayload(run: PhotoRun) {
  const flags = isImplausible(run) ? ['implausible_weight_body_ratio'] : [];
  return {
    run_id: run.id,
    day: run.day,
    ...run.body,
    front_photo: run.front,
    side_photo: run.side,
    analysis: { bodyfat_final: bodyFatPercent(run), quality_guard: { flags } },
    info: { tabular_features: { features_used: buildOf(run) } },
  };
}

export const newestRun = (member: Member) => photoRunsOf(member).at(-1);
