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
  return { decision: retryDecision(code, { category: 'timeout', message }) };
}

async function judge(operation: MutationOperation, handle: () => unknown): Promise<Verdict> {
  try {
    const returned = await handle();
    const outcome = normalizeMutationHandlerResult(returned);
    return { decision: handlerResultDecision(outcome), response: outcome.response ?? returned };
  } catch (error) {
    return { decision: classifyMutationError(operation, error) };
  }
}

/** A handler that takes too long runs on unheard; the request id keeps its write and the next attempt's one. */
export async function runMutationHandlerWithWatchdog(
  handler: MutationHandler,
  operation: MutationOperation,
  context: MutationHandlerContext,
): Promise<Verdict> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const watchdog = new Promise<Verdict>((resolve) => {
    timer = setTimeout(() => resolve(timedOut(operation)), mutationHandlerTimeoutMs(operation));
  });
  try {
    return await Promise.race([judge(operation, () => handler(operation, context)), watchdog]);
  } finally {
    clearTimeout(timer);
  }
}
