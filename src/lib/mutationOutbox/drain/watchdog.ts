/*
 * Runs a handler against a time limit and reduces what comes of it to one verdict: a decision,
 * with the response if there was an answer. The handler and a timer race each other; a returned
 * value or a thrown error is classified, while a timeout becomes a retry. The drain run can
 * therefore treat a failing handler like any other decision instead of catching its exceptions.
 */
import { SECOND_MS } from '../../clock';
import {
  classifyMutationError,
  handlerResultDecision,
  normalizeMutationHandlerResult,
  type MutationDecision,
} from '../decision';
import type { MutationHandler, MutationHandlerContext } from '../handlerRegistry';
import { isFamilyPlanMutationKind } from '../mutationKinds';
import { isAccepted, type MutationOperation } from '../operation';
import { retryDecision } from './setbacks';

type Verdict = { decision: MutationDecision; response?: unknown };

function mutationHandlerTimeoutMs(operation: MutationOperation): number {
  if (isAccepted(operation)) return 15 * SECOND_MS;
  return (isFamilyPlanMutationKind(operation.kind) ? 20 : 30) * SECOND_MS;
}

function timedOut(operation: MutationOperation): Verdict {
  const message = 'mutation_handler_timeout';
  const code = isAccepted(operation) ? 'family_receipt_reconciliation_timeout' : message;
  // The status stays null beside the category 'timeout', and withoutNetworkBackoff recognises an
  // unanswered attempt by exactly that pair.
  return { decision: retryDecision(code, { category: 'timeout', message }) };
}

async function judge(operation: MutationOperation, handle: () => unknown): Promise<Verdict> {
  try {
    // Called inside the try, so a handler that throws before it returns a promise is classified
    // like one that rejects.
    const returned = await handle();
    const outcome = normalizeMutationHandlerResult(returned);
    return { decision: handlerResultDecision(outcome), response: outcome.response ?? returned };
  } catch (error) {
    return { decision: classifyMutationError(operation, error) };
  }
}

/**
 * A handler that takes too long has its request aborted, or silent connections would pile up and block all others.
 * The service may have applied the write: the request id keeps it and the next attempt's one.
 */
export async function runMutationHandlerWithWatchdog(
  handler: MutationHandler,
  operation: MutationOperation,
  context: Omit<MutationHandlerContext, 'signal'>,
): Promise<Verdict> {
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const watchdog = new Promise<Verdict>((resolve) => {
    timer = setTimeout(() => {
      // Settled before the abort, so the rejection that the abort may cause in the handler comes
      // too late to replace this verdict.
      resolve(timedOut(operation));
      controller.abort();
    }, mutationHandlerTimeoutMs(operation));
  });
  try {
    const handle = () => handler(operation, { ...context, signal: controller.signal });
    // A handler that ignores the signal may run on, but its late result is dropped.
    return await Promise.race([judge(operation, handle), watchdog]);
  } finally {
    clearTimeout(timer);
  }
}
