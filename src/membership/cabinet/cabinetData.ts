import { createStore } from '@/lib/createStore';
import { errorFields, log } from '@/lib/log';
import {
  heldProfile,
  heldStatus,
  refreshMembershipProfile,
  refreshMembershipStatus,
} from '@/lib/membership/heldMembership';
import type { MembershipProfile, MembershipStatus } from '@/lib/membership/membershipRecords';
import { createNewestRun } from '@/lib/newestRun';
import { getFullProfile } from '@/lib/profile/profileStore';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { normalizeRuPhoneInput } from './cabinetPhone';
import { type EditedField, knownForm, type MemberForm } from './memberForm';

type Write = 'phone' | 'profile' | 'application' | 'closing' | 'deletion';

export interface CabinetState {
  loading: boolean;
  /** The last load got no answer: the records are older ones. */
  offline: boolean;
  userId: string;
  appProfile: unknown;
  status: MembershipStatus | null;
  record: MembershipProfile | null;
  /** Lies over what the records say, so no load takes it away. */
  typed: Partial<MemberForm>;
  editing: boolean;
  /** Where the cursor goes after an alert about a field. A new object each time. */
  asked: { field: EditedField } | null;
  changingPhone: boolean;
  reapplying: boolean;
  busy: Write | null;
}

export type CabinetView = 'loading' | 'member' | 'pending' | 'excluded' | 'rejected' | 'application';

export type CabinetData = ReturnType<typeof createCabinetData>;

type Records = Pick<CabinetState, 'status' | 'record'>;

const isMember = (record: MembershipProfile | null) =>
  record?.state === 'member_active' || record?.state === 'member_suspended';

export const isPendingState = (state?: string) =>
  state === 'application_submitted' || state === 'application_pending';

function standingOf({ status, record }: Records): CabinetView {
  const applicationStatus = status?.application.status.toLowerCase();
  if (isMember(record)) return 'member';
  if (record?.state === 'member_excluded') return 'excluded';
  if (isPendingState(record?.state) || applicationStatus === 'submitted') return 'pending';
  return record?.state === 'application_rejected' || applicationStatus === 'rejected'
    ? 'rejected'
    : 'application';
}

export function viewOf(state: CabinetState): CabinetView {
  // A member's standing is at hand before their data are.
  if (state.loading && !isMember(state.record)) return 'loading';
  return state.reapplying ? 'application' : standingOf(state);
}

export const hasMemberAccess = ({ status, record }: Records) =>
  isMember(record) || status?.user.membership_status.toLowerCase() === 'member';

/** After a restart, until an answer comes: the phone keeps a member's standing, but not their personal data. */
export const isPersonUnknown = ({ loading, offline, record }: CabinetState) =>
  (loading || offline) && !record?.profile.full_name;

export function storedFormOf(state: CabinetState): MemberForm {
  const form = knownForm(state.appProfile, state.status, state.record);
  // A guess would stand in for a real date that only can't be read just now.
  return form.isBirthDateGuessed && isPersonUnknown(state) ? { ...form, birthDate: '' } : form;
}

export const formOf = (state: CabinetState): MemberForm => ({ ...storedFormOf(state), ...state.typed });

/** Empty while a new application is being filled in. */
export const applicationIdOf = ({ status, reapplying }: CabinetState) =>
  reapplying ? '' : (status?.application.application_id ?? '');

/** What the cabinet knows of one member. The next member gets a new one. */
export function createCabinetData() {
  const store = createStore<CabinetState>({
    loading: true,
    offline: false,
    userId: '',
    appProfile: null,
    status: null,
    record: null,
    typed: {},
    editing: false,
    asked: null,
    changingPhone: false,
    reapplying: false,
    busy: null,
  });
  const loads = createNewestRun();

  /** Never fails. */
  async function load() {
    const run = loads.begin();
    const userId = await ownIdentity();
    const isFirst = store.get().loading;
    if (isFirst) {
      const [status, record] = await Promise.all([heldStatus.recall(userId), heldProfile.recall(userId)]);
      const loading = !record?.profile.full_name;
      if (run.isCurrent()) store.patch({ userId, ...(isMember(record) && { status, record, loading }) });
    }
    const [appProfile, status, record] = await Promise.all([
      getFullProfile().catch((error: unknown) => {
        if (!isFirst) log.warn('Ошибка pull-refresh членства', errorFields(error));
        return null;
      }),
      refreshMembershipStatus(userId),
      refreshMembershipProfile(userId),
    ]);
    if (!run.isCurrent()) return;

    const { editing, reapplying, changingPhone, typed } = store.get();
    const records = { status: status.value, record: record.value };
    const standing = standingOf(records);
    const user = status.value?.user;
    const confirmedPhone = user?.phone_verified && normalizeRuPhoneInput(user.phone);
    store.patch({
      ...records,
      userId,
      appProfile,
      loading: false,
      offline: !(status.answered && record.answered),
      reapplying: reapplying && standing === 'rejected',
      // Another number, still being typed, is not the confirmed one.
      changingPhone: changingPhone && typed.phone !== confirmedPhone,
      ...(editing && standing !== 'member' && { editing: false, typed: {} }),
    });
  }

  /** One write at a time. Its outcome is reported only while the member who began it holds the phone. */
  async function write(
    busy: Write,
    work: (isSameMember: () => boolean) => Promise<void>,
    onFailure: (error: unknown) => unknown,
  ) {
    if (store.get().busy) return;
    const isSameMember = watchMember();
    store.patch({ busy });
    try {
      await work(isSameMember);
    } catch (error) {
      if (isSameMember()) await onFailure(error);
    } finally {
      store.patch({ busy: null });
    }
  }

  return { ...store, load, write };
}
