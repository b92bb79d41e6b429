/**
 * Everything the app stores on the phone, and how long it stays. Clearing goes by this table, so it needs none of the
 * stores' code. A test that writes a key which isn't here fails.
 */

/** What a store waits for before it is cleared. Each later one also clears the stores of those before it. */
export const LIFETIMES = [
  /** Any end of a session, an expired token too. For what the service can tell again. */
  'session_end',
  /** Outlives an expired session, but not another member's sign-in. Its "*" is the member's id, or "id:scope". */
  'sign_out',
  /** Outlives a sign-out, and goes when another account signs in. For what doesn't name its owner. */
  'account_change',
  /** Goes only when an account is deleted. For what is the phone's own, or is read only by the owner it names. */
  'erasure',
] as const;

export type Lifetime = (typeof LIFETIMES)[number];

type MemberStore = {
  /** A "*" at the end stands for any rest. */
  keys: readonly string[];
} & (
  | {
      until: Exclude<Lifetime, 'erasure'>;
      secrets?: never;
      beforeErasure?: never;
    }
  | {
      until: 'erasure';
      /** Keys of the secure store. It can't be listed, so here "*" stands for the owner only: see `secureKey`. */
      secrets?: readonly string[];
      /** Undoes what the store has set up outside the app, such as a reminder, while its keys can still be read. */
      beforeErasure?: () => Promise<unknown>;
    }
);

const table = {
  // Whatever is held in memory only. First, so that no answer on its way refills a store that was just emptied.
  answers: { until: 'session_end', keys: [] },
  plans: {
    until: 'session_end',
    keys: [
      'dorvak:plan-store:*',
      'dorvak:plan-cache:v1:*',
      'dorvak:plan-cache-latest:v1:*',
      'dorvak.familyWeekPlan.display.v3:*',
    ],
  },
  knownFamily: { until: 'session_end', keys: ['dorvak:known-family:v1'] },
  editorHandOffs: { until: 'session_end', keys: ['dorvak.autoPlanSnapshot.v1:*'] },
  progress: { until: 'session_end', keys: ['dorvak:progress-snapshot:v1:*'] },
  dayLogs: { until: 'session_end', keys: ['dorvak:day-logs:v1:*'] },
  membership: { until: 'session_end', keys: ['velmo.membership.standing.v1:*'] },
  strengthJournal: { until: 'session_end', keys: ['velmo.strength.journal.v1:*'] },
  coachingOpening: { until: 'session_end', keys: ['velmo.coaching.opening.v1:*'] },
  shoppingLists: { until: 'session_end', keys: ['dorvak:shopping-list-store:*'] },

  outbox: { until: 'sign_out', keys: ['dorvak:mutation-outbox:v1:*', 'dorvak:mutation-outbox:index:v1'] },
  unsentSets: { until: 'sign_out', keys: ['velmo.training.unsentSets.v1:*'] },
  unsentCheckins: { until: 'sign_out', keys: ['velmo.strength.unsentCheckins.v1:*'] },
  workoutMarks: { until: 'sign_out', keys: ['velmo.coaching.workoutMarks.v1:*'] },
  typedCheckin: { until: 'sign_out', keys: ['velmo.strength.typedCheckin.v1:*'] },
  levelCheckSets: { until: 'sign_out', keys: ['velmo.strength.levelCheckSets.v1:*'] },

  planStart: { until: 'account_change', keys: ['dorvak.plan_start_ymd', 'dorvak.plan_last_open_ymd'] },
  futureFamilyWeeks: { until: 'account_change', keys: ['dorvak:future-family-week:*'] },
  guestStrengthGoal: { until: 'account_change', keys: ['velmo.strengthGoal.v1'] },
  water: { until: 'account_change', keys: ['velmo_water_ml_by_ymd:*'] },
  bodyFat: { until: 'account_change', keys: ['last_analysis_bodyfat'] },

  mealDrafts: { until: 'erasure', keys: ['dorvak.planMealDraft.v1:*'] },
  unsettledMealEdits: { until: 'erasure', keys: ['dorvak.unsettledMealEdit.v1:*'] },
  personalDiaryCommand: { until: 'erasure', keys: ['nutrition.personal.pending.v1'] },
  familyWeekChange: { until: 'erasure', keys: ['dorvak.familyWeekPlan.invalidateAt'] },
  warmupMarks: { until: 'erasure', keys: ['dorvak.trainingWarmupCompletion.v1:*'] },
  strengthGoals: { until: 'erasure', keys: ['velmo.strengthGoal.v1:*'] },
  journey: { until: 'erasure', keys: ['velmo.journey.v1'] },
  announcementReceipts: { until: 'erasure', keys: ['velmo.announcement-receipts.v1:*'] },
  dismissedNotices: { until: 'erasure', keys: ['velmo.in_app_notifications.dismissed.v1:*'] },
  supplyCatalog: { until: 'erasure', keys: ['velmo.supplyCatalogSnapshot.v1'] },
  supplyPrograms: { until: 'erasure', keys: ['velmo.supplyProgramSnapshots.v1'] },
  promotions: { until: 'erasure', keys: ['velmo.promotion.v1:*'] },
  // An order may be in the bank's hands, so its member must find it again, whoever has had the phone meanwhile.
  nativeCarts: { until: 'erasure', keys: ['velmo.native-cart.v1:*'] },
  supplyPickupPages: { until: 'erasure', keys: ['velmo.supplyPickupPointPages.v1'] },
  supplyOzonPickupPages: { until: 'erasure', keys: ['velmo.supplyOzonPickupPointPages.v1'] },
  supplyOzonCitySuggestions: { until: 'erasure', keys: ['velmo.supplyOzonCitySuggestions.v1'] },
  photoReminder: {
    until: 'erasure',
    keys: ['velmo.photoReminderId'],
    beforeErasure: async () => (await import('./progress/photoReminder')).dropPhotoReminder(),
  },
  registrationDraft: {
    until: 'erasure',
    keys: ['velmo.profile.registration.fitness.v1', 'velmo.profile.registration.private.v1'],
    secrets: ['velmo.profile.registration.private.v1'],
  },
  // Changes that wait for a connection, for as long as it takes. Each is read only by the owner its key names.
  coachingCommands: {
    until: 'erasure',
    keys: [
      'coaching.report.pending.v1.*',
      'coaching.feedback.*',
      'coaching.targets.pending.*',
      'coaching.measurement.pending.*',
      'coaching.weekly.pending.*',
      'coaching.access.*',
      'coaching.profile-consent.*',
      'coaching.alias.pending.v1.*',
      'coaching.end.pending.v1.*',
      'coaching.training.pending.v1.*',
      'coaching.schedule.pending.v1.*',
      'coaching.role.pending.v1.*',
      'coaching.review.pending.v1.*',
      'coaching.directory.pending.v1:*',
    ],
  },
  workoutClocks: { until: 'erasure', keys: ['coaching.clock.*'] },
  // What a trainer is still writing, for as long as it takes.
  workoutDrafts: { until: 'erasure', keys: ['coaching.draft.v1.*'] },
  trainerCardDraft: { until: 'erasure', keys: ['coaching.directory.profile.draft.v1:*'] },
  coachingViews: { until: 'erasure', keys: ['coaching-view:v1:*'] },
  secureCoachingQueues: {
    until: 'erasure',
    keys: [],
    secrets: ['coaching.food.v1.*', 'coaching.research.v1.*', 'coaching.bank.v1.*', 'coaching.return.v1.*'],
  },
  // Signing in and out, and the deletion, see to these two themselves, in an order that survives a kill.
  profile: { until: 'erasure', keys: ['velmo.profileData'] },
  session: {
    until: 'erasure',
    keys: ['velmo.auth.session', 'velmo.auth.unansweredCode.v1', '__dorvak_account_deletion_pending_v1__'],
    secrets: ['velmo.auth.accessToken'],
  },
  phone: {
    until: 'erasure',
    keys: [
      'has_seen_welcome',
      'velmo.deviceId',
      'velmo.push.device_id',
      'velmo.push.last_registered',
      'velmo.partner.pending.v1',
      'velmo.app_update_notice.dismissed.v1',
      'dorvak.progress_intro_seen.v1',
    ],
  },
} satisfies Record<string, MemberStore>;

export type StoreName = keyof typeof table;

export const memberStores: Record<StoreName, MemberStore> = table;

/** What stands before the "*"; null for a single key. */
export const prefixOf = (pattern: string) => (pattern.endsWith('*') ? pattern.slice(0, -1) : null);

export function matchesKey(pattern: string, key: string): boolean {
  const prefix = prefixOf(pattern);
  return prefix === null ? key === pattern : key.startsWith(prefix);
}
