import type { createStore } from '@/lib/createStore';
import type { JsonRecord } from '@/lib/read';
import { deliveryRecipientRequest, type TypedRecipient } from '../payment/deliveryRecipient';
import type { NativeCartOperation } from './nativeCartCommand';
import type {
  NativeCartContext,
  NativeCartOffer,
  NativeCartPayment,
  NativeCartPendingOrder,
  NativeCartQuote,
} from './nativeCartRecords';

export interface CartState {
  quantity: number;
  /** As typed, null while nobody has: the card then begins with what the enrollment knows. */
  recipient: TypedRecipient | null;
  /** The promotion code as typed. */
  code: string;
  /** Always of the quantity and the recipient above. */
  quote: NativeCartQuote | null;
  pending: NativeCartPendingOrder | null;
  offer: NativeCartOffer | null;
  documents: NativeCartContext['documents'];
  /** Whether the member accepts the documents. */
  accepted: boolean;
  payment: NativeCartPayment | null;
  restoring: boolean;
  quoting: boolean;
  /** One of the member's actions is under way. */
  acting: boolean;
  error: string;
}

export const START: Omit<CartState, 'documents'> = {
  ...{ quantity: 1, recipient: null, code: '' },
  ...{ quote: null, pending: null, offer: null, accepted: false, payment: null },
  ...{ restoring: true, quoting: false, acting: false, error: '' },
};

export const cartRecipient = ({ recipient }: CartState) => deliveryRecipientRequest(recipient ?? {});

/** What the parts of a checkout share. */
export interface CartParts {
  store: ReturnType<typeof createStore<CartState>>;
  /** Fails once the panel has closed or its member has left. Unless given, the request's id is a new one. */
  send: (operation: NativeCartOperation, requestId?: string) => Promise<JsonRecord>;
}
