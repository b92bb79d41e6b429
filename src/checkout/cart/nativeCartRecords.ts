import { isRecord, type JsonRecord, readRecord, readRecords, readText, readWholeNumber } from '@/lib/read';

/** What the cart offers for one enrollment. */
export type NativeCartContext = ReturnType<typeof readCartContext>;

export function readCartContext({ available, revision_id, maximum_quantity, documents }: JsonRecord) {
  const bundle = readRecord(documents);
  return {
    available: available === true,
    /** Of the member's selection: a quote must name the current one. */
    revision_id: readText(revision_id),
    maximum_quantity: readWholeNumber(maximum_quantity) || 1,
    documents: {
      bundle_sha256: readText(bundle.bundle_sha256),
      documents: readRecords(bundle.documents).map(({ version, title, content }) => ({
        version: readText(version),
        title: readText(title),
        content: readText(content),
      })),
      refund_information: readText(readRecord(bundle.refund_information).content),
    },
  };
}

/** Amounts are whole kopecks. */
export interface NativeCartQuote {
  /** The service's own value, from which it makes the order. */
  intent: unknown;
  total_payable_minor: number;
  customer_fee_minor: number | null;
}

/** Null while the service can't say what the delivery costs. */
export function readCartQuote({ intent, preview }: JsonRecord): NativeCartQuote | null {
  const { status, totals } = readRecord(preview);
  const { total_payable_minor, customer_fee_minor } = readRecord(totals);
  const total = readWholeNumber(total_payable_minor);
  if (!intent || status !== 'ready' || total === null) return null;
  return { intent, total_payable_minor: total, customer_fee_minor: readWholeNumber(customer_fee_minor) };
}

export interface NativeCartOffer {
  /** What is charged. */
  amount_minor: number;
  benefit_minor: number;
  calculation_id: string;
}

/** Null for a sum that can't be charged. */
export function readCartOffer({ amount_minor, benefit_minor, calculation_id }: JsonRecord) {
  if (!Number.isSafeInteger(amount_minor) || Number(amount_minor) <= 0) return null;
  return {
    amount_minor: Number(amount_minor),
    benefit_minor: readWholeNumber(benefit_minor) ?? 0,
    calculation_id: readText(calculation_id),
  };
}

export type NativeCartPayment = ReturnType<typeof readCartPayment>;

export const readCartPayment = ({ payment_url, paid, payment_status }: JsonRecord) => ({
  payment_url: readText(payment_url),
  paid: paid === true,
  /** "none" before there is a payment, "expired" once a cancelled order can no longer be paid. */
  payment_status: readText(payment_status),
});

/** Each command that must not be carried out twice goes out under its own id for as long as the order lives. */
export const KEPT_IDS = ['create', 'offer', 'accept', 'prepare', 'pay', 'cancel'] as const;

/** An order on its way, from the press on «Продолжить» on. */
export interface NativeCartPendingOrder {
  quantity: number;
  intent: unknown;
  /** Empty without a promotion code. */
  code: string;
  ids: Record<(typeof KEPT_IDS)[number], string>;
  /** Missing until the service has answered that there is an order. */
  orderId?: string;
}

/** Null for a record that no order can be continued from. */
export function readPendingOrder(stored: unknown): NativeCartPendingOrder | null {
  if (!isRecord(stored)) return null;
  const { quantity, intent, code, orderId } = stored;
  const ids = readRecord(stored.ids);
  if (!Number.isInteger(quantity) || !intent || !KEPT_IDS.every((name) => readText(ids[name]))) return null;
  return {
    quantity: Number(quantity),
    intent,
    code: readText(code),
    ids: ids as NativeCartPendingOrder['ids'],
    ...(readText(orderId) && { orderId: readText(orderId) }),
  };
}
