import { readAnnouncement, type Announcement } from '@/lib/announcements/announcement';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { BODY_MEASUREMENT_KEYS } from '@/lib/profile/profileRecord';
import { getFullProfile } from '@/lib/profile/profileStore';
import { readLenientNumber, readText } from '@/lib/read';
import { dismissedNoticeIds } from './dismissedNotices';

/** Made on the phone: the service does not know it and gets no receipt for it. */
export const isLocalNotice = (notice: Announcement | null) =>
  notice?.notification_id.startsWith('local.') ?? false;

/** The request to add body measurements, if the member's plan has started without all of them. */
export async function findMeasurementPrompt(userId: string): Promise<Announcement | null> {
  const id = `local.plan_measurements_prompt.v1:${userId}`;
  if ((await dismissedNoticeIds(userId)).includes(id)) return null;

  const { plan } = await hydratePlanStore({ userId });
  if (readText(plan?.plan_phase).toLowerCase() !== 'active' || (await hasAllMeasurements())) return null;

  return readAnnouncement({
    notification_id: id,
    title: 'Добавьте замеры тела',
    message: 'Замеры помогут AI адаптировать питание и тренировки под изменения вашего тела.',
    action_label: 'Добавить замеры',
    action_url: '/screens/BodyInputScreen',
  });
}

async function hasAllMeasurements(): Promise<boolean> {
  const profile = await getFullProfile().catch(() => null);
  return BODY_MEASUREMENT_KEYS.every((key) => (readLenientNumber(profile?.measurements[key]) ?? 0) > 0);
}
