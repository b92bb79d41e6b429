/** A short memory and one request at a time in front of GET /plan, so that screens share an answer. */
import { keyValueStore } from '@/platform/keyValueStore';
import { apiFetch } from '../api/apiAccess';
import { withDeadline } from '../api/deadline';
import { readAnswer, withoutPage } from '../api/readAnswer';
import { clock, MINUTE_MS, SECOND_MS } from '../clock';
import { fnv1a } from '../hash';
import { countConfirmedChanges } from './confirmedChanges';
import { publishLegacyPlanSnapshotFromUrl } from './legacyPlanPublish';
import type { PlanPayload } from './planPayload';
import { LEGACY_URL_COPY_PREFIX } from './planStorageKeys';
import { hydratePlanStore } from './planStore';
import { DEFAULT_PLAN_VIEW } from './planStoreQuery';
import { parseJson, readRecord } from '../read';
import { onClear } from '../session/memberData';

const DEFAULT_TTL_MS = MINUTE_MS;
const DEFAULT_MAX_AGE_MS = 10 * MINUTE_MS;
/** Generous, for a big plan on a slow line. It only ends a stalled body, which every later load would join. */
const REQUEST_TIMEOUT_MS = 30 * SECOND_MS;

export class PlanRequestError extends Error {
  override readonly name = 'PlanRequestError';

  constructor(
    readonly status: number,
    readonly body: string,
  ) {
    super(`PLAN ${status}: ${withoutPage(body)}`);
  }
}

type PlanRequestInit = { headers?: Record<string, string> };

interface PlanRequestOptions {
  /** 0 neither reads nor fills the memory, but still joins a pending request. */
  ttlMs?: number;
  /** Always sends a request, which becomes the one that others join. */
  forceFresh?: boolean;
}

const answers = new Map<string, { ts: number; data: unknown; changes: number }>();
const pendingRequests = new Map<string, Promise<unknown>>();
let generation = 0;

/** The answer's JSON, the same object that the plan store holds. Fails with `PlanRequestError` on a refusal. */
export async function getPlanJsonCached(
  url: string,
  init: PlanRequestInit = {},
  { ttlMs = DEFAULT_TTL_MS, forceFresh = false }: PlanRequestOptions = {},
): Promise<unknown> {
  const key = stablePlanUrlKey(url);
  const usesMemory = ttlMs > 0;
  if (!forceFresh) {
    const shared = (usesMemory ? rememberedAnswer(key, ttlMs) : null) ?? pendingRequests.get(key);
    if (shared) return shared;
  }

  // A forced request or a clear takes this one's place; it then answers its own callers and does nothing else.
  const isCurrent = () => pendingRequests.get(key) === request;

  async function ask(): Promise<unknown> {
    const changes = countConfirmedChanges();
    const isOvertaken = () => changes !== countConfirmedChanges();
    const data = await fetchPlanJson(url, init);
    const taken = await publishLegacyPlanSnapshotFromUrl(url, data, () => isCurrent() && !isOvertaken());
    if (!isCurrent()) return data;
    // The callers would draw a plan from before the member's change.
    if (isOvertaken()) return ask();
    if (taken && usesMemory) answers.set(key, { ts: clock.now(), data, changes });
    return data;
  }

  const request: Promise<unknown> = ask().finally(() => {
    if (isCurrent()) pendingRequests.delete(key);
  });
  pendingRequests.set(key, request);
  return request;
}

/** What can be drawn at once for this address: a remembered answer, or a copy left by an earlier version. */
export async function getStoredPlanJsonCached(url: string, maxAgeMs = DEFAULT_MAX_AGE_MS): Promise<unknown> {
  const startGeneration = generation;
  const key = stablePlanUrlKey(url);
  const remembered = rememberedAnswer(key, maxAgeMs);
  if (remembered) return remembered;

  const text = await keyValueStore.get(storageKeyForPlanUrl(key)).catch(() => null);
  const { ts: storedTime, data } = readRecord(parseJson(text));
  const ts = Number(storedTime);
  if (generation !== startGeneration || !isWithinAge(ts, maxAgeMs) || !data || typeof data !== 'object')
    return null;

  answers.set(key, { ts, data, changes: countConfirmedChanges() });
  return data;
}

/** The member's plan of the current week, if the plan store took it in recently. */
export async function getLatestStoredPlanForUser(
  userId: string,
  view = DEFAULT_PLAN_VIEW,
  maxAgeMs = DEFAULT_MAX_AGE_MS,
): Promise<PlanPayload | null> {
  const startGeneration = generation;
  const { plan, metadata } = await hydratePlanStore({ userId, view });
  if (!plan || generation !== startGeneration) return null;
  return isWithinAge(metadata.storedAt || metadata.generatedAt, maxAgeMs) ? plan : null;
}

export async function clearPlanRequestCache(): Promise<void> {
  generation += 1;
  answers.clear();
  pendingRequests.clear();
}

onClear('answers', clearPlanRequestCache);

function fetchPlanJson(url: string, { headers }: PlanRequestInit): Promise<unknown> {
  return withDeadline({ timeoutMs: REQUEST_TIMEOUT_MS }, async (signal) => {
    const response = await apiFetch(url, { headers: { ...headers }, signal });
    if (!response.ok) throw new PlanRequestError(response.status, await response.text().catch(() => ''));
    return (await readAnswer(response)).json;
  });
}

function rememberedAnswer(key: string, maxAgeMs: number): unknown {
  const answer = answers.get(key);
  return answer?.changes === countConfirmedChanges() && clock.now() - answer.ts < maxAgeMs
    ? answer.data
    : null;
}

function isWithinAge(time: number, maxAgeMs: number): boolean {
  return time > 0 && clock.now() - time <= maxAgeMs;
}

/** The address without its cache buster `t`, parameters sorted by name. */
function stablePlanUrlKey(url: string): string {
  try {
    const address = new URL(url);
    address.searchParams.delete('t');
    address.searchParams.sort();
    return address.href;
  } catch {
    return url.replace(/([?&])t=\d+&?/, '$1');
  }
}

function storageKeyForPlanUrl(stableKey: string): string {
  return LEGACY_URL_COPY_PREFIX + fnv1a(stableKey).toString(16);
}
