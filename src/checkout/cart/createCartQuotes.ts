import { failureText } from '@/lib/failureText';
import { createNewestRun, type Run } from '@/lib/newestRun';
import { readRecord, readText } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import type { DeliveryRecipient } from '../payment/deliveryRecipient';
import { type CartParts, cartRecipient } from './cartState';
import { COMMAND_FAILED } from './nativeCartCommand';
import { readCartContext, readCartQuote } from './nativeCartRecords';

/** Taps on «+» and typed letters come in a row. */
const QUOTE_DELAY_MS = 300;

interface Enrollment {
  enrollmentId: string;
  /** Of the member's selection. */
  revisionId: string;
}

/** What the chosen quantity costs with its delivery, until there is an order. */
export function createCartQuotes({ store, send }: CartParts, { enrollmentId, revisionId }: Enrollment) {
  const runs = createNewestRun();
  const steps = createSerialQueue();
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Never fails. */
  async function refreshContext() {
    const reply = await send({ action: 'context', enrollment_id: enrollmentId }).catch(() => null);
    if (!reply) return;
    const { revision_id, documents } = readCartContext(reply);
    revisionId = revision_id;
    store.patch({ documents });
  }

  /** For whenever something has changed that the quote rests on. */
  function requote() {
    const run = runs.begin();
    clearTimeout(timer);
    store.patch({ quote: null, quoting: false, error: '' });
    const { restoring, pending } = store.get();
    const recipient = cartRecipient(store.get());
    if (restoring || pending || !recipient) return;
    timer = setTimeout(() => void steps.run(() => quote(recipient, run)), QUOTE_DELAY_MS);
  }

  /** A quote that has been overtaken is heard out: it moves the revision, which the next one must name. */
  async function quote({ recipient_full_name, recipient_phone_e164 }: DeliveryRecipient, run: Run) {
    if (!run.isCurrent()) return;
    store.patch({ quoting: true });
    try {
      const reply = await send({
        action: 'quantity_quote',
        enrollment_id: enrollmentId,
        quantity: store.get().quantity,
        expected_revision_id: revisionId,
        recipient_name: recipient_full_name,
        delivery_phone_e164: recipient_phone_e164,
      });
      revisionId = readText(readRecord(reply.selection_receipt).revision_id) || revisionId;
      if (!run.isCurrent()) return;
      const ready = readCartQuote(reply);
      if (!ready) throw new Error('Не удалось рассчитать доставку. Повторите расчёт.');
      store.patch({ quote: ready });
    } catch (error) {
      await refreshContext();
      if (run.isCurrent()) store.patch({ error: failureText(error, COMMAND_FAILED) });
    }
    if (run.isCurrent()) store.patch({ quoting: false });
  }

  return {
    requote,
    refreshContext,
    stop() {
      clearTimeout(timer);
      runs.cancel();
    },
  };
}
