/*
 * Opens a parcel's tracking page or copies its number; failures of either are caught here, so
 * callers need not await the promise.
 */
import { alerts } from '@/platform/alerts';
import { clipboard } from '@/platform/clipboard';
import { links } from '@/platform/links';
import { getTrackingUrl, type ShipmentRecord } from './shipment';

export async function openTracking(shipment: ShipmentRecord) {
  const url = getTrackingUrl(shipment);
  if (!url) {
    alerts.show('Нет ссылки', 'Для этого отправления ссылка отслеживания пока недоступна.');
    return;
  }
  try {
    await links.open(url);
  } catch {
    alerts.show('Не удалось открыть', 'Ссылка отслеживания недоступна на этом устройстве.');
  }
}

export async function copyTrackingNumber(trackingNumber: string) {
  try {
    await clipboard.write(trackingNumber);
  } catch {
    // A failed write ends quietly, so the alert below appears just when the number has been
    // copied.
    return;
  }
  alerts.show('Скопировано', 'Трек-номер скопирован.');
}
