/** The one owner of the form: whose it is, which load counts, and which fields have been edited. */
import { createStore } from '@/lib/createStore';
import { type LocalDay, readLocalDay } from '@/lib/localDay';
import { errorFields, log } from '@/lib/log';
import { heldProfile, type MembershipRead, refreshMembershipProfile } from '@/lib/membership/heldMembership';
import type { MembershipProfile } from '@/lib/membership/membershipRecords';
import { createNewestRun, type Run } from '@/lib/newestRun';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { getCachedProfile, getFullProfile } from '@/lib/profile/profileStore';
import {
  clearProfileRegistrationDraft,
  loadProfileRegistrationDraft,
  type RegistrationDraft,
  saveProfileRegistrationDraft,
} from '@/lib/profile/registrationDraft';
import { readPath, readRecord, readText } from '@/lib/read';
import { getAuthSession, signedInUserId } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { after, type Stop } from '@/lib/watchedStore';
import {
  ageText,
  applyRegistrationDraft,
  draftOfForm,
  emptyForm,
  type FormChanges,
  type FormField,
  formOfProfile,
  NO_CONTACT,
  PERSONAL_FIELDS,
  personalOfRecord,
  profileFormFingerprint,
  type ProfileTabForm,
  storedProfileFingerprint,
  withoutEmptyPersonal,
} from '../form/profileForm';
import { type Standing, standingOf } from './standing';

const AUTOSAVE_MS = 300;

export interface FormState {
  /** "stored": drawn from the device, while the first load still waits for the service. */
  stage: 'blank' | 'stored' | 'loaded';
  /** Empty for a guest; null until it is known whose form this is. */
  userId: string | null;
  email: string;
  form: ProfileTabForm;
  /** Shown, but fixed by a started plan or a filed application. */
  lockedFields: FormField[];
  planStartYmd: LocalDay | null;
  /** What the running plan began with; the form has the weight of the last weekly report. */
  startWeight: string;
  standing: Standing;
  /** Until then an empty phone, birth date or address only means that we don't know it. */
  isRecordRead: boolean;
  /** The last load did not reach the service. */
  isOutdated: boolean;
  savedFingerprint: string | null;
  /** The fingerprint doesn't cover the member record. */
  hasPersonalChanges: boolean;
}

const blankState = (): FormState => ({
  stage: 'blank',
  userId: null,
  email: '',
  form: emptyForm(),
  lockedFields: [],
  planStartYmd: null,
  startWeight: '',
  standing: standingOf(null),
  isRecordRead: false,
  isOutdated: false,
  savedFingerprint: null,
  hasPersonalChanges: false,
});

export const isSaved = ({ form, savedFingerprint, hasPersonalChanges }: FormState) =>
  !hasPersonalChanges && savedFingerprint === profileFormFingerprint(form);

const fieldsOf = (values: FormChanges) => Object.keys(values) as FormField[];
const isSame = (a: unknown, b: unknown) => String(a) === String(b);

export type FormStore = ReturnType<typeof createFormStore>;

export function createFormStore() {
  const store = createStore(blankState());
  const loads = createNewestRun();
  /** No load writes over these. */
  let edited = new Set<FormField>();
  /** The member whose session has expired under unsaved edits. These wait for them in the guest's form. */
  let expectedBack = '';
  let theirEdits = new Set<FormField>();
  /** The rest of a guest's form is what a member left at their sign-out. */
  let isLeftByMember = false;
  /** What a guest had typed when their code created an account, in case the device did not take it. */
  let carried: RegistrationDraft | null = null;
  let stopAutosave: Stop = () => {};
  const isPersonalEdited = () => PERSONAL_FIELDS.some((field) => edited.has(field));

  function edit(given: FormChanges) {
    const { form, userId, hasPersonalChanges } = store.get();
    const changes = given.birthDate === undefined ? given : { ...given, age: ageText(given.birthDate) };
    for (const field of fieldsOf(changes)) {
      edited.add(field);
      theirEdits.delete(field);
    }
    store.patch({
      form: { ...form, ...changes },
      hasPersonalChanges: hasPersonalChanges || PERSONAL_FIELDS.some((field) => field in changes),
    });
    if (userId === null) return;
    const isSameMember = watchMember();
    stopAutosave();
    stopAutosave = after(AUTOSAVE_MS, () => isSameMember() && updateDraft().catch(() => {}));
  }

  function keepDraft(): Promise<void> {
    stopAutosave();
    return saveProfileRegistrationDraft(draftOfEdits(store.get().userId || expectedBack));
  }

  /** The rest is in the profile and the member record, or stands on the screen from somebody who has signed out. */
  function draftOfEdits(userId: string, editedFields = [...edited]): RegistrationDraft {
    const { form } = store.get();
    const typed = Object.fromEntries(editedFields.map((field) => [field, form[field]]));
    return { ...draftOfForm({ ...emptyForm(), ...typed }, userId), editedFields };
  }

  /** All that the guest brings along, and nothing of a former member's. */
  function draftForNewAccount(userId: string): RegistrationDraft {
    const { form } = store.get();
    const empty = emptyForm();
    const isOwn = (field: FormField) =>
      edited.has(field) ? !theirEdits.has(field) : !isLeftByMember && !isSame(form[field], empty[field]);
    return draftOfEdits(userId, fieldsOf(form).filter(isOwn));
  }

  /** A member has a draft only as long as something is unsaved. */
  function updateDraft(): Promise<void> {
    const state = store.get();
    return state.userId && (edited.size === 0 || isSaved(state)) ? dropDraft() : keepDraft();
  }

  function dropDraft(): Promise<void> {
    stopAutosave();
    return clearProfileRegistrationDraft();
  }

  /** Call before the sign-in is stored: wherever the app is killed, the draft then names its owner. */
  async function handOverTo(userId: string, isNewAccount: boolean) {
    stopAutosave();
    if (isNewAccount) carried = draftForNewAccount(userId);
    else carried = userId === expectedBack ? draftOfEdits(userId) : null;
    await (carried ? saveProfileRegistrationDraft(carried) : dropDraft()).catch((error: unknown) =>
      log.warn('The registration draft missed a sign-in', errorFields(error)),
    );
  }

  /** Never fails; a failure is logged under `failureLine`. */
  async function load(failureLine = 'Ошибка загрузки профиля'): Promise<void> {
    const run = loads.begin();
    try {
      const session = await getAuthSession();
      const userId = signedInUserId(session);
      const email = (userId && session?.email) || '';
      if (userId !== store.get().userId) await takeOver(userId, email, run);
      if (!run.isCurrent()) return;
      store.patch({ email });
      const [profile, record] = await Promise.all([getFullProfile(), refreshMembershipProfile(userId)]);
      if (!run.isCurrent()) return;
      const editedBefore = edited.size;
      fill(profile, record);
      // What the service has after all must not lie over later changes from another phone.
      if (userId && edited.size < editedBefore) void updateDraft().catch(() => {});
    } catch (error) {
      log.warn(failureLine, errorFields(error));
    }
    if (run.isCurrent()) store.patch({ stage: 'loaded' });
  }

  /** Starts the form afresh for its new owner, from what the device holds. */
  async function takeOver(userId: string, email: string, run: Run) {
    const [profile, record, stored] = await Promise.all([
      getCachedProfile(),
      userId ? heldProfile.recall(userId) : null,
      loadProfileRegistrationDraft().catch(() => null),
    ]);
    if (!run.isCurrent()) return;
    const draft = [carried, stored].find((one) => one && (!userId || one.claimedUserId === userId));
    const typed = draft ? applyRegistrationDraft(draft) : {};
    stopAutosave();
    carried = null;
    edited = new Set(fieldsOf(typed));
    expectedBack = userId ? '' : (draft?.claimedUserId ?? '');
    theirEdits = new Set(expectedBack ? edited : []);
    isLeftByMember = Boolean(profile.detached_from);
    // A sign-out leaves the contact data on the screen; an account never inherits them.
    const form = { ...store.get().form, ...(userId && NO_CONTACT), ...typed };
    const fresh: FormState = { ...blankState(), stage: 'stored', userId, email, form };
    const hasPersonalChanges = draft?.editedFields ? isPersonalEdited() : Boolean(draft);
    fill(profile, { value: record, answered: false }, { ...fresh, hasPersonalChanges });
  }

  function fill(
    profile: ProfileV2,
    { value, answered }: MembershipRead<MembershipProfile>,
    state = store.get(),
  ) {
    const standing = standingOf(value);
    const personal = value && personalOfRecord(value);
    const recorded = answered ? personal : null;
    const baseline = readRecord(profile.plan_baseline_state);
    const lockedFields: FormField[] = [
      ...(baseline.locked ? (['weight'] as const) : []),
      ...(standing.isFiled ? (['name'] as const) : []),
      // A record that lacks the date could never be saved otherwise.
      ...(standing.isFiled && recorded?.birthDate !== '' ? (['birthDate'] as const) : []),
    ];

    const loaded = { ...formOfProfile(profile), ...withoutEmptyPersonal(personal ?? {}) };
    const form = { ...state.form };
    for (const field of fieldsOf(loaded)) {
      const isUnchanged = isSame(form[field], loaded[field]);
      if (lockedFields.includes(field) || (answered && isUnchanged)) edited.delete(field);
      if (!edited.has(field) && !isUnchanged) Object.assign(form, { [field]: loaded[field] });
    }
    if (form.birthDate) form.age = ageText(form.birthDate);

    const isAsRecorded = recorded && PERSONAL_FIELDS.every((field) => form[field].trim() === recorded[field]);
    store.set({
      ...state,
      form,
      standing,
      lockedFields,
      planStartYmd: readLocalDay(baseline.plan_start_ymd),
      startWeight: baseline.locked ? readText(readPath(baseline, 'baseline.weight_kg') || '') : '',
      isRecordRead: state.isRecordRead || Boolean(recorded),
      isOutdated: !answered,
      savedFingerprint: storedProfileFingerprint(profile),
      hasPersonalChanges: state.hasPersonalChanges && !isAsRecorded,
    });
  }

  /** `sent` is now in the stored `profile`. What was typed while it travelled remains to be saved. */
  function markSaved(sent: FormChanges, profile: ProfileV2) {
    // A load on its way would bring the values from before.
    loads.cancel();
    if (store.get().stage !== 'loaded') void load();
    const { form, hasPersonalChanges } = store.get();
    for (const field of fieldsOf(sent)) if (isSame(form[field], sent[field])) edited.delete(field);
    store.patch({
      savedFingerprint: storedProfileFingerprint(profile),
      hasPersonalChanges: hasPersonalChanges && isPersonalEdited(),
    });
  }

  function unlockWeight() {
    const lockedFields = store.get().lockedFields.filter((field) => field !== 'weight');
    store.patch({ lockedFields, planStartYmd: null, startWeight: '' });
    // The profile on the device still has the old plan, and would fix the weight again.
    void load();
  }

  /** Nothing of the owner stays in memory, and nothing on its way brings it back. */
  function forget() {
    loads.cancel();
    stopAutosave();
    carried = null;
    store.set(blankState());
  }

  const { get, subscribe } = store;
  return {
    get,
    subscribe,
    load,
    edit,
    keepDraft,
    updateDraft,
    dropDraft,
    handOverTo,
    markSaved,
    unlockWeight,
    forget,
  };
}
