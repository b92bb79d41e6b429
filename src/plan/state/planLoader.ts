/*
 * Fetches the plan for a profile and paints it. refreshPlan wraps load and turns a failure into
 * text for the tab; load builds the query, and either returns the plan already held or joins
 * callers of the same query in one request. Two conditions are kept apart: a change of account
 * ends a call, while a caller that has left merely stops its writes to the screen. Clearing the
 * account empties the pending requests, the awaited calls and the last answer.
 */
import { clock, MINUTE_MS } from '@/lib/clock';
import { failureText } from '@/lib/failureText';
import { log } from '@/lib/log';
import {
  getLatestStoredPlanForUser,
  getPlanJsonCached,
  getStoredPlanJsonCached,
} from '@/lib/planStore/planRequestCache';
import { countConfirmedChanges } from '@/lib/planStore/confirmedChanges';
import type { PlanPayload } from '@/lib/planStore/planPayload';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { isRecord, readRecord, readText } from '@/lib/read';
import { getAuthHeadersForUser } from '@/lib/session/authSessionService';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { getStrengthGoal } from '@/lib/strength/strengthGoalStore';
import { logPlanFingerprint, logPlanTiming } from './planLog';
import type { ApplyPlan } from './planPainter';
import { buildPlanRequest, requirePlanUserId, requireWeightKg } from './planRequest';
import { setPlanStartYmdLocal } from './planStartDate';
import type { PlanTabStore } from './planTabStore';

const STORED_PAINT_MAX_AGE_MS = 10 * MINUTE_MS;
const PLAN_NOT_LOADED = 'Не удалось загрузить план. Потяни экран вниз, чтобы повторить.';

interface RefreshPlanOptions {
  /** The tab's own, unless given. */
  profile?: ProfileV2;
  /** Asked before every write to the screen. A change of account ends every call, whatever this says. */
  isAlive?: () => boolean;
  /** Nobody is waiting: no loading line, and an earlier error stays. */
  background?: boolean;
  /** How old an answer to the same query may be. Above 0, a stored plan is also shown while none is. */
  cacheMaxAgeMs?: number;
  /** The plan has just been changed: a request that is already under way may not know of it. */
  afterWrite?: boolean;
  /**
   * Lets a caller start reading the goal ahead of time. A failure counts as no goal.
   */
  preparedStrengthGoal?: Promise<StrengthGoal>;
}

/** Null when the caller had left. A failure is shown on the tab and passed on. */
export type RefreshPlan = (options?: RefreshPlanOptions) => Promise<PlanPayload | null>;

interface PendingRequest {
  answer: Promise<unknown>;
  /** The request that was sent in its place after a write. */
  successor?: PendingRequest;
}

export function createPlanLoader(tab: PlanTabStore, applyInstantPlanToScreen: ApplyPlan): RefreshPlan {
  const pending = new Map<string, PendingRequest>();
  // Holds the call objects themselves, so two calls with equal options count as two.
  const awaitedCalls = new Set<object>();
  let lastAnswer: { key: string; at: number; changes: number } | null = null;

  tab.onClear(() => {
    pending.clear();
    awaitedCalls.clear();
    lastAnswer = null;
  });

  async function refreshPlan(options: RefreshPlanOptions = {}) {
    const profile = options.profile ?? tab.get().profile;
    if (!profile) throw new Error('No profile for refreshPlan');
    // Taken before the first await, so that any later change of account is noticed.
    const isSameAccount = tab.holdAccount();
    const isAlive = () => isSameAccount() && (options.isAlive?.() ?? true);
    if (!isAlive()) return null;

    const call = { ...options, profile, isAlive, isSameAccount };
    try {
      return await load(call);
    } catch (error) {
      const planError = failureText(error, PLAN_NOT_LOADED);
      if (isAlive()) tab.set({ planError });
      throw error;
    } finally {
      // True just for a call still counted here. Background calls were not added, and calls from
      // before a clearing are gone, so neither touches the line. With two waiting, the first to
      // end leaves one and the line stays.
      if (awaitedCalls.delete(call)) tab.set({ isRequestingPlan: awaitedCalls.size > 0 });
    }
  }

  async function load(call: RefreshPlanOptions & { isAlive: () => boolean; isSameAccount: () => boolean }) {
    const { profile, isAlive, isSameAccount, cacheMaxAgeMs = 0, afterWrite = false } = call;
    const userId = requirePlanUserId(profile);
    const headers = await getAuthHeadersForUser(userId);
    // Comes after the account checks, so that a profile of another member is told as such before
    // its weight is looked at.
    requireWeightKg(profile);
    const strengthGoal = await (call.preparedStrengthGoal ?? getStrengthGoal()).catch(() => null);
    // Asks about the account and not the caller: when the tab is merely left, the request still
    // goes out and its answer can serve later.
    if (!isSameAccount()) return null;
    if (isAlive()) tab.set({ strengthGoal, strengthGoalResolved: true });

    // The goal is part of the query, which is why it has to be awaited before the key is known.
    const { key, url } = buildPlanRequest(profile, strengthGoal);
    const held = tab.get().apiPlan;
    const ageMs =
      lastAnswer?.key === key && lastAnswer.changes === countConfirmedChanges()
        ? clock.now() - lastAnswer.at
        : Infinity;
    // With the default of 0 no age passes. Infinity stands for no matching answer, and a negative
    // age, after the clock was set back, is refused.
    if (held && ageMs >= 0 && ageMs < cacheMaxAgeMs) {
      log.debug('PLAN_FETCH_CACHE_HIT', { user_id: userId, age_ms: ageMs, max_age_ms: cacheMaxAgeMs });
      return held;
    }

    // Placed after the checks and the reuse above, so that neither a refused profile nor a held
    // plan makes the loading line flash.
    if (!call.background && isAlive()) {
      awaitedCalls.add(call);
      tab.set({ isRequestingPlan: true, planError: '' });
    }
    const answer = await share(key, afterWrite, async () => {
      log.debug('PLAN_FETCH_REQUEST', { user_id: userId });
      // Awaited before the request is sent, so that the stored plan cannot land on top of the new
      // one.
      if (cacheMaxAgeMs > 0 && !held) await paintStoredPlan(userId, url, isAlive);
      const startedAt = clock.now();
      const plan = await getPlanJsonCached(
        url,
        { headers },
        { ttlMs: cacheMaxAgeMs, forceFresh: afterWrite },
      );
      logPlanTiming(userId, readRecord(plan), clock.now() - startedAt);
      if (isSameAccount()) lastAnswer = { key, at: clock.now(), changes: countConfirmedChanges() };
      return plan;
    });
    if (!isRecord(answer)) return null;
    if (isAlive()) await show(userId, answer);
    return answer;
  }

  /** One request for each query, however many ask. */
  function share(key: string, replaces: boolean, send: () => Promise<unknown>): Promise<unknown> {
    // A call after a write does not join the earlier request A but sends B and links it as A's
    // successor. Those waiting for A then receive B's plan as well.
    const earlier = pending.get(key);
    if (earlier && !replaces) return newestAnswer(earlier);

    // The comparison matters when A ends after B took its place: A must not remove B from the map.
    const request: PendingRequest = {
      answer: send().finally(() => pending.get(key) === request && pending.delete(key)),
    };
    if (earlier) earlier.successor = request;
    pending.set(key, request);
    return newestAnswer(request);
  }

  async function paintStoredPlan(userId: string, url: string, isAlive: () => boolean) {
    // The same query is preferred; failing that, the member's latest stored plan will do.
    const stored =
      (await getStoredPlanJsonCached(url, STORED_PAINT_MAX_AGE_MS)) ??
      (await getLatestStoredPlanForUser(userId, 'mobile_plan', STORED_PAINT_MAX_AGE_MS));
    // The plan is looked at again, since another source may have painted during the reads.
    if (!isRecord(stored) || !isAlive() || tab.get().apiPlan) return;
    await applyInstantPlanToScreen(stored);
    const { response_view, week_index } = stored;
    log.debug('PLAN_STORED_CACHE_PAINT', { user_id: userId, response_view, week_index });
  }

  function show(userId: string, plan: PlanPayload) {
    logPlanFingerprint(userId, plan);
    // Not awaited, and a failure is ignored: the plan can be painted without it.
    setPlanStartYmdLocal(readText(plan.plan_start_ymd)).catch(() => {});
    tab.set({ refreshError: '' });
    return applyInstantPlanToScreen(plan);
  }

  return refreshPlan;
}

/**
 * Waits for the request to settle and only then looks for a successor, since a write may come
 * while it runs. The failure of a replaced request is dropped; that of the last in the chain
 * reaches the caller.
 */
async function newestAnswer(request: PendingRequest): Promise<unknown> {
  await request.answer.catch(() => {});
  return request.successor ? newestAnswer(request.successor) : request.answer;
}
