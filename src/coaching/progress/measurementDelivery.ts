/*
 * Sets up the slot through which measurements are sent, with its storage key, its texts and the
 * answers that count as final. After any other failure the same command can be sent again. The
 * sender is a parameter, and the coaching client is bound to it at the end.
 */
import type { MeasurementCommand } from '../clients/createWorkoutClient';
import type { CoachingSaveReceipt } from '../clients/records/receipts';
import { createCommandSlot } from '../commands/createCommandSlot';
import { coachingWorkouts } from '../transport/coachingClients';
import { isRecord, readText } from '@/lib/read';

/** Keeps one measurement of each member until the service has taken or refused it. */
export const measurementDelivery = (post: (command: MeasurementCommand) => Promise<CoachingSaveReceipt>) =>
  createCommandSlot<MeasurementCommand, CoachingSaveReceipt>({
    key: 'coaching.measurement.pending.',
    // Checks the shape of a command before it is relied on, not whether its figures make sense.
    isSound: ({ request_id, measurement_day, values }) =>
      typeof request_id === 'string' && readText(measurement_day) !== '' && isRecord(values),
    finalStatuses: [400, 401, 403, 409, 422],
    send: post,
    texts: {
      busy: 'Замер уже сохраняется.',
      unreadable: 'Некорректный черновик замера.',
      saved: 'Замер сохранён.',
    },
  });

export const deliverMeasurement = measurementDelivery(coachingWorkouts.measurement);
