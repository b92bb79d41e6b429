import { birthDateToIso } from '@/lib/birthDate';
import { createStore } from '@/lib/createStore';
import { getKnownFamily } from '@/lib/family/knownFamily';
import {
  familyPlanStoreQuery,
  familyWeekExpectations,
  hasActiveNutritionFamilyFromState,
} from '@/lib/family/nutritionFamily';
import { errorFields, log } from '@/lib/log';
import { heldProfile } from '@/lib/membership/heldMembership';
import { type MemberContact, upsertMembershipProfile } from '@/lib/membership/membershipClient';
import { normalizeRussianPhoneE164 } from '@/lib/phone';
import { normalizedAvoidFoods } from '@/lib/plan/planQuery';
import { clearAllPlanMealDrafts } from '@/lib/planMeals/drafts/planMealDraftStore';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { refreshPlanSnapshotAnew } from '@/lib/planStore/planRefresh';
import { ensureProfileOnServer, getCachedProfile, saveProfile } from '@/lib/profile/profileStore';
import { ownIdentity } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { clearAllShoppingListSnapshots } from '@/lib/shoppingListStore/shoppingListStore';
import { alerts } from '@/platform/alerts';
import { findFault } from '../form/findFault';
import {
  dietaryPatch,
  draftOfForm,
  emptyForm,
  profilePatchFromRegistrationDraft,
  restrictionsOf,
} from '../form/profileForm';
import type { FormStore } from './createFormStore';
import type { TabView } from './tabView';

/** The new menu has to be on the phone before the member is in a kitchen without a signal. */
async function fetchFamilyMenu(userId: string) {
  const family = await getKnownFamily(userId);
  const { expectedFamilyId } = familyWeekExpectations(family, userId);
  if (hasActiveNutritionFamilyFromState(family))
    await refreshPlanSnapshotAnew(familyPlanStoreQuery(userId, expectedFamilyId));
}

export function createSaving(forms: FormStore, view: TabView, promptEmailConfirmation: () => void) {
  const saving = createStore(false);

  async function handleSave({ acceptsFewDays = false } = {}): Promise<void> {
    if (saving.get()) return;
    if (!forms.get().email) {
      await forms.keepDraft().catch(() => {});
      return promptEmailConfirmation();
    }
    const isSameMember = watchMember();
    saving.set(true);
    try {
      await requireRecord();
      if (isSameMember() && passesChecks(acceptsFewDays)) {
        // The whole form is sent, and another phone may have changed what was left alone here.
        const { status } = await ensureProfileOnServer(forms.get().userId ?? '');
        if (status === 'unavailable') throw new Error('profile_unavailable');
        await forms.load();
        if (isSameMember()) await save(isSameMember);
      }
    } catch (error) {
      log.warn('The profile was not saved', errorFields(error));
      await reportFailure(isSameMember());
    } finally {
      saving.set(false);
    }
  }

  /** Whoever opened the tab offline has no phone and no birth date in the form, and should not have to type them. */
  async function requireRecord() {
    function isMissing() {
      const { isRecordRead, isOutdated, standing } = forms.get();
      return !isRecordRead && (isOutdated || standing.isFiled);
    }
    if (isMissing()) await forms.load();
    if (isMissing() && findFault(forms.get().form, { acceptsFewDays: true }))
      throw new Error('member_record_unavailable');
  }

  function passesChecks(acceptsFewDays: boolean): boolean {
    const fault = findFault(forms.get().form, { acceptsFewDays });
    if (fault?.field === 'trainingDaysPref') {
      alerts.show('Velmo рекомендует 3+ тренировок', fault.message, [
        { text: 'Изменить', style: 'cancel' },
        { text: 'Сохранить', onPress: () => void handleSave({ acceptsFewDays: true }) },
      ]);
    } else if (fault) {
      view.reveal(fault.field);
      alerts.show('Ошибка', fault.message, [{ text: 'Понятно', onPress: () => view.focus(fault.field) }]);
    }
    return !fault;
  }

  async function save(isSameMember: () => boolean) {
    const { form, userId, email, isRecordRead } = forms.get();
    if (!userId || userId !== (await ownIdentity())) throw new Error('user_auth_required');
    const address = form.correspondenceAddress.trim();
    const contact = {
      full_name: form.name.trim(),
      phone: normalizeRussianPhoneE164(form.phone),
      email,
      birth_date: birthDateToIso(form.birthDate),
      ...((address || isRecordRead) && { correspondence_address: address }),
    };
    const avoidedBefore = normalizedAvoidFoods(await getCachedProfile());
    const [profile, record] = await Promise.allSettled([
      saveProfile(profilePatchFromRegistrationDraft(draftOfForm(form))),
      upsertMembershipProfile(userId, contact),
    ]);
    if (record.status === 'fulfilled' && isSameMember())
      await holdContact(userId, { ...contact, phone: form.phone });
    if (profile.status === 'rejected') throw profile.reason;
    // A kept list would still say to buy what the member must not eat any more, and an edited meal to eat it.
    if (normalizedAvoidFoods(profile.value).some((food) => !avoidedBefore.includes(food)))
      await Promise.allSettled([clearAllShoppingListSnapshots(), clearAllPlanMealDrafts(userId)]);
    void notePlanChanged({ userId }).then(() => fetchFamilyMenu(userId));
    if (record.status === 'rejected') throw record.reason;
    if (!isSameMember()) return;

    forms.markSaved(form, profile.value);
    await forms.updateDraft();
    view.showSaved();
  }

  /** Or a look at the tab without a connection would bring the old phone and address back. */
  async function holdContact(userId: string, contact: MemberContact) {
    const known = await heldProfile.recall(userId);
    if (known) await heldProfile.replace(userId, { ...known, profile: { ...known.profile, ...contact } });
  }

  async function reportFailure(isSameMember: boolean) {
    const isKept =
      isSameMember &&
      (await forms.keepDraft().then(
        () => true,
        () => false,
      ));
    alerts.show(
      'Не удалось сохранить профиль',
      `Проверьте соединение и попробуйте ещё раз.${isKept ? ' Черновик на устройстве сохранён.' : ''}`,
    );
  }

  async function resetDietary(): Promise<void> {
    const isSameMember = watchMember();
    const before = restrictionsOf(forms.get().form);
    const none = restrictionsOf(emptyForm());
    forms.edit(none);
    try {
      const profile = await saveProfile({ dietary: dietaryPatch(none) });
      if (!isSameMember()) return;
      const { userId } = forms.get();
      if (userId) void notePlanChanged({ userId });
      forms.markSaved(none, profile);
      await forms.updateDraft().catch(() => {});
    } catch {
      if (isSameMember()) forms.edit(before);
      alerts.show('Не удалось сохранить', 'Ограничения не изменены. Попробуй ещё раз.');
    }
  }

  return { get: saving.get, subscribe: saving.subscribe, handleSave, resetDietary };
}
