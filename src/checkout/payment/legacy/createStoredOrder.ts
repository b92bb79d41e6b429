/*
 * Loads one enrollment and pays it with a single call. `handlePay` asks for a payment link, opens
 * it and loads the enrollment again; a failure on the way becomes an alert. `paying` keeps a
 * second press out, while the current run decides whether a late answer may still act on the
 * screen.
 */
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { createResource } from '@/lib/resource';
import { ownIdentity } from '@/lib/session/authSession';
import { alerts } from '@/platform/alerts';
import { openPaymentUrl } from '../openPaymentUrl';
import { createStoredPayment, fetchEnrollment } from '../paymentClient';

/** An order that is paid as it stands, without a recipient or a code. */
export function createStoredOrder(enrollmentId: string) {
  const enrollment = createResource(async ({ userId, signal }) => {
    // Thrown within the loader, so an empty id is a failed load and creating the order still
    // succeeds.
    if (!enrollmentId) throw new Error('Не передан enrollmentId');
    return fetchEnrollment(userId, enrollmentId, signal, 'Некорректный ответ enrollment');
  });
  const paying = createStore(false);
  const runs = createNewestRun();

  async function handlePay() {
    if (paying.get()) return;
    const run = runs.begin();
    paying.set(true);
    try {
      const userId = await ownIdentity();
      const link = await createStoredPayment(userId, enrollmentId);
      // The link can arrive after `leave` has cancelled the run. It is then dropped unopened.
      if (run.isCurrent()) {
        await openPaymentUrl(link);
        await enrollment.load();
      }
    } catch (error) {
      const text = refusalText(error, 'Не удалось подготовить оплату');
      if (run.isCurrent()) alerts.show('Не удалось перейти к оплате', text);
    }
    // Reached after success, failure and cancellation alike; otherwise one failed attempt would
    // block every later press.
    paying.set(false);
  }

  /** `leave`: nothing opens any more for a member who has gone to another screen. */
  return { enrollment, paying, handlePay, leave: runs.cancel };
}
