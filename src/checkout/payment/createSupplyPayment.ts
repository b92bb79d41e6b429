import { clock } from '@/lib/clock';
import { isRefusal, refusalText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { randomDigits } from '@/lib/random';
import { readRecord, readText } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { type Promotion, retainNativePromotion } from './createPromotion';
import { deliveryRecipientRequest, type TypedRecipient } from './deliveryRecipient';
import { openPaymentUrl } from './openPaymentUrl';
import { createPaymentIntent, type PaymentIntent, PriceChangedError } from './paymentClient';

/** What the member sees when they press «Оплатить». */
interface PayableOrder {
  userId: string;
  recipient: TypedRecipient;
  isPickupPaymentFlow: boolean;
  backendTotalPayableRub: number | null;
}

interface Order {
  enrollmentId: string;
  promotion: Promotion;
  read: () => PayableOrder;
  setPaying: (paying: boolean) => void;
  /** The service's new total, before any discount. */
  onPriceChange: (totalRub: number) => void;
  /** Before the link is opened, and after. */
  onLinkOpening: () => void;
  onLinkOpened: () => Promise<unknown>;
  /** The order may be paid already, by a link from before. */
  onRefusal: (code: string) => unknown;
}

/** From the press to the bank's page. It reports whatever goes wrong in alerts. */
export function createSupplyPayment(order: Order) {
  const { enrollmentId, promotion } = order;
  const runs = createNewestRun();
  /**
   * Repeated after silence, an unopened link and a success, so that the service can tell a repeat. After a refusal there
   * is nothing to repeat.
   */
  let requestId = '';

  async function requestLink(userId: string, intent: PaymentIntent): Promise<string> {
    const discount = await retainNativePromotion(enrollmentId, promotion.get());
    requestId ||= `supply_payment_${enrollmentId}_${clock.now()}_${randomDigits(8, 36)}`;
    try {
      return await createPaymentIntent(userId, enrollmentId, requestId, { ...intent, ...discount });
    } catch (error) {
      if (isRefusal(error) || error instanceof PriceChangedError) requestId = '';
      throw error;
    }
  }

  /** The discount is reckoned anew first: the question must name the very sum that will be charged. */
  async function askAboutNewPrice(totalRub: number, run: Run) {
    order.onPriceChange(totalRub);
    let payableRub = totalRub;
    const { offer } = promotion.get();
    if (offer) {
      await promotion.apply(offer.code);
      const renewed = promotion.get();
      if (renewed.blocked || !renewed.offer) throw new Error(renewed.error);
      payableRub = renewed.offer.amount_minor / 100;
    }
    if (!run.isCurrent()) return;
    alerts.show(
      'Стоимость доставки изменилась',
      `Новый итог: ${payableRub} ₽. Перейти к оплате этой суммы?`,
      [
        { text: 'Отмена', style: 'cancel' },
        { text: `Оплатить ${payableRub} ₽`, onPress: () => void (run.isCurrent() && paySupply(totalRub)) },
      ],
    );
  }

  async function goToBank(userId: string, intent: PaymentIntent, run: Run) {
    try {
      const link = await requestLink(userId, intent);
      // Whoever has left the screen meanwhile is not thrown out of another one.
      if (!run.isCurrent()) return;
      order.onLinkOpening();
      await openPaymentUrl(link);
      await order.onLinkOpened();
    } catch (error) {
      if (!(error instanceof PriceChangedError)) throw error;
      if (run.isCurrent()) await askAboutNewPrice(error.totalRub, run);
    }
  }

  /** With a total when the member has just agreed to it, else for the one on the screen. */
  async function paySupply(agreedTotalRub?: number) {
    const { userId, isPickupPaymentFlow, ...payable } = order.read();
    const totalRub = agreedTotalRub ?? payable.backendTotalPayableRub;
    const recipient = deliveryRecipientRequest(payable.recipient);
    if (!enrollmentId) return alerts.show('Ошибка', 'Не передан номер заявки');
    if (!recipient) {
      return alerts.show('Проверьте данные получателя', 'Укажите ФИО и российский номер телефона.');
    }
    if (isPickupPaymentFlow && totalRub === null) {
      return alerts.show('Итог ещё не рассчитан', 'Вернитесь к выбору доставки и повторно выберите ПВЗ.');
    }
    const run = runs.begin();
    order.setPaying(true);
    try {
      const expected = totalRub === null ? {} : { expected_total_payable_rub: totalRub };
      await goToBank(userId, { ...recipient, ...expected }, run);
    } catch (error) {
      const text = refusalText(error, 'Не удалось подготовить оплату');
      if (run.isCurrent()) alerts.show('Не удалось перейти к оплате', text);
      if (isRefusal(error)) order.onRefusal(readText(readRecord(error).code));
    }
    order.setPaying(false);
  }

  return {
    paySupply,
    /** For a member who leaves the screen: the payment may be prepared, but nothing opens or asks any more. */
    abandon: runs.cancel,
  };
}
