import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { crypto } from '@/platform/crypto';
import {
  isPromotionCode,
  normalizePromotionCode,
  previewPromotion,
  type PromotionOffer,
} from './promotionOffer';
import {
  type PromotionRecord,
  readPromotionRecord,
  removePromotionRecord,
  writePromotionRecord,
} from './promotionRecord';

/** What the payment goes by. */
export interface PromotionState {
  /** Until it is known what the code does to the sum. */
  blocked: boolean;
  /** Also while blocked: it is the one that the member sees. */
  offer: PromotionOffer | null;
  requestId: string;
}

export interface PromotionPanel extends PromotionState {
  text: string;
  busy: boolean;
  /** The code may be part of a payment by now. */
  locked: boolean;
  error: string;
}

export type Promotion = ReturnType<typeof createPromotion>;

const CLOSED: PromotionPanel = {
  ...{ blocked: true, offer: null, requestId: '' },
  ...{ text: '', busy: true, locked: false, error: '' },
};

const UNKNOWN_FAILURE = 'Не удалось проверить промокод. Повторите запрос.';

/** The code of one order, and what it takes off the sum. */
export function createPromotion(enrollmentId: string) {
  const panel = createStore(CLOSED);
  /** A preview counts only while it is the newest, and the panel the one that asked for it. */
  const runs = createNewestRun();
  let userId = '';
  let isPaymentStarted = false;
  /** Only the stored record tells whether a payment may have a code already. Until it is read, nothing may change. */
  let isRecordKnown = false;

  async function recall(run: Run) {
    const record = await readPromotionRecord(enrollmentId);
    if (!run.isCurrent()) return null;
    isRecordKnown = true;
    panel.patch({
      requestId: record?.requestId || panel.get().requestId || crypto.randomUuid(),
      locked: record?.locked ?? false,
    });
    return record;
  }

  async function preview(text: string, run: Run) {
    const code = normalizePromotionCode(text);
    if (!isPromotionCode(code)) {
      throw new Error('Проверьте промокод: от 4 до 32 латинских букв, цифр, дефисов или подчёркиваний.');
    }
    const offer = await previewPromotion({ userId, enrollmentId, code, signal: run.signal });
    if (!run.isCurrent()) return;
    const { requestId } = panel.get();
    const locked = offer.confirmed || panel.get().locked || isPaymentStarted;
    await writePromotionRecord(enrollmentId, { code, requestId, locked });
    if (run.isCurrent()) panel.patch({ text: code, offer, locked, blocked: false });
  }

  /** What fails leaves the payment blocked, with the reason beside the code. */
  async function whileBusy(run: Run, step: () => Promise<void>) {
    try {
      await step();
    } catch (error) {
      if (run.isCurrent()) panel.patch({ error: failureText(error, UNKNOWN_FAILURE) });
    }
    if (run.isCurrent()) panel.patch({ busy: false });
  }

  /** Begins anew with what is stored, each time the order has been loaded. A paid one needs no code any more. */
  async function restore(owner: string, isActive: boolean) {
    const run = runs.begin();
    userId = owner;
    isRecordKnown = false;
    panel.set({ ...CLOSED, blocked: !isActive, requestId: panel.get().requestId });
    await whileBusy(run, async () => {
      const record = await recall(run);
      if (!run.isCurrent()) return;
      if (!record || isActive) return panel.patch({ blocked: false });
      panel.patch({ text: record.code });
      await preview(record.code, run);
    });
  }

  /** An empty text takes the code away. A locked one that could not be read before comes back instead. */
  async function apply(text: string) {
    if (panel.get().busy) return;
    const run = runs.begin();
    panel.patch({ busy: true, error: '', blocked: true });
    await whileBusy(run, async () => {
      const found = isRecordKnown ? null : await recall(run);
      if (!run.isCurrent()) return;
      if (found?.locked) panel.patch({ text: found.code });
      const wanted = found?.locked ? found.code : text;
      if (wanted.trim()) return preview(wanted, run);
      await removePromotionRecord(enrollmentId);
      if (run.isCurrent()) panel.patch({ text: '', offer: null, blocked: false });
    });
  }

  return {
    get: panel.get,
    subscribe: panel.subscribe,
    restore,
    apply,
    /** Payment waits while another code stands in the field than the sum was reckoned with. */
    type(text: string) {
      const { offer } = panel.get();
      const isOther = normalizePromotionCode(text) !== (offer?.code ?? '');
      panel.patch({ text, error: '', blocked: isOther || !isRecordKnown });
    },
    /** From the first press on «Оплатить» on, the code stays as it is. */
    lock() {
      isPaymentStarted = true;
      panel.patch({ locked: true });
    },
    close: runs.cancel,
  };
}

/**
 * The payment's share of the code. The record is locked before the payment is asked for: should its answer be lost,
 * the next try must not show the full sum for a payment that has the discount.
 */
export async function retainNativePromotion(enrollmentId: string, promotion: PromotionState) {
  const { blocked, offer, requestId } = promotion;
  if (blocked) throw new Error('Сначала примените или уберите промокод.');
  if (!offer || !requestId) return {};
  const record: PromotionRecord = { code: offer.code, requestId, locked: true };
  await writePromotionRecord(enrollmentId, record);
  return {
    promo_code: offer.code,
    promotion_calculation_id: offer.calculation_id,
    promotion_request_id: requestId,
    expected_total_payable_rub: offer.gross_minor / 100,
  };
}
